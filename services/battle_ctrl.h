#pragma once

#include <optional>

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}
namespace Proto {
enum class ReliveTypePo : int8_t;
}

// Revivals after the hero's death: the server counts them and is paid for them.
class BattleCtrl : public Singleton<BattleCtrl> {
public:
    void TosGetPlayerReliveInfo(); // the revive panel gets today's counts
    void TocGetPlayerReliveInfo(const Network::ProtoWrapper& wrapper);
    void TosPlayerRelive(std::optional<Proto::ReliveTypePo> reliveType = {}); // boss training names no kind
    void TocPlayerRelive(const Network::ProtoWrapper& wrapper);

    // Brings the dead hero back where he fell; it counts for the run.
    static void ReliveHero();
};

} // namespace Tessar
