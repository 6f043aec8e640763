#pragma once
// The readable content below assets/, as the game will find it.
//
// What comes in many grades is written once. A file "Parts.family" stands for one file for each member and grade:
//
//     {
//         "file": "{id}.asset",                                  // beside this one
//         "all": {"class": "PartConfig", "id": "{id}"},          // in every one
//         "grades": [{"quality": "WHITE"}, {"quality": "GREEN"}], // and these by the grade
//         "members": [
//             {"id": 2001, "partShape": "Shape1"},               // 2001 in the first grade, 2002 in the second
//             {"id": 2008, "from": 2, "each": {"level": [2]}}    // from the second on, with a value for each grade
//         ]
//     }
//
// "{id}", "{next}" (the next grade's id, -1 behind the last) and "{grade}" (from 1) are replaced in all texts. "from"
// and "to" limit a member's grades.
//
// "folders": {"Ice": {"with": {"style": "Ice"}}, "Sand": {"with": {"style": "Sand"}}} puts all members into each of
// these folders, with what stands there.
//
// Tables take the same form for their rows: such an object, without "file", in "array".

#include <filesystem>
#include <map>
#include <string>

// Content by asset, "Assets/Res/Data/Item.json". Throws std::runtime_error, naming the file, when one can't be read.
std::map<std::string, std::string> ReadSources(const std::filesystem::path& folder);
