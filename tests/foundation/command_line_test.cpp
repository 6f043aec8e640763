/*
 * Reads made-up command lines word by word: Next moves on to a word, and Value, Int and Float take
 * what follows it.
 */
#include "foundation/command_line.h"

#include <gmock/gmock.h>

namespace Tessar {
namespace {

// Builds the count and the array of writable strings that main would receive.
CommandLine Words(std::vector<std::string> words) {
    std::vector<char*> all;
    for (auto& word : words) all.push_back(word.data());
    return {static_cast<int>(all.size()), all.data()};
}

TEST(CommandLineTest, GivesWordsAndWhatFollowsThem) {
    // "-600" starts with a dash and still counts as a value, and "a b" stays one value despite its
    // space.
    auto words = Words({"program", "file", "--window", "800", "-600", "--view", "1.5", "--data", "a b"});
    ASSERT_TRUE(words.Next());
    EXPECT_EQ(words.Word(), "file");
    ASSERT_TRUE(words.Next());
    EXPECT_EQ(words.Int(), 800);
    EXPECT_EQ(words.Int(), -600);
    ASSERT_TRUE(words.Next());
    EXPECT_EQ(words.Word(), "--view");
    EXPECT_EQ(words.Float(), 1.5f);
    ASSERT_TRUE(words.Next());
    EXPECT_EQ(words.Value(), "a b");
    EXPECT_FALSE(words.Next());
}

TEST(CommandLineTest, AnOptionWithoutAValueIsAnError) {
    // Nothing at all, an empty word and another option all fail to serve as a value.
    for (auto& rest : std::vector<std::vector<std::string>>{{}, {""}, {"--offline"}}) {
        std::vector<std::string> all{"program", "--data"};
        all.insert(all.end(), rest.begin(), rest.end());
        auto words = Words(all);
        ASSERT_TRUE(words.Next());
        EXPECT_THROW(words.Value(), std::invalid_argument) << testing::PrintToString(rest);
    }
    auto words = Words({"program", "--frames", "many"});
    ASSERT_TRUE(words.Next());
    EXPECT_THROW(words.Int(), std::invalid_argument);
}

} // namespace
} // namespace Tessar
