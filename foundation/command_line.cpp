/*
 * Steps through the program's words and reads the value behind an option, naming that option in
 * the error when it can't.
 */
#include "foundation/command_line.h"

#include <stdexcept>

#include "foundation/string_utils.h"

namespace Tessar {

const std::string& CommandLine::Value() {
    // A copy, as Next changes what Word returns. Only a leading "--" is refused, so "-5" passes as
    // a value.
    auto option = Word();
    if (!Next() || Word().empty() || Word().starts_with("--")) throw std::invalid_argument(option + " needs a value");
    return Word();
}

int CommandLine::Int() {
    auto option = Word();
    auto value = ReadInt(Value());
    if (!value) throw std::invalid_argument(option + " needs a whole number, not " + Word());
    return *value;
}

float CommandLine::Float() {
    auto option = Word();
    auto value = ReadFloat(Value());
    if (!value) throw std::invalid_argument(option + " needs a number, not " + Word());
    return *value;
}

} // namespace Tessar
