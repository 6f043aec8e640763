/*
 * Tests that a singleton is made on first use, can be dropped and made again, and that all are
 * ended together in reverse order of creation.
 */
#include <gmock/gmock.h>

#include "foundation/singleton.h"

namespace Tessar {
namespace {

std::vector<std::string> ended;

struct First : Singleton<First> {
    ~First() { ended.push_back("first"); }
    int value = 0;
};
struct Second : Singleton<Second> {
    ~Second() {
        ended.push_back("second");
        First::Instance().value = 1; // makes it once more
    }
};

TEST(Singleton, IsMadeOnFirstUseAndAfterItWasForgotten) {
    EXPECT_FALSE(First::Exists());
    First& old = First::Instance();
    platform::Ref<First> ref(&old);
    old.value = 5;
    EXPECT_TRUE(First::Exists());
    First::DestroyInstance();
    EXPECT_FALSE(First::Exists());
    // The reference turns null at once, though the object itself still stands.
    EXPECT_EQ(ref, nullptr);
    EXPECT_EQ(old.value, 5); // until the end of the frame
    EXPECT_EQ(First::Instance().value, 0);
}

TEST(Singleton, AllEndInReverseOrderEvenWhenOneComesBack) {
    First::Instance();
    Second::Instance();
    ended.clear();
    EndAllSingletons();
    // Second's destructor asks for First when that has already been given up, so a new First is
    // made, and EndAllSingletons has to end that one as well.
    EXPECT_THAT(ended, testing::ElementsAre("second", "first", "first"));
    EXPECT_FALSE(First::Exists() || Second::Exists());
}

} // namespace
} // namespace Tessar
