/*
 * Tests seeded drawing of numbers, list entries, weighted indexes and shuffles. SetUp seeds the
 * shared instance anew for each test, so the draws repeat from run to run; the checks for evenness
 * draw 6000 times and compare the count of each value with its expected share.
 */
#include <gmock/gmock.h>

#include "foundation/random_mananger.h"

namespace Tessar {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class RandomManangerTest : public testing::Test {
protected:
    void SetUp() override { random.Init(5); }
    // How often each value came in 6000 draws.
    std::map<int, int> Count(std::function<int()> draw) {
        std::map<int, int> counts;
        for (int i = 0; i < 6000; ++i) ++counts[draw()];
        return counts;
    }
    RandomMananger& random = RandomMananger::Instance();
};

TEST_F(RandomManangerTest, RepeatsWithTheSameSeedAndSavesDraws) {
    std::vector<int> first, second;
    for (int i = 0; i < 5; ++i) first.push_back(random.Next());
    random.Init(5);
    for (int i = 0; i < 5; ++i) {
        // None of these five calls has a real choice, so they must not use up a draw; otherwise
        // second would drift away from first.
        EXPECT_EQ(random.Next(0), 0);
        EXPECT_EQ(random.Next(-5), -5);
        EXPECT_EQ(random.Next(1), 0);
        EXPECT_EQ(random.Next(4, 4), 4);
        EXPECT_EQ(random.Select(std::vector{9}), 9);
        second.push_back(random.Next());
    }
    EXPECT_EQ(first, second);
}

TEST_F(RandomManangerTest, DrawsEvenly) {
    // Allows ten percent either way. As the whole map of counts is matched, a value that should
    // not come fails the test too.
    auto near = [](int expected) { return testing::AllOf(testing::Gt(expected * 0.9), testing::Lt(expected * 1.1)); };
    using testing::Pair;
    const int reject[] = {1, 3}, all[] = {0, 1, 2};
    EXPECT_THAT(Count([&] { return random.Next(-1, 2); }),
                ElementsAre(Pair(-1, near(2000)), Pair(0, near(2000)), Pair(1, near(2000))));
    EXPECT_THAT(Count([&] { return random.Next(0, 5, reject); }),
                ElementsAre(Pair(0, near(2000)), Pair(2, near(2000)), Pair(4, near(2000))));
    EXPECT_THROW(random.Next(0, 3, all), std::invalid_argument);
    auto weight = [](int w) { return w; };
    EXPECT_THAT(Count([&] {
                    // Weights 5 and 10 out of 15 give 2000 and 4000 of the 6000 draws; the indexes
                    // with weight 0 do not come up.
                    return random.RandomWeights(std::vector{0, 5, 0, 10}, weight);
                }),
                ElementsAre(Pair(1, near(2000)), Pair(3, near(4000))));
    EXPECT_EQ(random.RandomWeights(std::vector{0, 0}, weight), -1);
    for (int i = 0; i < 1000; ++i) EXPECT_THAT(random.Next(2.0f, 3.0f), testing::AllOf(testing::Ge(2), testing::Le(3)));
}

TEST_F(RandomManangerTest, ShufflesWithoutLoss) {
    EXPECT_THAT(random.RandomSelectIndex(3, 3).value(), UnorderedElementsAre(0, 1, 2));
    // Four out of three gives no result, while none out of five below is a valid, empty one.
    EXPECT_FALSE(random.RandomSelectIndex(4, 3));
    EXPECT_TRUE(random.RandomSelectIndex(0, 5)->empty());

    std::queue<int> queue({4, 5, 5});
    auto mixed = random.RandomQueue(queue);
    std::vector<int> values;
    for (; !mixed.empty(); mixed.pop()) values.push_back(mixed.front());
    EXPECT_THAT(values, UnorderedElementsAre(4, 5, 5));
    EXPECT_EQ(queue.size(), 3u);
}

TEST_F(RandomManangerTest, RefusesWhatCannotBeDrawn) {
    EXPECT_THROW(random.Select(std::vector<int>{}), std::invalid_argument);
    RandomMananger::DestroyInstance();
    // The new instance has not been seeded, and drawing before Init is an error; SetUp seeds it
    // again for a later test.
    EXPECT_THROW(RandomMananger::Instance().Next(), std::logic_error);
}

} // namespace
} // namespace Tessar
