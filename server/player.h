#pragma once

#include <functional>
#include <memory>
#include <random>
#include <vector>

#include "net/proto/catalogue.h"
#include "server/state_generated.h"
#include "server/tables.h"

namespace Tessar {
struct Trial;
}

namespace Tessar::Server {

using ItemList = std::vector<std::unique_ptr<Proto::ItemPoT>>;

// A player's stored state with what the rules do to it again and again.
class Player {
public:
    Player(const Tables& tables, int userId, bool tutorial, int64_t now); // a new one
    Player(const Tables& tables, StateT state) : tables(tables), state(std::move(state)) {}

    // Tells the time before each request, and clears the day's counters when a new day has come.
    void SetTime(int64_t milliseconds);
    int64_t Now() const { return now_; }

    Proto::GamePoT& Game() { return *state.game; }
    Proto::PlayerPoT& Info() { return *state.game->player; }
    bool IsNovice(); // the tutorial isn't finished
    void FinishTutorial();
    void GiveStartSet();                         // in place of all weapons and items
    bool MayEnter(const Trial& trial, int used); // if not, he is told why

    // --- Items. Weapons on the hero are in Info().weapons, all else in the pack.
    ItemList& Pack() { return state.game->pack->items; }
    ItemList& Carried() { return Info().weapons; }
    static Proto::ItemPoT* Find(ItemList& list, int oid);
    static Proto::ItemPoT* At(ItemList& list, int cell);
    static std::unique_ptr<Proto::ItemPoT> Take(ItemList& list, int oid);
    Proto::ItemPoT* FindWeapon(int oid); // carried or in the pack
    int FreeCell();                      // of the pack, -1 when it is full
    const ItemCo* Row(const Proto::ItemPoT& item) const { return tables.Item(item.itemId); }

    std::unique_ptr<Proto::ItemPoT> Make(int itemId, int count); // a registered item that lies nowhere yet
    // Puts an item into the pack, onto a stack when there is one with room. Null when it doesn't fit.
    Proto::ItemPoT* Store(std::unique_ptr<Proto::ItemPoT> item);
    void UseDrug(int itemId, int count); // drugs work at once and never lie in the pack
    // Leaves one piece where a stack lay and moves the others to a free cell. False when there is none.
    bool Single(Proto::ItemPoT& item);
    // Mounted parts of a weapon that goes for good. They return to the pack, or by mail when it is full.
    void SaveParts(Proto::ItemPoT& weapon);

    // Experience from items that are used up. Climbs as many levels as it is worth.
    struct Materials {
        int exp = 0, cost = 0;
        bool valid = false; // all lie in the pack, may be used up for that item and are named once
    };
    Materials Weigh(const std::vector<int>& oids, const Proto::ItemPoT& upgraded);
    void Climb(Proto::ItemPoT& item, int& exp, int added);

    // --- Currencies and awards
    static int Plus(int total, int64_t change); // held within what the client can read
    std::unique_ptr<Proto::UpdateItemPoT> Totals();
    static void AddTo(Proto::AwardPoT& award, int itemId, int count);     // knows the currencies among the items
    static void AddGoods(Proto::AwardPoT& award, std::string_view goods); // "item_count_weight,...", without the weight
    // Gives all of it, or nothing and null when the pack has no room. Parts that a mail brings back come as grown as
    // they were.
    std::unique_ptr<Proto::UpdateItemPoT> Grant(const Proto::AwardPoT& award, int64_t mailId = 0);
    int64_t SendMail(std::string subject, std::string content, std::unique_ptr<Proto::AwardPoT> award);

    void Seed(uint32_t seed) { random_.seed(seed); } // so that chance repeats itself
    int Random(int below) { return static_cast<int>(random_() % below); }

    // Messages that follow the answer.
    template <class Toc> void Push(const Toc& toc) {
        pushes.emplace_back(Proto::NumberOf<typename Toc::TableType>, [toc](flatbuffers::FlatBufferBuilder& builder) {
            builder.Finish(Toc::TableType::Pack(builder, &toc));
        });
    }
    std::vector<std::pair<Proto::ProtoType, std::function<void(flatbuffers::FlatBufferBuilder&)>>> pushes;

    const Tables& tables;
    StateT state;

private:
    int64_t now_ = 0;
    std::mt19937 random_{std::random_device()()};
};

} // namespace Tessar::Server
