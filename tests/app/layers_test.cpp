/*
 * Compares the layer numbers found in the loaded table with the constants of GameLayer, because
 * code and table each name the layers on their own. It then samples the rules about which layers
 * touch and block each other. The single test sets up the assets first, looks the names up, reads
 * the rules and finally makes sure that nothing was reported as an error on the way.
 */
#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "foundation/game_const.h"
#include "platform/scene/layers.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

TEST(Layers, TheTableOfTheGameKnowsAllLayersByTheirNumbers) {
    World world;
    // Stands before the log capture, so the errors counted below come from the lookups and the
    // rules.
    AssetBundleLoader::AnswerAssets();
    LogCapture log;
    // The list is kept by hand: a new constant in GameLayer is checked only after it is added
    // here.
    for (auto& [name, number] :
         std::initializer_list<std::pair<const char*, int>>{{"Default", GameLayer::Default},
                                                            {"Ignore", GameLayer::Ignore},
                                                            {"UI", GameLayer::UI},
                                                            {"Enemy", GameLayer::Enemy},
                                                            {"Player", GameLayer::Player},
                                                            {"Bullet", GameLayer::Bullet},
                                                            {"Wall", GameLayer::Wall},
                                                            {"Pet", GameLayer::Pet},
                                                            {"Trap", GameLayer::Trap},
                                                            {"Decorate", GameLayer::Decorate},
                                                            {"VirtualEnemy", GameLayer::VirtualEnemy},
                                                            {"Cat", GameLayer::Cat},
                                                            {"PlayerObstruct", GameLayer::PlayerObstruct},
                                                            {"Ground", GameLayer::Ground},
                                                            {"BattleCheck", GameLayer::BattleCheck},
                                                            {"Build", GameLayer::Build}})
        EXPECT_EQ(platform::layers::Find(name), number) << name;
    auto& rules = platform::layers::GetRules();
    // The other side names it.
    EXPECT_TRUE(platform::layers::Has(rules.touches[GameLayer::Bullet], GameLayer::VirtualEnemy));
    // Layers are asked for by number in a set per layer. Enemies walk through what carries the
    // PlayerObstruct layer.
    EXPECT_FALSE(platform::layers::Has(rules.blockedBy[GameLayer::Enemy], GameLayer::PlayerObstruct));
    // A lookup can give the right number and still complain, so the log is checked on its own.
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

} // namespace
} // namespace Tessar
