#pragma once

#include <string>

#include "foundation/singleton.h"

namespace Tessar {

struct SettingVo;
namespace Network {
struct ProtoWrapper;
}
namespace Proto {
struct SettingPo;
}

// Keeps the player's settings on the server.
class SettingCtrl : public Singleton<SettingCtrl> {
public:
    static constexpr const char* Character = "character"; // the setting that says whom he plays; others: SettingConst

    void Change(const std::string& key, int value); // here and there
    void TosUpdateSetting(const std::string& key, const std::string& value);
    void TocUpdateSetting(const Network::ProtoWrapper& wrapper);
};

struct SettingProtoConverter {
    static void ToSettingVo(SettingVo& settingVo, const Proto::SettingPo& settingPo); // in place of what it held
};

} // namespace Tessar
