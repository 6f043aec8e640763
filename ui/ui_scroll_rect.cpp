/*
 * Lets a sideways scroll view glide to the nearest page after a drag. InitPageFloats lays out the
 * pages, OnEndDrag picks one of them, and OnFrame moves towards it unless a drag is on.
 */
#include "ui/ui_scroll_rect.h"

#include <algorithm>
#include <cmath>

#include "foundation/debugger.h"
#include "platform/core/time.h"
#include "platform/scene/object.h"
#include "platform/ui/scroll_view.h"

namespace Tessar {

void UIScrollRect::OnCreate() { _scrollRect = gameObject()->GetComponent<platform::ScrollView>(); }

void UIScrollRect::InitPageFloats(int pageNum) {
    _pageFloats.clear();
    // Three pages lie at 0, 0.5 and 1. The first is set apart, since a single page would divide
    // zero by zero.
    for (int page = 0; page < pageNum; ++page)
        _pageFloats.push_back(page ? static_cast<float>(page) / static_cast<float>(pageNum - 1) : 0);
}

void UIScrollRect::OnEndDrag(const platform::PointerEvent&) {
    _isDrag = false;
    float at = _scrollRect->normalizedPosition().x;
    auto nearest = std::ranges::min_element(_pageFloats, {}, [at](float page) { return std::abs(page - at); });
    _targetFloats = nearest == _pageFloats.end() ? 0 : *nearest;
    utils::Debugger::Log("Target Scroll Position is {0}", _targetFloats);
}

void UIScrollRect::OnFrame() {
    if (_isDrag || _targetFloats < 0) return;
    auto at = _scrollRect->normalizedPosition();
    // Covers a share of what remains, a fifth in a frame of 0.05 seconds; the cap keeps a long
    // frame from overshooting.
    at.x += (_targetFloats - at.x) * std::min(platform::time::Delta() * 4, 1.0f);
    _scrollRect->SetNormalizedPosition(at);
}

} // namespace Tessar

RECORD(Tessar::UIScrollRect)
