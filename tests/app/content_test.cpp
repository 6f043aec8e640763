// Checks all content of the game: everything loads, and everything that leads somewhere arrives. Each problem is told
// with its file and its place there.

#include <functional>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <set>

#include "app/asset_bundle_loader.h"
#include "app/data/audio_config.h"
#include "app/data/boss_config.h"
#include "app/data/char_skill_config.h"
#include "app/data/city_config.h"
#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/data/guide_config.h"
#include "app/data/item_tables.h"
#include "app/data/pet_config.h"
#include "app/data/player_config.h"
#include "app/data/room_tables.h"
#include "app/data/table_file.h"
#include "app/data/trap_config.h"
#include "app/data/weapon_data.h"
#include "app/resource_manager.h"
#include "combat/effects/affix_helper.h"
#include "combat/weapons/weapon_base.h"
#include "dungeon/room_style.h"
#include "foundation/ui_behaviour.h"
#include "hall/earth_scene.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/ui/button.h"
#include "platform/ui/cell_list.h"
#include "services/item_vo.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

// Every test here gets its own World, the data tables and the list of shipped files. The Need and
// Check helpers tell a problem and go on instead of stopping, so one run lists everything that is
// broken. A new check should do the same, and only return early where the next step would read
// something that isn't there.
struct ContentTest : testing::Test {
    ContentTest() {
        AssetBundleLoader::AnswerAssets();
        platform::Package mapping(AssetBundleLoader::Instance().FullABPath(AssetBundleConst::Mapping));
        // The mapping pairs a package with a path, and only the path is kept. The set drops
        // repeated paths and sorts the rest, so problems come in the same order in every run.
        for (auto& [package, path] : AssetBundleLoader::ReadList(*mapping.Find(AssetBundleConst::MappingAsset)))
            files.insert(path);
    }

    // Static, because the local Visitor of a test below calls it and has no fixture object.
    // ADD_FAILURE marks the test as failed without leaving the function, so code after a call
    // still runs.
    static void Problem(const std::string& place, const std::string& text) { ADD_FAILURE() << place << ": " << text; }

    // `place` names a file, or a template by the beginning of its path, its number and its ending.
    void NeedFile(const std::string& place, const std::string& path) {
        // Only the listed paths are compared, and nothing is loaded, so this is cheap enough to
        // call for each number. The comparison is exact, so a difference in upper or lower case
        // counts as a missing file.
        if (!files.contains(platform::assets::FullPath(path))) Problem(place, "there is no " + path);
    }
    // The kind may hold folders of its own: "OpenWorld/Battle" with 7 asks for
    // Prefabs/Config/OpenWorld/Battle/7.asset.
    void NeedConfig(const std::string& place, const std::string& kind, int id) {
        NeedFile(place, "Prefabs/Config/" + kind + "/" + std::to_string(id) + ".asset");
    }
    // An enemy is a configuration and a template under the same number. Each is asked for on its
    // own, so an enemy that lacks both is told twice.
    void NeedEnemy(const std::string& place, int id) {
        NeedConfig(place, "Enemy", id);
        NeedFile(place, "Prefabs/Monster/" + std::to_string(id) + ".prefab");
    }
    void NeedCurve(const std::string& place, int id) {
        NeedFile(place, "Prefabs/BulletCurve/BulletCurve_" + std::to_string(id) + ".prefab");
    }

