/*
 * Tests how packages are found through two lists, opened and checked, with small packages written
 * to the folder for stored data. WriteLists writes the map from packages to their assets and the
 * manifest of what each package needs. The fixture makes the loader before a test writes the
 * lists, so the loader must not depend on them until it is asked for something.
 */
#include "app/asset_bundle_loader.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "app/players/stored_data.h"
#include "tests/support/log_capture.h"

namespace Tessar {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

struct AssetBundleLoaderTest : testing::Test {
    void WriteLists(const std::string& map, const std::string& manifest) {
        platform::Package::Write(folder + "/assettobundlemapping.ab", {{"Assets/Res/AssetToBundleMapping.txt", map}});
        platform::Package::Write(folder + "/Android", {{"AssetBundleManifest", manifest}});
    }

    StoredData stored;
    std::string folder = platform::paths::PersistentData();
    LogCapture log;
    AssetBundleLoader loader{folder};
};

TEST(AssetBundleLists, NeedCarriageReturnsAndPackageNames) {
    // A line with a tab names an asset of the package above it. lost.txt has no package and is
    // dropped, while the empty line leaves 2.txt with a.ab. Spaces around a name are cut off, and
    // the last line needs no line end.
    EXPECT_THAT(AssetBundleLoader::ReadList(
                    "\tlost.txt\r\n a.ab \r\n\tAssets/1.txt\r\n\r\n\tAssets/2.txt \r\nb.ab\r\n\tAssets/3.txt"),
                ElementsAre(Pair("a.ab", "Assets/1.txt"), Pair("a.ab", "Assets/2.txt"), Pair("b.ab", "Assets/3.txt")));
    EXPECT_THAT(AssetBundleLoader::ReadList("a.ab\n\tAssets/1.txt\n"), ElementsAre());
}

TEST_F(AssetBundleLoaderTest, OpensThePackageAfterWhatItNeeds) {
    WriteLists("a.ab\r\n\tAssets/1.txt\r\n", "a.ab\r\n\tb.ab\r\n");
    // b.ab is not written at all: that is logged, yet a.ab opens.
    platform::Package::Write(folder + "/a.ab", {{"Assets/1.txt", "one"}});
    auto* package = loader.LoadAssetBundle("Assets/1.txt");
    ASSERT_NE(package, nullptr);
    EXPECT_EQ(package->Find("Assets/1.txt"), "one");
    EXPECT_EQ(package->Find("Assets/2.txt"), std::nullopt);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("b.ab can't be opened")));
    EXPECT_EQ(loader.LoadAssetBundle("Assets/2.txt"), nullptr);
}

TEST_F(AssetBundleLoaderTest, ADamagedPackageIsToldOnceAndGivesNothing) {
    WriteLists("a.ab\r\n\tAssets/1.txt\r\n", "");
    platform::Package::Write(folder + "/a.ab", {{"Assets/1.txt", "one"}});
    // Opened for reading too, so the file is not emptied. One byte is overwritten and the length
    // stays, which leaves it to the checksum to notice.
    std::fstream(folder + "/a.ab", std::ios::in | std::ios::out).seekp(-1, std::ios::end).put('!');
    EXPECT_EQ(loader.LoadAssetBundle("Assets/1.txt"), nullptr);
    EXPECT_EQ(loader.LoadAssetBundle("Assets/1.txt"), nullptr);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("a.ab is damaged: its checksum is wrong")));
}

TEST_F(AssetBundleLoaderTest, NamesThePackageThatIsNotAsItWasPacked) {
    // Write returns the package's checksum, which goes into the list that CheckAll compares with.
    auto checksum = std::to_string(platform::Package::Write(folder + "/a.ab", {{"Assets/1.txt", "one"}}));
    platform::Package::Write(folder + "/assettobundlemapping.ab",
                             {{"Checksums.txt", "a.ab\r\n\t" + checksum + "\r\n"}});
    loader.CheckAll();
    auto complaint = [&]() -> std::string {
        try {
            loader.CheckAll();
        } catch (const std::exception& e) {
            return e.what();
        }
        return "";
    };
    // Whole in itself, but its checksum is no longer the listed one.
    platform::Package::Write(folder + "/a.ab", {{"Assets/1.txt", "two"}});
    EXPECT_THAT(complaint(), HasSubstr("a.ab is from another build"));
    std::filesystem::resize_file(folder + "/a.ab", 20);
    EXPECT_THAT(complaint(), HasSubstr("a.ab is damaged"));
    std::filesystem::remove(folder + "/a.ab");
    EXPECT_THAT(complaint(), HasSubstr("a.ab can't be opened"));
}

} // namespace
} // namespace Tessar
