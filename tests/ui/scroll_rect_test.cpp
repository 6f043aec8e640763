/*
 * Writes a small paged scroll view into a test world, lets go of it at several positions and
 * checks that it glides to the nearest page.
 */
#include "platform/assets/template.h"
#include "platform/scene/object.h"
#include "platform/ui/scroll_view.h"
#include "tests/support/world.h"
#include "ui/ui_scroll_rect.h"

namespace Tessar {
namespace {

TEST(ScrollRect, ComesToRestOnTheNearestPage) {
    World world;
    world.Write("Assets/Res/Pages.prefab", R"({"name": "Canvas", "Canvas": {}, "children": [{
        "name": "Pages", "size": [100, 100], "UIScrollRect": {},
        "ScrollView": {"content": "Content", "horizontal": true, "vertical": false},
        "children": [{"name": "Content", "anchor": "left", "size": [300, 100]}]}]})");
    auto canvas = platform::assets::Load<platform::Template>("Assets/Res/Pages.prefab")->Instantiate();
    auto pages = canvas->transform()->Find("Pages")->gameObject();
    auto view = pages->GetComponent<platform::ScrollView>();
    auto paging = pages->GetComponent<UIScrollRect>();
    // The pages lie evenly between 0 and 1, so three of them rest at 0, 0.5 and 1. A release at
    // 0.3 is nearer to 0.5, and 0.25, just halfway, goes to the lower page. With one page or none
    // the view returns to 0.
    struct {
        int pages;
        float released, rests;
    } cases[] = {{3, 0.3f, 0.5f}, {3, 0.25f, 0}, {3, 0.9f, 1}, {1, 0.6f, 0}, {0, 0.6f, 0}};
    for (auto& [count, released, rests] : cases) {
        paging->InitPageFloats(count);
        paging->OnBeginDrag({});
        view->SetNormalizedPosition({released, 1});
        // Between the two drag calls nothing may pull the view away.
        world.Frames(10);
        EXPECT_NEAR(view->normalizedPosition().x, released, 1e-3) << "the player still holds it";
        paging->OnEndDrag({});
        world.Frames(150);
        EXPECT_NEAR(view->normalizedPosition().x, rests, 1e-2) << count << " pages, released at " << released;
    }
}

} // namespace
} // namespace Tessar