    // The callers look the row up, and a null pointer means that it is missing. The id is passed
    // along only for the message, as a missing row can't tell it.
    template <class Row>
    void NeedRow(const std::string& place, const std::string& table, const std::shared_ptr<const Row>& row, int id) {
        if (!row) Problem(place, table + " has no row " + std::to_string(id));
    }
    void NeedItem(const std::string& place, int id) { NeedRow(place, "Item", data.GetItem(id), id); }
    void NeedDropGroup(const std::string& place, int id) { NeedRow(place, "DropGroup", data.GetDropGroup(id), id); }
    void NeedDrop(const std::string& place, int id) { NeedRow(place, "Drop", data.GetDrop(id), id); }
    // Goods are entries with commas between them. An entry that can't be parsed throws, and the
    // catch inside the loop turns that into a problem, so the entries after it are still checked.
    // An empty string has no entries and passes.
    void NeedGoods(const std::string& place, const std::string& goods) {
        std::stringstream entries(goods);
        for (std::string entry; std::getline(entries, entry, ',');) {
            try {
                NeedItem(place, DropItemConfig::ParseFrom(entry).itemId);
            } catch (const std::exception& e) {
                Problem(place, e.what());
            }
        }
    }
    // Both ends may be equal: {3, 3} passes, while {5, 2}, {4} and an empty list are told. The
    // size is tested first, so a short list is never indexed.
    void NeedRange(const std::string& place, const std::vector<int>& range) {
        if (range.size() != 2 || range[0] > range[1]) Problem(place, "is no range from a minimum to a maximum");
    }
    // The file is named after the number that it has inside.
    void NeedId(const std::string& path, int id) {
        // The slash belongs to the comparison: without it, a file 112.asset that holds the id 12
        // would pass.
        if (!path.ends_with(fmt::format("/{}.asset", id))) Problem(path, "has the id " + std::to_string(id));
    }
    // Follows the numbers in each action of a plan. Most of them count only for one type of action
    // or one skill, so they are looked up under that condition, as an unused field may hold
    // anything.
    void CheckPlans(const std::vector<ActionGroupWrapper>& groups) {
        for (auto& group : groups) {
            if (!group.actionGroup) continue; // told by another test
            for (auto& action : group.actionGroup->types) {
                std::string place = group.actionGroup->path + " types";
                if (action.type == ActionTypeEnum::Bullet) NeedCurve(place, action.bulletCurveId);
                if (action.type == ActionTypeEnum::PlayEffect)
                    NeedFile(place, fmt::format("Effects/{}.prefab", action.PlayEffectParam.effectId));
                if (action.skillId == Skill::Enemy::EnemySkillType::Affix)
                    NeedConfig(place, "Skill", action.affixSkillId);
                // The enemies to call are text with commas between the numbers, so "101,102" asks
                // for two enemies. Empty text asks for none, which is why no type of action has to
                // be tested first.
                std::stringstream ids(action.callEnemyId);
                for (std::string id; std::getline(ids, id, ',');) NeedEnemy(place, std::stoi(id));
            }
        }
    }
    // What a plan tells the model that follows it.
    void CheckAnimations(const std::string& model, const std::vector<ActionGroupWrapper>& groups) {
        // The loaded template is held in a variable, as the animator found below is a plain
        // pointer into it. A template that can't be loaded leaves the animator null and is told by
        // the same message.
        auto made = platform::assets::Load<platform::Template>(platform::assets::FullPath(model));
        auto animator = made ? made->object()->GetComponentInChildren<platform::Animator>(true) : nullptr;
        // This comes before the plans are looked at, so a model needs an animator with a
        // controller even if its plans have no Animation action. Returning here also keeps the
        // loop from using a null animator.
        if (!animator || !animator->controller) return Problem(model, "has no animator that plans could steer");
        for (auto& group : groups)
            for (auto& action : group.actionGroup ? group.actionGroup->types : std::vector<SingleAction>())
                if (action.type == ActionTypeEnum::Animation && !animator->HasParameter(action.AnimParamName))
                    Problem(model, fmt::format("its animator knows no {}, which {} names", action.AnimParamName,
                                               group.actionGroup->path));
    }
    // An affix without a configuration gives an empty list, so comparisons of features pass over
    // it. The missing file itself is told by the NeedConfig calls beside the uses of this.
    static std::vector<AffixFeatureType> FeaturesOf(int affixId) {
        std::vector<AffixFeatureType> types;
        if (auto affix = Battle::Affix::AffixHelper::GetAffixConfig(affixId))
            for (auto& feature : affix->features) types.push_back(feature.type);
        return types;
    }
    // It is about a shop or a boss.
    static bool NeedsLuck(AffixFeatureType type) {
        using enum AffixFeatureType;
        return type == ShopPrice || type == BossDropItemCountChange || type == BossDropWeaponQuality;
    }
    // The template's class decides how a weapon attacks, and must suit the style that affixes and animations go by.
    void CheckClass(const WeaponData& weapon) {
        // Steps that the later ones build on return at once: without a template there are no
        // components, and without exactly one weapon component it is unclear which to judge. A
        // wrong gunId is only told, and the style is still compared.
        auto path = fmt::format("Prefabs/Weapon/Weapon_{}.prefab", weapon.weaponId);
        auto made = platform::assets::Load<platform::Template>(platform::assets::FullPath(path));
        if (!made) return Problem(path, "can't be loaded");
        auto classes = made->object()->GetComponents<WeaponBase>();
        if (classes.size() != 1) return Problem(path, fmt::format("has {} weapons in one", classes.size()));
        auto& type = *classes[0];
        if (type.gunId != weapon.weaponId) Problem(path, "has another weapon's gunId");
        using enum WeaponStyle;
        // Keys are the record names of the weapon classes, and two of them share LASER. A new
        // weapon class needs an entry here, since at() below throws for a name that the map lacks.
        static const std::map<std::string_view, WeaponStyle> Styles{
            {"WeaponInGun", GUN},         {"WeaponInClose", SWORD},      {"WeaponInLaser", LASER},
            {"WeaponInLightning", LASER}, {"WeaponInStoreForce", STORE}, {"WeaponInSummon", SUMMON}};
        std::string_view name = type.GetRecordType().name;
        // The one mismatch that is allowed: a WeaponInLaser may have the style GUN. It doesn't
        // hold for the other classes, so a WeaponInLightning with GUN is still a problem.
        bool singleRays = name == "WeaponInLaser" && weapon.weaponType == GUN;
        if (Styles.at(name) != weapon.weaponType && !singleRays)
            Problem(path, fmt::format("is a {}, which doesn't suit {}", name, weapon.path));
    }
    // Picks configurations by their type and not by their folder. The cast also accepts derived
    // types, so a check for a base type sees their configurations too. Assets that don't load are
    // passed over here, as EveryAssetLoadsAndItsReferencesLeadToAssets tells them. The reference
    // that a check gets is meant for that call only and must not be kept.
    template <class Config, class Check> void EachConfig(Check check) {
        for (auto& path : files) {
            auto asset = path.ends_with(".asset") ? platform::assets::Load<platform::Asset>(path) : nullptr;
            if (auto* config = dynamic_cast<const Config*>(asset.get())) check(path, *config);
        }
    }
    template <class Check> void Each(const std::string& place, const std::vector<int>& ids, Check check) {
        for (int id : ids) check(place, id);
    }

    // Members are built in the order of their declaration, so the world stands before the data
    // loader is asked for, and both are there when the constructor's body fills the files.
    World world;
    DataLoader& data = DataLoader::Instance();
    std::set<std::string> files; // by full path
};

// A row's field, as problems name it.
std::string At(const char* table, int id, const char* field) {
    // At("Item", 12, "icon") gives "Data/Item.json row 12 icon", which leads straight to the place
    // to mend.
    return fmt::format("Data/{}.json row {} {}", table, id, field);
}

// Loads each listed file, then walks its fields and asks for every asset that they name. Templates
// and scenes hold objects whose components have fields of their own, so those are walked as well,
// down through all children.
TEST_F(ContentTest, EveryAssetLoadsAndItsReferencesLeadToAssets) {
    struct Visitor : platform::FieldVisitor {
        void Asset(const std::string& target, const platform::RecordType& type, std::string_view field) override {
            // The load asks for the type that the field declares, not just for any asset at that
            // path.
            if (!platform::assets::Load(target, type))
                Problem(path + " " + std::string(field), "no " + std::string(type.name) + " at " + target);
        }
        void Object(platform::SceneObject& object) {
            // Asking for the base type gives the components of every kind. Each is visited through
            // its own record type, and the type's name is handed on so that a problem can say
            // which component holds the field.
            for (auto& component : object.GetComponents<platform::Component>())
                component->GetRecordType().Visit(component->RecordAddress(), component->GetRecordType().name, *this);
            for (auto* child : object.place().Children()) Object(*child->gameObject());
        }
        std::string path;
    } visitor;
    // Stands before the loop so that errors logged while assets load are caught too. They fail the
    // test at the end, even where the load itself gave an asset.
    LogCapture log;
    for (auto& path : files) {
        auto asset = platform::assets::Load(path, platform::Asset::RecordFields());
        if (!asset) {
            Problem(path, "can't be loaded");
            continue;
        }
        // Has to be set before any visit, as the visitor puts it at the front of each problem and
        // otherwise would name the file before.
        visitor.path = path;
        asset->GetRecordType().Visit(asset->RecordAddress(), {}, visitor);
        if (auto made = std::dynamic_pointer_cast<const platform::Template>(asset)) visitor.Object(*made->object());
        if (auto scene = std::dynamic_pointer_cast<const platform::SceneAsset>(asset))
            for (auto& object : scene->objects()) visitor.Object(*object);
    }
    log.FailForErrors();
}

