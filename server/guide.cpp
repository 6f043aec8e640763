/*
 * Keeps the client's tutorial progress and settings as key-value pairs, and lets a novice empty
 * his pack and hands or skip the tutorial. Guide pairs and setting pairs pass through the same
 * bounded Set, but into separate lists. The end of the tutorial is stored among the guide pairs
 * too, by Player::FinishTutorial, and Player::IsNovice reads it back from there.
 */
#include <algorithm>

#include "server/answers.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr size_t LongestPair = 4096, MostPairs = 64; // all of them must fit into one login answer

// False when there is no room for it.
bool Set(std::vector<std::unique_ptr<KeyValuePairPoT>>& list, const KeyValuePairPoT& pair) {
    // Key and value count together, and exactly 4096 bytes still pass. With 64 pairs a list holds
    // at most 64 * 4096 = 262144 bytes.
    if (pair.key.size() + pair.value.size() > LongestPair) return false;
    auto known = std::ranges::find_if(list, [&](auto& other) { return other->key == pair.key; });
    // A known key can still change when the list is full; only a new key needs room.
    if (known != list.end()) (*known)->value = pair.value;
    else if (list.size() < MostPairs) list.push_back(std::make_unique<KeyValuePairPoT>(pair));
    else return false;
    return true;
}

} // namespace

UpdateGuideTocT Answer(Player& player, const UpdateGuideTosT& tos) {
    UpdateGuideTocT toc;
    if (!tos.pair) return Refuse(toc, UpdateGuideResultPo::NoData);
    // Set would append a new pair at the end, but IsNovice looks at the front, where
    // FinishTutorial puts the mark.
    if (tos.pair->key == "Finish" && tos.pair->value == "True") player.FinishTutorial();
    else if (!Set(player.Game().guide->guideList, *tos.pair)) return Refuse(toc, UpdateGuideResultPo::NoData);
    return toc;
}

CleanWeaponPackTocT Answer(Player& player, const CleanWeaponPackTosT&) {
    CleanWeaponPackTocT toc;
    if (!player.IsNovice()) return Refuse(toc, CleanWeaponPackResultPo::NotNovice);
    player.Pack().clear();
    player.Carried().clear();
    return toc;
}

ChangeNoviceStepTocT Answer(Player& player, const ChangeNoviceStepTosT& tos) {
    ChangeNoviceStepTocT toc;
    player.Game().guide->noviceStep = toc.noviceStep = tos.noviceStep;
    return toc;
}

SkipAllNoviceStepTocT Answer(Player& player, const SkipAllNoviceStepTosT&) {
    SkipAllNoviceStepTocT toc;
    if (!player.IsNovice()) return Refuse(toc, SkipAllNoviceStepResultPo::NotNovice);
    player.FinishTutorial();
    player.GiveStartSet();
    // The copies for the answer have to follow GiveStartSet, which replaces both the carried
    // weapons and the pack.
    for (auto& weapon : player.Carried()) toc.weapons.push_back(Copy(weapon));
    toc.pack = Copy(player.Game().pack);
    toc.guide = Copy(player.Game().guide);
    return toc;
}

UpdateSettingTocT Answer(Player& player, const UpdateSettingTosT& tos) {
    UpdateSettingTocT toc;
    if (!tos.pair || !Set(player.Game().setting->valueList, *tos.pair))
        return Refuse(toc, UpdateSettingResultPo::NoData);
    toc.pair = Copy(tos.pair);
    return toc;
}

} // namespace Tessar::Server
