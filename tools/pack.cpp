// usage: pack SOURCES PACKAGES
// Packs the readable content below SOURCES: "Res/Data/Item.json" becomes "Assets/Res/Data/Item.json" in "res_data.ab".
// Each folder makes a package. Two lists go with them: which package holds an asset, and what each package needs. All
// packages that lie there already are replaced.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "platform/assets/asset.h"
#include "platform/assets/package.h"
#include "tools/sources.h"

namespace fs = std::filesystem;
using Json = nlohmann::json;

namespace {

std::map<std::string, std::map<std::string, std::string>> packages; // package, asset, content
std::map<std::string, std::string> packageOf;                       // by asset

std::string PackageName(const fs::path& folder) {
    std::string name = folder.generic_string();
    std::ranges::transform(name, name.begin(),
                           [](unsigned char c) { return c == '/' ? '_' : static_cast<char>(std::tolower(c)); });
    return (name.empty() ? "root" : name) + ".ab";
}

void Sort(std::map<std::string, std::string> assets) {
    for (auto& [asset, content] : assets) {
        std::string folder = fs::path(asset).parent_path().generic_string() + "/";
        std::string package = PackageName(fs::path(folder.substr(std::string_view("Assets/").size())).parent_path());
        packageOf[asset] = package;
        packages[package][asset] = std::move(content);
    }
}

// The packages of all assets that a text asset names.
void CollectNeeds(const Json& json, std::set<std::string>& needs) {
    if (json.is_string()) {
        auto found = packageOf.find(platform::assets::FullPath(json.get_ref<const std::string&>()));
        if (found != packageOf.end()) needs.insert(found->second);
    }
    if (json.is_structured())
        for (auto& part : json) CollectNeeds(part, needs);
}

// By package, what it needs directly or through others.
std::map<std::string, std::set<std::string>> FindNeeds() {
    std::map<std::string, std::set<std::string>> direct, all;
    for (auto& [package, assets] : packages)
        for (auto& [asset, content] : assets) CollectNeeds(Json::parse(content, nullptr, false, true), direct[package]);
    for (auto& [package, needs] : direct) {
        std::vector<std::string> open(needs.begin(), needs.end());
        while (!open.empty()) {
            std::string next = std::move(open.back());
            open.pop_back();
            if (next != package && all[package].insert(next).second)
                open.insert(open.end(), direct[next].begin(), direct[next].end());
        }
    }
    return all;
}

// A package's name, then its entries behind a tab, with the line ends that the game expects.
template <class Entries> void WriteGroup(std::string& list, const std::string& package, const Entries& entries) {
    list += package + "\r\n";
    for (auto& entry : entries) list += "\t" + entry + "\r\n";
}

} // namespace

int main(int argc, char** argv) try {
    if (argc != 3) {
        std::cerr << "usage: pack SOURCES PACKAGES\n";
        return 2;
    }
    fs::path output = argv[2];
    Sort(ReadSources(argv[1]));

    std::string mapping, manifest;
    for (auto& [package, assets] : packages) {
        std::vector<std::string> names;
        for (auto& [asset, content] : assets) names.push_back(asset);
        WriteGroup(mapping, package, names);
    }
    for (auto& [package, needs] : FindNeeds()) WriteGroup(manifest, package, needs);

    fs::create_directories(output);
    for (auto& old : fs::directory_iterator(output))
        if (old.path().extension() == ".ab") fs::remove(old); // anything else isn't ours
    std::string checksums; // by which the game knows that all packages are here, whole and of one build
    auto write = [&](const std::string& package, const std::map<std::string, std::string>& contents) {
        WriteGroup(checksums, package,
                   std::vector{std::to_string(platform::Package::Write(output / package, contents))});
    };
    for (auto& [package, assets] : packages) write(package, assets);
    write("Android", {{"AssetBundleManifest", manifest}});
    platform::Package::Write(output / "assettobundlemapping.ab",
                             {{"Assets/Res/AssetToBundleMapping.txt", mapping}, {"Checksums.txt", checksums}});
} catch (const std::exception& e) {
    std::cerr << "pack: " << e.what() << '\n';
    return 1;
}
