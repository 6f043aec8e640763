#pragma once

namespace Tessar {

// The start without login and server, for trying things out.
struct TestCode {
    static void Init();
};

} // namespace Tessar
