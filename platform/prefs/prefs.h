#pragma once
// Small values that outlast the game, by key. A change counts at once and reaches the disk with the next Flush, at the
// latest when the game ends.

#include <string>
#include <string_view>

namespace platform::prefs {

// The given default when there is no such key, or it holds another kind of value.
int GetInt(std::string_view key, int otherwise = 0);
std::string GetString(std::string_view key, std::string_view otherwise = {});

void SetInt(std::string_view key, int value);
void SetString(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Remove(std::string_view key);
void RemoveAll(std::string_view ending = {}); // those whose keys end so

bool Flush(); // false when the file can't be written, which is logged, or couldn't be read at the start

void Reset(); // at the end of a game: flushes and lets go of everything read

} // namespace platform::prefs
