/*
 * Carries out a debug command, a word with text parameters, for the player who sent it. The branch
 * is chosen by the word and, for some commands, by the number of parameters; whatever fits no
 * branch is refused. Mail and items go through the player's own methods, while attr, tip and kick
 * just push a message to his game and change nothing else here.
 */
#include "foundation/string_utils.h"
#include "server/answers.h"

namespace Tessar::Server {

using namespace Proto;

// Commands for trying things out:
//     mail SUBJECT CONTENT [GOLD DIAMOND [ITEM COUNT]]
//     item ID [COUNT]      into the pack
//     attr KIND VALUE      changes the hero; KIND as in PlayerAttrEnumPo
//     tip TEXT             on the ticker
//     kick
DebugCommandTocT Answer(Player& player, const DebugCommandTosT& tos) {
    DebugCommandTocT toc;
    auto& parameters = tos.parameter;
    // A parameter that is missing or can't be read as a number takes the other value, so both
    // "item 5" and "item 5 x" make one of item 5.
    auto number = [&](size_t index, int otherwise) {
        return index < parameters.size() ? ReadInt(parameters[index]).value_or(otherwise) : otherwise;
    };
    if (tos.command == "mail" && parameters.size() >= 2) {
        std::unique_ptr<AwardPoT> award;
        // Without a third parameter the mail goes out with no award at all, rather than with an
        // empty one. "mail A B 10 0 7" attaches 10 gold and one of item 7.
        if (parameters.size() > 2) {
            award = std::make_unique<AwardPoT>();
            award->gold = number(2, 0);
            award->diamond = number(3, 0);
            if (parameters.size() > 4) Player::AddTo(*award, number(4, 0), number(5, 1));
        }
        player.SendMail(parameters[0], parameters[1], std::move(award));
    } else if (tos.command == "item") {
        auto item = player.Make(number(0, 0), number(1, 1));
        // Both steps can fail: Make may give no item, and Store may not take it. Either way the
        // command is refused and nothing is pushed.
        auto* stored = item ? player.Store(std::move(item)) : nullptr;
        if (!stored) return Refuse(toc, DebugCommandResult::DebugNotValid);
        UpdatePackTocT push;
        push.pack = std::make_unique<PackPoT>();
        // The push gets a copy, as the stored item stays with the player.
        push.pack->items.push_back(std::make_unique<ItemPoT>(*stored));
        player.Push(push);
    } else if (tos.command == "attr" && parameters.size() == 2) {
        UpdatePlayerAttrTocT push;
        push.attrs.push_back(std::make_unique<PlayerAttrPoT>());
        push.attrs[0]->attr = static_cast<PlayerAttrEnumPo>(number(0, 0));
        push.attrs[0]->values = {number(1, 0)};
        player.Push(push);
    } else if (tos.command == "tip" && !parameters.empty()) {
        BroadcastTipTocT push;
        push.tip = parameters[0];
        player.Push(push);
    } else if (tos.command == "kick") {
        KickOffTocT push;
        push.result = KickOffResultPo::KickOffByGM;
        player.Push(push);
    } else {
        return Refuse(toc, DebugCommandResult::DebugNotValid);
    }
    return toc;
}

} // namespace Tessar::Server
