/*
 * Keeps one child per entry, adding copies when there are too few and switching off the surplus
 * instead of destroying it.
 */
#include "platform/ui/cell_list.h"

namespace platform {

void CellList::SetCount(int count) {
    auto place = transform();
    if (cell)
        while (place->ChildCount() < count) cell->Instantiate(place);
    // Without a template no copies are made, so existing children set the limit.
    count_ = std::min(count, place->ChildCount());
    for (int i = 0; i < place->ChildCount(); ++i) place->GetChild(i)->gameObject()->SetActive(i < count_);
    if (empty) empty->SetActive(count == 0);
}

Ref<SceneObject> CellList::At(int index) const {
    return index >= 0 && index < count_ ? transform()->GetChild(index)->gameObject() : nullptr;
}

} // namespace platform

RECORD(platform::CellList)
