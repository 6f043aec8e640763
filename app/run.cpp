/*
 * Starts and ends one game; the constructor sets configuration and asset access before it loads
 * the first scene.
 */
#include "app/run.h"

#include "app/asset_bundle_loader.h"
#include "app/game.h"
#include "app/game_context.h"
#include "foundation/log_collector.h"
#include "net/net_proxy.h"
#include "platform/prefs/application.h"
#include "platform/scene/scene.h"
#include "ui/ui.h"

namespace Tessar {

void DescribeGame() { platform::application::Describe("tessar", "0.1"); }

GameRun::GameRun(const platform::window::Options& options, const std::string& config) : engine_(options) {
    Game::ConfigChanges = config;
    DescribeGame();
    AssetBundleLoader::AnswerAssets();
    platform::scenes::Load("Start");
}

GameRun::~GameRun() {
    // The game hears of the quit while its scenes still exist. engine_ is a member, so it outlives
    // this whole body.
    if (GameContext::game) GameContext::game->OnQuit();
    platform::scenes::Reset();
    UI::Reset();
    GameContext::Reset();
    EndAllSingletons();
    // Static state would otherwise carry over into the next GameRun.
    Game::ConfigChanges.clear();
    Network::NetProxy::OwnServer = nullptr;
    utils::LogCollector::Quit();
}

} // namespace Tessar
