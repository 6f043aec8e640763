#pragma once
// Asset files as they are written, before anything is made of them.
//
// A file that others build on may leave words open, with values of its own, and they fill in theirs. So a family needs
// one file, and each further member a few lines:
//
//     Wall.mesh:         {"with": {"foot": "#30303a", "style": "Plain"},
//                         "parts": [{"color": "$foot"}, {"mesh": "Models/$style/Post.mesh"}]}
//     FactoryWall.mesh:  {"base": "Wall.mesh", "with": {"foot": "#452f2b"}}
//
// Templates do the same: {"base": "Prefabs/Room.prefab", "with": {"style": "Ice"}}.
// A text that is nothing but the word takes its value, of any kind; within a longer one its text is put.

#include <nlohmann/json.hpp>
#include <string_view>
#include <vector>

#include "platform/core/fields.h"

namespace platform::source {

using Json = nlohmann::ordered_json;

Json Parse(std::string_view bytes, ReadContext& context); // an object; null, and a problem, when it is none

// The file and all that it builds on, the lowest first, all words filled in. Empty when one of them can't be read.
std::vector<Json> ReadLayers(std::string_view bytes, ReadContext& context);
std::vector<Json> ReadLayers(Json file, ReadContext& context);

} // namespace platform::source
