#pragma once

namespace Tessar {

struct ConfigData;

// The start without login and server, for trying things out. The configuration says where it leads.
struct TestCode {
    static void Init();
    static void InitWeaponData(); // the player's record with the weapon that everybody begins with
    static void TryToCreateTestEnemy(const ConfigData& config);
};

} // namespace Tessar