// ---- panels

// The references to other objects among a record's fields, those in lists and records inside it included.
void EachReference(const platform::FieldType& type, void* at, const std::string& name,
                   const std::function<void(const std::string&, void*)>& tell) {
    // Works on raw memory: the record type says where each field lies, and `at` is the address of
    // the value that the type describes. The two must belong together, or the addresses worked out
    // from them are wrong.
    if (auto* record = dynamic_cast<const platform::RecordType*>(&type)) {
        // The base may lie at another address than the whole record, so the address is converted
        // first. The name stays as it is, which makes inherited fields read like the class's own.
        if (record->base) EachReference(*record->base, record->toBase(at), name, tell);
        // Names grow on the way down: a field icon in a record info becomes "info.icon", and the
        // third entry of a list cells becomes "cells[2]". At the top the name is empty, so no dot
        // is put in front.
        for (auto& field : record->fields)
            EachReference(field.type(), field.at(at), name.empty() ? field.name : name + "." + field.name, tell);
    } else if (auto* list = dynamic_cast<const platform::detail::ListType*>(&type)) {
        // The element type isn't known at compile time, so element i is found by stepping i times
        // the element's size in bytes from the first. An empty list runs no step and tells
        // nothing.
        auto [element, count] = list->Elements(at);
        for (size_t i = 0; i < count; ++i)
            EachReference(list->Element(), static_cast<char*>(const_cast<void*>(element)) + i * list->ElementSize(),
                          fmt::format("{}[{}]", name, i), tell);
    } else if (dynamic_cast<const platform::detail::ObjectRefType*>(&type)) {
        // Reported whether it is set or not. Deciding whether the reference leads anywhere is left
        // to the caller, who gets its address for that.
        tell(name, at);
    }
}

// A panel's class names what it works with as fields; its template must say where each of them is.
TEST_F(ContentTest, PanelsHaveEveryPartAndMethodThatTheyName) {
    // Finds empty references by copying. The component's record is copied into a fresh one, and
    // the context notes a link for each reference that leads somewhere. A reference in the copy
    // without such a link is a part that the template doesn't name.
    auto needParts = [](const std::string& path, platform::Component& component) {
        auto& type = component.GetRecordType();
        std::unique_ptr<platform::Tracked> copy(type.create());
        platform::CopyContext context; // gets the references that lead somewhere
        void* record = dynamic_cast<platform::Described&>(*copy).RecordAddress();
        type.Copy(record, component.RecordAddress(), context);
        // The walk goes over the copy and not over the component, since links are matched by the
        // address of the field and the context holds addresses inside the copy. The copy and its
        // context therefore have to live until the walk is over.
        EachReference(type, record, "", [&](const std::string& name, void* at) {
            if (std::ranges::none_of(context.links, [&](auto& link) { return link.field == at; }))
                Problem(path, fmt::format("{} doesn't say where {} is", type.name, name));
        });
    };
    // Cells call methods of the panel that their list stands on.
    std::function<void(const std::string&, platform::Ref<platform::SceneObject>)> check = [&](auto& path, auto object) {
        // The lambda calls itself for cells and children, which is why it is held in a
        // std::function and captures itself by reference.
        for (auto* component : object->Components()) {
            auto* button = dynamic_cast<platform::Button*>(component);
            // A button with an empty click names no method and passes. The others need an object
            // above them that has the method, so the button must already stand in its panel when
            // this is asked.
            if (button && !button->click.empty() && !button->CallMethod(true))
                Problem(path, fmt::format("nothing above {} has a method {}", object->name(), button->click));
            // A cell is a template of its own and isn't among the panel's children. It is copied
            // to a place under the list, because checked alone its buttons would find no panel
            // above them.
            if (auto* list = dynamic_cast<platform::CellList*>(component); list && list->cell)
                check(path, platform::SceneObject::CopyDormant(list->cell->object(), object->transform()));
            // Only panels' own classes and records whose names end in "Cell" must have every
            // reference set. Other components may leave theirs empty, and a class for cells with
            // another ending wouldn't be checked.
            auto& type = component->GetRecordType();
            if (dynamic_cast<UIBehaviour*>(component) || std::string_view(type.name).ends_with("Cell"))
                needParts(path, *component);
        }
        for (auto* child : object->transform()->Children()) check(path, child->gameObject());
    };
    // Takes only templates in the UI folder whose own names begin with "UI". A panel that is named
    // otherwise is not checked here.
    for (auto& path : files)
        if (path.starts_with("Assets/Res/Prefabs/UI/UI")) {
            auto panel = platform::assets::Load<platform::Template>(path);
            // The check runs on a copy of the panel, so the cells that it adds don't end up in the
            // loaded template. The result of Copy() lives until the end of this statement, and so
            // through the whole check.
            if (panel) check(path, panel->Copy()->object());
        }
}

