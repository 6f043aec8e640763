#pragma once

#include <string>

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// Keeps the player's settings on the server.
class SettingCtrl : public Singleton<SettingCtrl> {
public:
    void TosUpdateSetting(const std::string& key, const std::string& value);
    void TocUpdateSetting(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
