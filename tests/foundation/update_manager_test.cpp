/*
 * Checks the list of handlers that run each frame, and the object pools, both reached through
 * shared instances. Handlers write their names down as they run, so the outcome of a frame can be
 * compared as a sequence. The pool test relies on finding the pool of its own type empty at the
 * start.
 */
#include <gmock/gmock.h>

#include "foundation/pool_manager.h"
#include "foundation/update_manager.h"
#include "platform/scene/object.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using testing::ElementsAre;

class UpdateManagerTest : public testing::Test {
protected:
    platform::Action Handler(std::string name, std::function<void()> also = {}) {
        return [=, this] {
            // The name is noted before the extra work, so a handler that throws there still shows
            // in the list.
            ran.push_back(name);
            if (also) also();
        };
    }
    std::vector<std::string> Run() {
        ran.clear();
        manager.Update();
        return ran;
    }

    World world;
    UpdateManager& manager = UpdateManager::Instance();
    std::vector<std::string> ran;
};

TEST_F(UpdateManagerTest, RunsEachHandlerOnceInOrder) {
    auto a = Handler("a"), b = Handler("b");
    manager.AddHandler(a);
    manager.AddHandler(b);
    // A handler that is listed already keeps its place and does not run twice, and an empty one is
    // ignored.
    manager.AddHandler(a);
    manager.AddHandler(nullptr);
    EXPECT_THAT(Run(), ElementsAre("a", "b"));
    manager.RemoveHandler(a);
    manager.AddHandler(a); // at the end of the order
    EXPECT_THAT(Run(), ElementsAre("b", "a"));
}

TEST_F(UpdateManagerTest, HandlersMayChangeTheList) {
    auto late = Handler("late"), removed = Handler("removed");
    auto object = platform::SceneObject::Create("x");
    manager.AddHandler(Handler("first", [&] {
        manager.AddHandler(late);
        manager.RemoveHandler(removed);
        object->Destroy();
    }));
    manager.AddHandler(removed);
    manager.AddHandler(Handler("bound"), object);
    // All changes come from the first handler in the middle of the pass. The added one waits for
    // the next frame, while the removed one and the one bound to the destroyed object are left out
    // at once.
    EXPECT_THAT(Run(), ElementsAre("first"));
    EXPECT_THAT(Run(), ElementsAre("first", "late"));
}

TEST_F(UpdateManagerTest, AFailureEndsOnlyItsHandler) {
    LogCapture log;
    manager.AddHandler(Handler("bad", [] { throw std::runtime_error("oops"); }));
    manager.AddHandler(Handler("good"));
    EXPECT_THAT(Run(), ElementsAre("bad", "good"));
    EXPECT_THAT(log.errors, ElementsAre("oops"));
}

struct Shape {
    virtual ~Shape() = default;
};
struct Tagged {
    int tag = 0;
};
struct Disc : Tagged, Shape {};

TEST(PoolManager, ReusesObjectsByTheirOwnClass) {
    auto& pools = PoolManager::Instance();
    EXPECT_EQ(pools.Fetch<Disc>(), nullptr);
    auto disc = std::make_shared<Disc>();
    disc->tag = 7;
    pools.Return<Shape>(disc);
    pools.Return(disc); // it is there already
    // Although it was returned as a Shape, the object is filed under its real class, so only a
    // fetch of Disc finds it.
    EXPECT_EQ(pools.Fetch<Shape>(), nullptr);
    EXPECT_EQ(pools.Fetch<Disc>(), disc);
    EXPECT_EQ(pools.Fetch<Disc>(), nullptr);

    pools.RegistCreater<int>([] { return std::make_shared<int>(-1); });
    for (int i = 0; i < 30; ++i) pools.Return(std::make_shared<int>(i));
    for (int i = 0; i < 21; ++i) EXPECT_EQ(*pools.Fetch<int>(), i);
    // Of 30 returned numbers the pool kept the first 21, 0 to 20, and gave them out oldest first.
    // Now it is empty and the registered maker steps in.
    EXPECT_EQ(*pools.Fetch<int>(), -1);
}

} // namespace
} // namespace Tessar
