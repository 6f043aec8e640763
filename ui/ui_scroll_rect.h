#pragma once

#include <vector>

#include "platform/scene/component.h"
#include "platform/ui/pointer_event.h"

namespace platform {
class ScrollView;
}

namespace Tessar {

// On a scroll view that moves sideways: it comes to rest on whole pages. No panel has one yet.
class UIScrollRect : public platform::Component, public platform::BeginDragHandler, public platform::EndDragHandler {
public:
    void InitPageFloats(int pageNum); // without pages it goes back to its beginning

    void OnCreate() override;
    void OnFrame() override;
    void OnBeginDrag(const platform::PointerEvent&) override { _isDrag = true; }
    void OnEndDrag(const platform::PointerEvent&) override;
    FIELDS_OF(UIScrollRect, platform::Component)

private:
    bool _isDrag = false;
    platform::Ref<platform::ScrollView> _scrollRect;
    std::vector<float> _pageFloats; // where the pages lie, 0 to 1
    float _targetFloats = -1;       // where it goes; -1 for nowhere
};

} // namespace Tessar
