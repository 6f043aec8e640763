#pragma once

namespace Tessar {

// The number that the table General holds under an id; 0 when there is none. GeneralKeyConst names the ids.
int GeneralNumber(int id);

} // namespace Tessar
