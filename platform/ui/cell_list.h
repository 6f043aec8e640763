#pragma once

#include "platform/assets/template.h"
#include "platform/ui/canvas.h"

namespace platform {

// Shows entries of any kind, each in a copy of one template. What places them stands on the same object.
//
//     {"name": "Mails", "CellList": {"cell": "Prefabs/UI/MailCell.prefab"}, "VerticalLayout": {"fit": true}}
//
//     mails->Fill(all, [](MailCell& cell, const Mail& mail) { cell.title->text = mail.title; });
//
// Copies are kept and used again; the cell of an entry is the child of the same number.
class CellList : public CanvasPart {
public:
    AssetRef<Template> cell;
    Ref<SceneObject> empty; // shown while there are no entries: says what to do. May be absent

    // Calls show(cell, entry) for each entry, with the component of the cell that `show` takes.
    template <class Entries, class Show> void Fill(const Entries& entries, Show show) {
        FillBy(entries, show, &Show::operator());
    }

    // Exactly so many cells.
    void SetCount(int count);
    int Count() const { return count_; }
    Ref<SceneObject> At(int index) const; // null beyond the last
    template <class T> Ref<T> At(int index) const {
        auto object = At(index);
        return object ? object->template GetComponent<T>() : nullptr;
    }

    FIELDS_OF(CellList, CanvasPart, cell, empty)

private:
    template <class Entries, class Show, class F, class Cell, class Entry>
    void FillBy(const Entries& entries, Show& show, void (F::*)(Cell&, Entry) const) {
        SetCount(static_cast<int>(std::size(entries)));
        int index = 0;
        for (auto& entry : entries)
            if (auto shown = At<Cell>(index++)) show(*shown, entry);
    }
    int count_ = 0;
};

} // namespace platform
