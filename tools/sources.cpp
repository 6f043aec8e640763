/*
 * Reads a folder of sources into a map from asset name to content and writes out the short forms
 * on the way. ReadSources walks the folder: a ".family" file goes through Expand once for each
 * target folder, and a file below a "Data" folder goes through ExpandTable, which uses Expand for
 * single rows. Expand merges the layers of each member and grade, lets Replace fill in the
 * numbers, and hands the result to its callback. Other files pass unchanged. Errors become
 * exceptions, to which ReadSources adds the file's path.
 */
#include "tools/sources.h"

#include <cstring>
#include <fmt/format.h>
#include <fstream>
#include <nlohmann/json.hpp>

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

namespace {

struct Names {
    int id, next, grade;
};

// A text that is nothing but a name becomes the number.
void Replace(Json& json, const Names& names) {
    // Goes down through nested objects and arrays; keys stay as they are, only values change.
    for (auto& part : json)
        if (part.is_structured()) Replace(part, names);
        else if (part.is_string()) {
            auto& text = part.get_ref<std::string&>();
            for (auto [name, number] :
                 {std::pair("{id}", names.id), {"{next}", names.next}, {"{grade}", names.grade}}) {
                if (text == name) {
                    // The assignment destroys the string that `text` refers to, so the loop must
                    // end here. A value "{id}" becomes the number 2001, while "{id}.asset" stays a
                    // text, "2001.asset".
                    part = number;
                    break;
                }
                for (size_t at; (at = text.find(name)) != text.npos;)
                    text.replace(at, std::strlen(name), std::to_string(number));
            }
        }
}

// Calls `use(id, content)` for each member in each of its grades.
template <class Use> void Expand(const Json& family, Use use) {
    // Without "grades" there is a single empty one, so each member gives one result.
    const Json grades = family.value("grades", Json::array({Json::object()}));
    for (auto member : family.at("members")) {
        int first = member.at("id"), from = member.value("from", 1),
            to = member.value("to", static_cast<int>(grades.size()));
        // Checked before grades are looked up by index below, where "from" 0 would reach before
        // the first.
        if (from < 1 || to < from || to > static_cast<int>(grades.size()))
            throw std::runtime_error(fmt::format("member {} has no such grades", first));
        Json each = member.value("each", Json::object());
        for (auto* key : {"id", "from", "to", "each"}) member.erase(key);
        size_t count = static_cast<size_t>(to - from + 1);
        for (size_t i = 0; i < count; ++i) {
            // Later layers win: "all", then the grade, then the member, then its "each" values. In
            // a merge patch a null removes the key.
            Json content = family.value("all", Json::object());
            content.merge_patch(grades[from - 1 + i]);
            content.merge_patch(member);
            for (auto& [key, values] : each.items()) {
                // "each" needs a value for each grade the member has, not for all grades of the
                // family: from 2 to 3 takes two values.
                if (values.size() != count)
                    throw std::runtime_error(fmt::format("member {} has {} grades, not so many {}", first, count, key));
                content[key] = values[i];
            }
            int id = first + static_cast<int>(i);
            // Ids count from the member's first grade, whatever its number. Member 2001 with two
            // grades gets id 2001, next 2002, grade 1, then id 2002, next -1, grade 2.
            Replace(content, {id, i + 1 < count ? id + 1 : -1, from + static_cast<int>(i)});
            use(id, std::move(content));
        }
    }
}

std::string ExpandTable(const std::string& text) {
    // A quick look at the text spares ordinary tables the parsing, and they keep their exact
    // bytes, comments included.
    if (text.find("\"members\"") == text.npos) return text;
    Json table = Json::parse(text, nullptr, true, true), rows = Json::array();
    for (auto& row : table.at("array"))
        if (row.contains("members")) Expand(row, [&](int, Json content) { rows.push_back(std::move(content)); });
        else rows.push_back(std::move(row));
    table["array"] = std::move(rows);
    return table.dump();
}

} // namespace

std::map<std::string, std::string> ReadSources(const fs::path& folder) {
    std::map<std::string, std::string> assets;
    for (auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        std::ifstream stream(entry.path(), std::ios::binary);
        std::string text(std::istreambuf_iterator<char>(stream), {});
        // Reading by istreambuf_iterator doesn't set the stream's state at the end of the file, so
        // this finds a file that couldn't be opened and not an empty one.
        if (!stream) throw std::runtime_error("can't read " + entry.path().string());
        std::string asset = "Assets/" + fs::relative(entry.path(), folder).generic_string();
        try {
            if (asset.ends_with(".family")) {
                Json family = Json::parse(text, nullptr, true, true);
                // Without "folders" the results lie beside the family file, as "." vanishes when
                // the path is normalized.
                const Json folders = family.value("folders", Json{{".", Json::object()}});
                for (auto& [folder, own] : folders.items()) {
                    // A fresh copy for each folder, or what one folder adds to "all" would go on
                    // into the next.
                    Json here = family;
                    here["all"].merge_patch(own);
                    Expand(here, [&](int id, Json content) {
                        std::string name = family.at("file");
                        name.replace(name.find("{id}"), 4, std::to_string(id));
                        auto path = (fs::path(asset).parent_path() / folder / name).lexically_normal().generic_string();
                        // The content starts with a comment line that names its family file, so
                        // whoever parses it must allow comments.
                        if (!assets.emplace(path, "// " + asset + "\n" + content.dump()).second)
                            throw std::runtime_error(path + " is there twice");
                    });
                }
            } else {
                if (asset.find("/Data/") != asset.npos) text = ExpandTable(text);
                if (!assets.emplace(asset, std::move(text)).second) throw std::runtime_error("is there twice");
            }
        } catch (const std::exception& e) {
            throw std::runtime_error(entry.path().string() + ": " + e.what());
        }
    }
    return assets;
}
