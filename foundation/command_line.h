#pragma once
// The words that a program was started with:
//
//     for (CommandLine words(argc, argv); words.Next();)
//         if (words.Word() == "--data") folder = words.Value();
//         else files.push_back(words.Word());

#include <string>
#include <vector>

namespace Tessar {

class CommandLine {
public:
    CommandLine(int argc, char** argv) : words_(argv, argv + argc) {}

    bool Next() { return ++at_ < words_.size(); } // to the first word, and on; false behind the last
    const std::string& Word() const { return words_[at_]; }

    // What follows an option, and then is the current word. They throw when that is missing or no such number: an
    // unset variable of a script would mean something else than was meant.
    const std::string& Value();
    int Int();
    float Float();

private:
    std::vector<std::string> words_; // the first is the program
    size_t at_ = 0;
};

} // namespace Tessar
