#pragma once
// Place the active children of their object, in order, from the upper left corner.

#include "platform/ui/canvas.h"

namespace platform {

class LayoutGroup : public CanvasPart {
public:
    Vector4 padding{0};    // left, top, right, bottom
    Vector2 spacing{0};    // between neighbours, across and down
    bool fit = false;      // the object grows and shrinks with what it holds
    bool centered = false; // what it holds stands in the middle, in rows also what differs in height

    // Done in every frame before drawing; call it when the places are needed at once.
    void Arrange();

    void OnEnable() override { Arrange(); }
    void OnLateFrame() override { Arrange(); }
    FIELDS_OF(LayoutGroup, CanvasPart, padding, spacing, fit, centered)

protected:
    // Gives each child a rectangle, measured from the upper left corner of the inner area to the right and down, and
    // answers how much room they take.
    virtual Vector2 Place(std::vector<RectTransform*>&, Vector2 /*room*/, std::vector<Rect>&) const { return {}; }
};

// Equal cells, row by row.
class GridLayout : public LayoutGroup {
public:
    Vector2 cell{100};
    int columns = 0; // 0: as many as fit
    FIELDS_OF(GridLayout, LayoutGroup, cell, columns)

protected:
    Vector2 Place(std::vector<RectTransform*>& children, Vector2 room, std::vector<Rect>& places) const override;
};

// Side by side, each child with its own size.
class HorizontalLayout : public LayoutGroup {
public:
    bool stretch = false; // children are as high as the room
    FIELDS_OF(HorizontalLayout, LayoutGroup, stretch)

protected:
    Vector2 Place(std::vector<RectTransform*>& children, Vector2 room, std::vector<Rect>& places) const override;
};

// One below the other.
class VerticalLayout : public LayoutGroup {
public:
    bool stretch = false; // children are as wide as the room
    FIELDS_OF(VerticalLayout, LayoutGroup, stretch)

protected:
    Vector2 Place(std::vector<RectTransform*>& children, Vector2 room, std::vector<Rect>& places) const override;
};

} // namespace platform