TEST_F(ContentTest, EveryTableIsReadWithoutUnknownFieldsOrRepeatedRows) {
    LogCapture log;
    // The wrapper comes as a bare address, so one lambda serves all tables; the record type passed
    // with it must be the one of that wrapper.
    auto check = [&](const char* table, const platform::RecordType& type, void* wrapper) {
        std::string path = "Data/" + std::string(table) + ".json";
        auto text = ResourceManager::Instance().GetText(path);
        if (!text) return;
        platform::ReadContext context(path);
        // The last argument turns exceptions off: broken text gives a discarded value instead, so
        // one malformed table is told and the next ones are still read.
        auto json = nlohmann::ordered_json::parse(*text, nullptr, false);
        if (json.is_discarded()) Problem(path, "is malformed");
        else type.Read(wrapper, json, context);
    };
// CHECK_TABLE(Item) makes a TableFile<ItemCo> and reads Data/Item.json into it. The braces give
// each use its own scope, so the same variable name can be used for every table.
#define CHECK_TABLE(Name)                                                                                              \
    {                                                                                                                  \
        TableFile<Name##Co> wrapper;                                                                                   \
        check(#Name, TableFile<Name##Co>::RecordFields(), &wrapper);                                                   \
    }
    // Runs the macro for each table in DATA_TABLES, so a table added there is checked without a
    // change here. The real load follows while the log is still captured, and its errors count as
    // well.
    DATA_TABLES(CHECK_TABLE)
#undef CHECK_TABLE
    data.Load();
    log.FailForErrors();
}

// Goes both ways: items must lead to their files and rows, and the rows for weapons, drugs, gifts
// and keys must lead to items, affixes or pets. Which links an item needs depends on its gType.
TEST_F(ContentTest, ItemsLeadToWhatTheyAre) {
    for (auto& item : data.GetItem()) {
        auto at = [&](const char* field) { return At("Item", item->id, field); };
        // The first pair is spelled out so that the list has a type, which the braces after it
        // then follow. Empty paths are allowed and skipped.
        for (auto& [field, path] :
             {std::pair("iconBg", item->iconBg), {"icon", item->icon}, {"dropTexture", item->dropTexture}})
            if (!path.empty()) NeedFile(at(field), path);
        if (!item->prefab.empty()) NeedFile(at("prefab"), "Prefabs/" + item->prefab);
        // Zero or less means that no level follows. For a Charge item the number isn't taken as an
        // item's id.
        if (item->nextLvId > 0 && item->gType != ItemType::Charge) NeedItem(at("nextLvId"), item->nextLvId);
        if (item->gType == ItemType::Part) NeedConfig(at("id"), "Part", item->id);
        if (item->gType == ItemType::Part && item->numMax != 1)
            Problem(at("numMax"), "each part grows by itself, so parts can't stack");
        if (item->gType == ItemType::Charge && item->changePrice <= 0) Problem(at("changePrice"), "it costs nothing");
        // 3006 and 3007 are drugs for which no Drug row is asked. They still have to exist as
        // items, which the list at the end of this test sees to.
        if (item->gType == ItemType::Drug && item->id != 3006 && item->id != 3007)
            NeedRow(at("id"), "Drug", data.GetDrug(item->id), item->id);
        if (item->gType == ItemType::Key) NeedRow(at("id"), "Key", data.GetKey(item->id), item->id);
        if (item->gType == ItemType::Gift) NeedRow(at("id"), "Gift", data.GetGift(item->id), item->id);
        if (item->gType == ItemType::Weapon) {
            // A weapon item has two links: its own id names the configuration, while pType names
            // the row in the Weapon table. Several items can therefore share one row.
            NeedConfig(at("id"), "Weapon", item->id);
            NeedRow(at("pType"), "Weapon", data.GetWeapon(item->pType), item->pType);
        }
    }
    for (auto& weapon : data.GetWeapon()) {
        if (weapon->petId) NeedConfig(At("Weapon", weapon->id, "petId"), "Pet", weapon->petId);
        for (auto* ids : {&weapon->affixIds, &weapon->tempAffixIds})
            for (int id : *ids) NeedConfig(At("Weapon", weapon->id, "affixes"), "Affix", id);
    }
    // The other direction of the check for drugs above: a Drug row whose id is no item is told
    // here.
    for (auto& drug : data.GetDrug()) NeedItem(At("Drug", drug->id, "id"), drug->id);
    for (auto& gift : data.GetGift())
        for (int id : gift->itemArray) {
            std::string place = At("Gift", gift->id, "itemArray");
            NeedItem(place, id);
            if (auto item = data.GetItem(id); item && item->gType == ItemType::Drug)
                Problem(place, "drugs work at once, so a gift wastes them");
            auto box = data.GetItem(gift->id), item = data.GetItem(id);
            // The description has to contain the item's name letter for letter, so renaming an
            // item also means changing the text of each gift that holds it. If either of the two
            // is missing, there is nothing to compare.
            if (box && item && box->desc.find(item->name) == std::string::npos)
                Problem(At("Item", box->id, "desc"), "hides that " + item->name + " is in it");
        }
    for (auto& key : data.GetKey())
        for (int id : key->relateAffix) NeedConfig(At("Key", key->id, "relateAffix"), "Affix", id);
    // These are used by number in code, so no table row has to lead to them, and their loss could
    // go unnoticed by the checks above. Code that names another item should add it here.
    for (int id : {1, 2, 3, 4, 2001, 2049, 3003, 3006, 3007, 41052, 47021}) NeedItem("items that code names", id);
}

TEST_F(ContentTest, DropsLeadToItems) {
    for (auto& group : data.GetDropGroup()) NeedGoods(At("DropGroup", group->id, "goods"), group->goods);
    for (auto& drop : data.GetDrop()) {
        // The group is looked up only if something is copied from it, so rows with a count of zero
        // may hold any number there.
        if (drop->copyGoodsCount > 0) NeedDropGroup(At("Drop", drop->id, "copyGroup"), drop->copyGroup);
        // DropType decides what a row belongs to: 2 is for enemies, and the lookups at the end of
        // this test use 0 for crates and 1 for breakable props.
        if (drop->DropType == 2) NeedEnemy(At("Drop", drop->id, "MonstrID"), drop->MonstrID);
    }
    for (auto& drop : data.GetOpenWorldDrop()) {
        auto at = [&](const char* field) { return At("OpenWorldDrop", drop->id, field); };
        // 10001 is let through without an enemy of that number; every other value has to be one.
        if (drop->MonstrID != 10001) NeedEnemy(at("MonstrID"), drop->MonstrID);
        if (drop->fixItemId) NeedItem(at("fixItemId"), drop->fixItemId);
        NeedRange(at("dropNumber"), drop->dropNumber);
        NeedRange(at("dropItemLevel"), drop->dropItemLevel);
        // A row needs at least one weight of its own chapter within its levels, both ends
        // included. With levels 2 to 4, a weight for level 4 is enough, and one for level 5 isn't.
        bool any = std::ranges::any_of(data.GetOpenWorldDropWeight(), [&](auto& weight) {
            return weight->difficulty == drop->worldChapter && weight->level >= drop->dropItemLevel[0] &&
                   weight->level <= drop->dropItemLevel[1];
        });
        if (!any) Problem(at("dropItemLevel"), "OpenWorldDropWeight has no such level");
    }
    for (auto& crate : data.GetOpenWorldRoomCrateDrop())
        NeedDropGroup(At("OpenWorldRoomCrateDrop", crate->id, "dropGroup"), crate->dropGroup);
    for (int crate = 0; crate <= 3; ++crate)
        if (!data.GetDropByTypeAndId(0, crate))
            Problem("Data/Drop.json", "no row for crates of kind " + std::to_string(crate));
    if (!data.GetDropByTypeAndId(1, 0)) Problem("Data/Drop.json", "no row for breakable props");
    NeedDropGroup("the teaching run's crate", 9999);
}

TEST_F(ContentTest, EveryPartAndWeaponCanBeFound) {
    // Only goods of a DropGroup count as found. An item that is named elsewhere, such as by
    // fixItemId of an OpenWorldDrop row, is still told if no group has it.
    std::set<int> found;
    for (auto& group : data.GetDropGroup())
        for (auto& entry : DropItemConfig::ParseList(group->goods)) found.insert(entry.itemId);
    for (auto& item : data.GetItem()) {
        bool given = item->pType == 1007 && item->gType == ItemType::Weapon; // the recruit's own pistol
        if ((item->gType == ItemType::Part || item->gType == ItemType::Weapon) && !given && !found.contains(item->id))
            Problem(At("Item", item->id, "id"), "is in no DropGroup");
    }
}

TEST_F(ContentTest, RoomsLeadToEventsEnemiesAndPieces) {
    for (auto& style : data.GetRoomStyle()) {
        auto at = [&](const char* field) { return At("RoomStyle", style->id, field); };
        NeedRange(at("normalRange"), style->normalRange);
        NeedRange(at("eventRange"), style->eventRange);
        if (style->normalWeights.size() != 4 || style->normalSizeLimits.size() != 4)
            Problem(at("normalWeights"), "there are four sizes");
        for (int id : style->eventIds) NeedRow(at("eventIds"), "EventRoom", data.GetEventRoom(id), id);
        for (int id : style->bossIds) NeedEnemy(at("bossIds"), id);
        // With a greatStyle of 2 the element is looked for below Prefabs/Room/Room/2/boss/. The
        // table's text is put behind that unchanged, so it must bring its own ending.
        std::string folder = std::to_string(style->greatStyle) + "/boss/";
        if (!style->bossElementPref.empty())
            NeedFile(at("bossElementPref"), "Prefabs/Room/Room/" + folder + style->bossElementPref);
        if (!style->bossFloorPref.empty())
            NeedFile(at("bossFloorPref"), "Prefabs/Room/Floor/Indoor/" + folder + style->bossFloorPref);
        // The small style must exist within the same great style. A RoomStruct row with the right
        // small style under another great style doesn't count.
        for (int small : style->smallStyles)
            if (std::ranges::none_of(data.GetRoomStruct(), [&](auto& room) {
                    return room->greatStyle == style->greatStyle && room->smallStyle == small;
                }))
                Problem(at("smallStyles"), "RoomStruct has no such style");
    }
    for (auto& room : data.GetRoomStruct()) {
        std::string style = fmt::format("{}/{}/", room->greatStyle, room->smallStyle);
        // Builds paths from a beginning and a number: great style 1, small style 2 and the number
        // 5 in room1 give Prefabs/Room/Room/1/2/1/Room_5.prefab. An empty list is a problem, as
        // there would be no piece to choose.
        auto need = [&](const char* field, const std::vector<int>& ids, const std::string& begin) {
            if (ids.empty()) Problem(At("RoomStruct", room->id, field), "is empty");
            for (int id : ids)
                NeedFile(At("RoomStruct", room->id, field), "Prefabs/Room/" + begin + std::to_string(id) + ".prefab");
        };
        need("room1", room->room1, "Room/" + style + "1/Room_");
        need("room2", room->room2, "Room/" + style + "2/Room_");
        need("room4", room->room4, "Room/" + style + "4/Room_");
        for (auto* ids : {&room->floor1, &room->floor2, &room->floor4})
            need("floor", *ids, "Floor/Indoor/" + style + "Floor_");
        // Each wall needs two templates, so the number 7 asks for Wall_0_7 and Wall_1_7. Floors
        // have no such pair, and neither of them has the size in its path, unlike the rooms.
        for (auto* ids : {&room->wall1, &room->wall2, &room->wall4})
            for (const char* door : {"0", "1"}) need("wall", *ids, "Wall/" + style + "Wall_" + door + "_");
    }
    using Kind = RoomEventType;
    for (auto& room : data.GetEventRoom()) {
        std::string place = At("EventRoom", room->id, "dropId");
        // The kind of room decides what dropId means: a row of Drop, a row of DropGroup or an
        // enemy. For other kinds it isn't looked at, so a new kind that uses it needs a line here.
        auto kind = static_cast<Kind>(room->type);
        if (kind == Kind::Crate || kind == Kind::Gamble) NeedDrop(place, room->dropId);
        if (kind == Kind::CrateSelect) NeedDropGroup(place, room->dropId);
        if (kind == Kind::GoldMonster) NeedEnemy(place, room->dropId);
        for (int id : room->monsterGroupIds)
            NeedRow(At("EventRoom", room->id, "monsterGroupIds"), "EnemyConfig", data.GetEnemyConfig(id), id);
    }
    for (auto& trap : data.GetBossTrap()) {
        NeedFile(At("BossTrap", trap->id, "prefab"), trap->prefab);
        NeedFile(At("BossTrap", trap->id, "roomElementPrefab"), trap->roomElementPrefab);
    }
}

TEST_F(ContentTest, EveryRoomHasEnemies) {
    // Collects each combination that some group can fill, and afterwards the wanted ones are
    // looked up in it. That way a gap shows even though every single row is right.
    std::set<std::tuple<int, int, int>> present; // style, size, layer
    for (auto& group : data.GetEnemyConfig()) {
        // Count is a flat list of pairs, an enemy followed by its number: {101, 5, 102, 2} is five
        // of 101 and two of 102. The loop below reads only the first of each pair.
        if (group->Count.size() % 2) Problem(At("EnemyConfig", group->id, "Count"), "an enemy lacks its number");
        for (size_t i = 0; i < group->Count.size(); i += 2)
            NeedEnemy(At("EnemyConfig", group->id, "Count"), group->Count[i]);
        for (int style : group->roomStyleIds) {
            NeedRow(At("EnemyConfig", group->id, "roomStyleIds"), "RoomStyle", data.GetRoomStyle(style), style);
            // A group with no weight still has its references checked, but it doesn't count as
            // filling a room.
            if (group->weight > 0)
                for (int layer : group->layers) present.emplace(style, group->roomSize, layer);
        }
    }
    // Asks for every size on every layer, so six layers mean 18 combinations for one style. The
    // sizes are 1, 2 and 4, the same that RoomStruct has pieces for.
    auto need = [&](int style, int layers) {
        for (int size : {1, 2, 4})
            for (int layer = 1; layer <= layers; ++layer)
                if (!present.contains({style, size, layer}))
                    Problem("Data/EnemyConfig.json",
                            fmt::format("no enemies for style {}, size {}, layer {}", style, size, layer));
    };
    for (int style = 1; style <= 12; ++style) need(style, 6); // runs of up to six layers, and the city's dungeons
    // The teaching run has its own styles and needs only the layers 1 to 3 for them.
    for (int style : ResourceManager::Instance().SyncLoad<NoviceConfig>("Prefabs/Config/NoviceConfig.asset")->levels)
        need(style, 3);
}

TEST_F(ContentTest, DifficultiesLeadToTheirRows) {
    for (auto& row : data.GetLevelDifficulty()) {
        auto at = [&](const char* field) { return At("LevelDifficulty", row->id, field); };
        NeedRow(at("level"), "RoomStyle", data.GetRoomStyle(row->level), row->level);
        for (int id : {row->enemyDfId, row->bossDfId})
            NeedRow(at("enemyDfId, bossDfId"), "EnemyDifficulty", data.GetEnemyDifficulty(id), id);
        for (int id : row->globalAffix) NeedConfig(at("globalAffix"), "Affix", id);
        for (int id : row->extraBossIds) NeedEnemy(at("extraBossIds"), id);
        NeedRange(at("waves"), row->waves);
        // Goes by the Drop table although the field speaks of a group, while weaponDropGroupID in
        // the next check is a row of DropGroup.
        NeedDrop(at("bossDropGroupID"), row->bossDropGroupID);
        NeedDropGroup(at("weaponDropGroupID"), row->weaponDropGroupID);
        NeedGoods(at("awardItemIds"), row->awardItemIds);
    }
    // The rows that exist were checked above; this finds those that are absent. Each difficulty
    // needs all twelve levels, so a higher Total_Difficulty asks for twelve more rows per step.
    for (int difficulty = 1; difficulty <= GameConst::Total_Difficulty; ++difficulty)
        for (int level = 1; level <= 12; ++level)
            if (!DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(difficulty, level))
                Problem("Data/LevelDifficulty.json",
                        fmt::format("no row for difficulty {}, level {}", difficulty, level));
    // Layer 0 is included, so seven rows are needed here and not six.
    for (int layer = 0; layer <= 6; ++layer)
        if (!data.GetDropLayerWeight(1, layer))
            Problem("Data/DropLayerWeight.json", "no row for layer " + std::to_string(layer));

    // This mode has its own table of enemy values, BossTrainEnemyDifficulty, so its ids must not
    // be looked up in EnemyDifficulty. Drops come from the common Drop table.
    for (auto& row : data.GetBossTrainLevelDifficulty()) {
        auto at = [&](const char* field) { return At("BossTrainLevelDifficulty", row->id, field); };
        if (row->mainBossIds.empty()) Problem(at("mainBossIds"), "is empty");
        for (int id : row->mainBossIds) NeedEnemy(at("mainBossIds"), id);
        for (int id : row->extraBossIds) NeedEnemy(at("extraBossIds"), id);
        for (int id : {row->enemyDfId, row->bossDfId})
            NeedRow(at("enemyDfId, bossDfId"), "BossTrainEnemyDifficulty", data.GetBossTrainEnemyDifficulty(id), id);
        NeedDrop(at("bossDropGroupID"), row->bossDropGroupID);
        if (row->heal.size() != 3) Problem(at("heal"), "hit points, shield and energy");
    }
    for (int id : {1, 2, 3, 1001, 1002, 1003, 1010, 1012, 1014, 1015, 2004, 2005, 3001, 3002})
        NeedRow("values that code names", "General", data.GetGeneral(id), id);
}

TEST_F(ContentTest, TheCityLeadsToItsRowsAndAssets) {
    for (auto& row : data.GetCityLevelDifficulty()) {
        auto at = [&](const char* field) { return At("CityLevelDifficulty", row->id, field); };
        for (int id : {row->enemyDfId, row->bossDfId})
            NeedRow(at("enemyDfId, bossDfId"), "CityEnemyDifficulty", data.GetCityEnemyDifficulty(id), id);
        for (int id : row->globalAffix) NeedConfig(at("globalAffix"), "Affix", id);
        if (row->cityBossIds.empty()) Problem(at("cityBossIds"), "is empty");
        for (int id : row->cityBossIds) NeedEnemy(at("cityBossIds"), id);
        NeedRange(at("waves"), row->waves);
        NeedRange(at("crateDropLeverls"), row->crateDropLeverls);
        NeedRange(at("vendorDropLevels"), row->vendorDropLevels);
        // The size is tested again because NeedRange only tells a problem and goes on; without
        // this, a short list would be indexed.
        if (row->vendorDropLevels.size() == 2 &&
            data.GetCityTraderItems(row->vendorDropLevels[0], row->vendorDropLevels[1]).size() < 3)
            Problem(at("vendorDropLevels"), "vendors have fewer than three things to sell");
        // The difficulty itself serves as the id in both tables, so a new one needs a row in each.
        NeedRow(at("difficulty"), "CityProgress", data.GetCityProgress(row->difficulty), row->difficulty);
        NeedRow(at("difficulty"), "CityAffix", data.GetCityAffix(row->difficulty), row->difficulty);
    }
    for (auto& row : data.GetCityAffix())
        for (int id : row->affixes) {
            NeedConfig(At("CityAffix", row->id, "affixes"), "Affix", id);
            // The reward for an affix is found under the affix's own id, so each affix of a city
            // needs a CityAwardAffix row with that number.
            NeedRow(At("CityAffix", row->id, "affixes"), "CityAwardAffix", data.GetCityAwardAffix(id), id);
        }
    for (auto& row : data.GetCityAwardAffix()) {
        auto place = At("CityAwardAffix", row->id, "relateAffix");
        NeedConfig(place, "Affix", row->relateAffix);
        // Here row->id is the affix and relateAffix its reward. If both have a feature of the same
        // type, the reward is told as undoing the affix, whatever the features' values are.
        for (auto type : FeaturesOf(row->relateAffix)) {
            if (std::ranges::count(FeaturesOf(row->id), type)) Problem(place, "the reward undoes the affix");
            if (NeedsLuck(type)) Problem(place, "few dungeons below a city have what the reward is about");
        }
    }
    for (auto& row : data.GetCityAffix())
        for (int id : row->affixes)
            if (std::ranges::any_of(FeaturesOf(id), NeedsLuck))
                Problem(At("CityAffix", row->id, "affixes"), "few dungeons below a city have what it is about");
    for (auto& copy : data.GetCityCopy()) {
        NeedRange(At("CityCopy", copy->id, "roomCount"), copy->roomCount);
        // With a rate of zero no count is needed, so the range may then be empty.
        if (copy->affixRate) NeedRange(At("CityCopy", copy->id, "affixCount"), copy->affixCount);
        if (copy->size.empty()) Problem(At("CityCopy", copy->id, "size"), "is empty");
        for (int id : copy->bossIds) NeedEnemy(At("CityCopy", copy->id, "bossIds"), id);
    }
    for (int id : {10, 11}) NeedRow("dungeons that code names", "CityCopy", data.GetCityCopy(id), id);
    for (int id : {1, 21, 22, 23, 24, 25, 26, 40, 41, 42, 43, 54, 55, 56, 57, 62})
        NeedRow("buildings that code names", "CityBuild", data.GetCityBuild(id), id);
    for (auto& build : data.GetCityBuild()) {
        // The path is a pattern known only at run time, hence vformat. "City/{}_{}.prefab" with
        // two looks asks for City/CBD_1.prefab, City/CBD_2.prefab and the same for the other four
        // styles. An empty pattern asks for nothing.
        for (std::string style : {"Habitation", "CBD", "CitySide", "Factory", "GKL"})
            for (int look = 1; look <= build->looks && !build->prefabPath.empty(); ++look)
                NeedFile(At("CityBuild", build->id, "prefabPath"),
                         fmt::vformat(build->prefabPath, fmt::make_format_args(style, look)));
        // Zero means no style of its own. Only the small style is compared, so a row under any
        // great style will do.
        if (build->copyStyle && std::ranges::none_of(data.GetRoomStruct(),
                                                     [&](auto& room) { return room->smallStyle == build->copyStyle; }))
            Problem(At("CityBuild", build->id, "copyStyle"), "RoomStruct has no such style");
        for (int id : build->decorateIndex)
            NeedConfig(At("CityBuild", build->id, "decorateIndex"), "OpenWorld/Battle", id);
    }
    for (auto& decorate : data.GetCityDecorate())
        NeedFile(At("CityDecorate", decorate->id, "prefabPath"), decorate->prefabPath);
    for (auto& wave : data.GetCityEnemy()) {
        // Unlike in EnemyConfig, a row holds exactly one pair. The else keeps the first entry from
        // being read when the list is empty.
        if (wave->Count.size() != 2) Problem(At("CityEnemy", wave->id, "Count"), "an enemy and its number");
        else NeedEnemy(At("CityEnemy", wave->id, "Count"), wave->Count[0]);
    }
}

// ---- numbers in configurations

TEST_F(ContentTest, EnemiesAndPetsLeadToAssets) {
    EachConfig<EnemyConfig>([&](auto& path, auto& enemy) {
        if (!enemy.enemyId) return; // others build on it
        NeedId(path, enemy.enemyId);
        NeedEnemy(path, enemy.enemyId);
        CheckPlans(enemy.allActionGroups);
        if (enemy.enemyProperty.enemyHp <= 0 || enemy.enemyProperty.enemyAtkInterval <= 0)
            Problem(path, "needs hit points and an attack interval");
        auto* boss = dynamic_cast<const BossConfig*>(&enemy);
        // Two things must agree: the number, and being a BossConfig with the grade Boss. A 7003
        // with another grade is told, and so is a 6500 that has both. A BossConfig of a lower
        // grade passes if its number is outside that range.
        if (DifficultyHelper::IsBoss(enemy.enemyId) != (boss && enemy.enemyGrade == EnemyGrade::Boss))
            Problem(path, "bosses are those from 7000 to 7999");
        auto model = fmt::format("Prefabs/Monster/{}.prefab", enemy.enemyId);
        CheckAnimations(model, enemy.allActionGroups);
        // Only bosses have this second set of plans, and it must fit the same model as the first.
        if (boss) CheckPlans(boss->backActionGroups);
        if (boss) CheckAnimations(model, boss->backActionGroups);
        if (!data.GetDropByTypeAndId(2, enemy.enemyId)) Problem(path, "Drop has no row for it");
    });
    EachConfig<PetConfig>([&](auto& path, auto& pet) {
        if (!pet.petId) return; // others build on it
        NeedId(path, pet.petId);
        NeedFile(path, fmt::format("Prefabs/Pet/{}.prefab", pet.petId));
        CheckPlans(pet.allActionGroups);
    });
    EachConfig<TrapConfig>([&](auto& path, auto& trap) {
        NeedId(path, trap.trapId);
        NeedFile(path, fmt::format("Prefabs/Trap/Trap_{}.prefab", trap.trapId));
    });
}

TEST_F(ContentTest, HeroesAndSkillsLeadToAssets) {
    EachConfig<PlayerConfig>([&](auto& path, auto& hero) {
        for (int id : hero.skillId) NeedConfig(path + " skillId", "CharSkill", id);
        NeedItem(path + " startWeaponId", hero.startWeaponId);
    });
    EachConfig<CharSkillConfigBase>([&](auto& path, auto& skill) {
        NeedId(path, skill.skillId);
        if (skill.skillBuffId) NeedConfig(path + " skillBuffId", "Buff", skill.skillBuffId);
    });
    EachConfig<CharSkillConfigBullet>([&](auto& path, auto& skill) { NeedCurve(path + " curveId", skill.curveId); });
    EachConfig<CharSkillConfigSummon>(
        [&](auto& path, auto& skill) { NeedConfig(path + " petId", "Pet", skill.petId); });
    EachConfig<SkillConfig>([&](auto& path, auto& skill) {
        NeedId(path, skill.id);
        // What paramStrings hold depends on the type: for PoisonTrap the first is a trap's number,
        // for Cleaner each one is the number of a skill. For other types they aren't read here.
        if (skill.type == Skill::SkillType::PoisonTrap)
            NeedConfig(path + " paramStrings", "Trap", std::stoi(skill.paramStrings.at(0)));
        if (skill.type == Skill::SkillType::Cleaner)
            for (auto& id : skill.paramStrings) NeedConfig(path + " paramStrings", "Skill", std::stoi(id));
    });
}

TEST_F(ContentTest, WeaponsPartsAndVehiclesLeadToAssets) {
    EachConfig<WeaponData>([&](auto& path, auto& weapon) {
        if (!weapon.weaponId) return; // others build on it
        NeedId(path, weapon.weaponId);
        NeedItem(path, weapon.weaponId);
        CheckClass(weapon);
        // GUN, LASER and STORE count as shooting, so their weapons must have hasBulletCurve set,
        // and those of SWORD and SUMMON must not.
        bool shoots = weapon.weaponType != WeaponStyle::SWORD && weapon.weaponType != WeaponStyle::SUMMON;
        if (shoots != weapon.hasBulletCurve) // parts that scatter would end when he takes up anything
            Problem(path + " hasBulletCurve", "doesn't tell whether it shoots");
        for (int id : weapon.closeAtkFxIdList)
            NeedFile(path + " closeAtkFxIdList", fmt::format("Effects/{}.prefab", id));
    });
    EachConfig<PartConfig>([&](auto& path, auto& part) {
        NeedId(path, part.id);
        NeedItem(path, part.id);
        if (!part.AffixConfig) Problem(path + " AffixConfig", "is empty");
    });
    EachConfig<AffixConfig>([&](auto& path, auto& affix) { NeedId(path, affix.id); });
    EachConfig<Carrier::CarrierCo>([&](auto& path, auto& carrier) {
        NeedId(path, carrier.id);
        NeedCurve(path + " carrierCurveId", carrier.carrierCurveId);
    });
}

TEST_F(ContentTest, LevelsAndCitiesLeadToRowsAndAssets) {
    EachConfig<NoviceConfig>([&](auto& path, auto& novice) {
        for (int id : novice.levels) NeedRow(path + " levels", "RoomStyle", data.GetRoomStyle(id), id);
    });
    // Filled from the scene first, then each city takes its number out. What is left at the end
    // are icons without a city, so the loop that tells them has to stay after the check of the
    // cities.
    std::set<int> onGlobe;
    auto globe = platform::assets::Load<platform::SceneAsset>("Assets/Scenes/earth.scene");
    for (auto& object : globe->objects())
        for (auto& earth : object->GetComponentsInChildren<EarthScene>(true))
            for (auto& icon : earth->cityIconInfos) onGlobe.insert(icon.cityId);
    EachConfig<CityAreaConfig>([&](auto& path, auto& city) {
        if (!city.id) return; // others build on it
        // erase gives the count of removed numbers. Zero means that the globe has no icon for this
        // city, or that another configuration with the same id has already taken it.
        if (!onGlobe.erase(city.id)) Problem(path, "has no icon on the globe");
        NeedId(path, city.id);
        if (!DifficultyHelper::GetCityLevelDifficultyCo(city.cityDifficulty))
            Problem(path + " cityDifficulty", "CityLevelDifficulty has no such row");
        for (auto* areas : {&city.CityBossAreaInfos, &city.CitySpAreaInfos})
            for (auto& [area, maxNum] : *areas) {
                NeedRow(path + " resourceId", "CityBuild", data.GetCityBuild(area.resourceId), area.resourceId);
                // battleConfigId is an enemy only in areas of the type Boss, and zero there means
                // none. In other areas it isn't followed here.
                if (area.areaType == SpAreaType::Boss && area.battleConfigId)
                    NeedEnemy(path + " battleConfigId", area.battleConfigId);
            }
    });
    for (int id : onGlobe) Problem("Assets/Scenes/earth.scene", fmt::format("an icon leads to city {}", id));
    EachConfig<OpenCity::CityAreaBattleConfig>([&](auto& path, auto& battle) {
        NeedId(path, battle.id);
        for (auto& group : battle.battleGroups) {
            // A row suits if the type of group and both measures match exactly and it is open from
            // difficulty 1 on. A group that only has rows of a higher difficulty is told, as the
            // first city would have no enemies for it.
            auto suits = [&](auto& row) {
                return row->GroupType == group.enemyGroupType && row->width == battle.width &&
                       row->height == battle.height && row->difficulty <= 1;
            };
            if (std::ranges::none_of(data.GetCityEnemy(), suits))
                Problem(path + " enemyGroupType", "CityEnemy has no row that suits it in the first city");
        }
    });
}

} // namespace
} // namespace Tessar
