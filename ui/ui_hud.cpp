/*
 * Keeps the marks that lie over the world: hit numbers, speech bubbles, floating texts, enemy
 * arrows and bars. PlaceOnScreen turns world points into numRoot's coordinates, which count from
 * the middle of the screen. A pool of marks grows only when none in it is hidden, so hiding a mark
 * is what frees it. Showing a bubble, text or arrow doesn't place it; a move call has to follow.
 * Hit numbers have no index: they pass through a queue that OnFrame empties, and a timer hides
 * them.
 */
#include "ui/ui_hud.h"

#include <algorithm>
#include <cmath>

#include "app/resource_manager.h"
#include "foundation/timer.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/hud_place.h"

namespace Tessar {

using platform::Ref;
using platform::Vector2;
using platform::Vector3;

namespace {

constexpr const char* NoPlace = "未能获取屏幕坐标：{0}";

// Of the marks that are hidden, or -1.
template <class Marks, class ObjectOf> int LastHidden(const Marks& marks, ObjectOf objectOf) {
    for (int i = static_cast<int>(marks.size()) - 1; i >= 0; --i)
        if (!objectOf(marks[i])->activeSelf()) return i;
    return -1;
}

template <class Marks> bool Knows(const Marks& marks, int index) {
    return index >= 0 && index < static_cast<int>(marks.size());
}

} // namespace

// EnemyArrow, StoreProgress and MonsterInfo are used as soon as they are found, so the prefab must
// hold them under these names.
void UIHUD::OnCreate() {
    numRoot = transform()->Find("NumRoot");
    enemyArrowRoot = transform()->Find("EnemyArrowRoot");
    enemyArrowPre = transform()->Find("EnemyArrow")->gameObject();
    storeForceImge = transform()->Find("StoreProgress")->gameObject()->GetComponent<platform::Image>();
    auto& resources = ResourceManager::Instance();
    hudNumPre = resources.SyncLoad<platform::Template>("Prefabs/UI/BitNumber.prefab");
    _talkHudPre = resources.SyncLoad<platform::Template>("Prefabs/UI/TalkBg.prefab");
    _monsterInfoCtrl.SetGameObject(transform()->Find("MonsterInfo")->gameObject());
}

Vector2 UIHUD::HalfScreen() const { return numRoot->rect()->size() / 2.0f; }

void UIHUD::MoveMark(Ref<platform::Transform> mark, Vector3 pos, Vector2 offset) {
    if (auto place = PlaceOnScreen(numRoot, pos, NoPlace)) mark->SetLocalPosition({*place + offset, 0});
}

// ---- hit numbers

bool UIHUD::NumberIsDue() const {
    constexpr float Interval = 0.1f;
    return platform::time::SinceStart() >= _lastHudTime + Interval;
}

void UIHUD::ShowHudNum(Vector3 pos, int num, const platform::Color& color, bool isCrit, Battle::DamageAttr damageAttr) {
    // With 11 waiting, the oldest is dropped before the new one joins, so numbers lag little more
    // than a second behind their hits.
    constexpr size_t MostWaiting = 10; // before the new one
    HUDNum number{pos, num, color, isCrit, damageAttr};
    // Skipping the queue is allowed only while it is empty, or a new number would overtake older
    // ones.
    if (hudNums.empty() && NumberIsDue()) return ShowNumber(number);
    while (hudNums.size() > MostWaiting) hudNums.pop_front();
    hudNums.push_back(number);
}

void UIHUD::OnFrame() {
    if (hudNums.empty() || !NumberIsDue()) return;
    HUDNum number = hudNums.front();
    hudNums.pop_front();
    ShowNumber(number);
}

void UIHUD::ShowNumber(const HUDNum& number) {
    constexpr float Lifetime = 0.5f;
    // Set before the place is known: a number that can't be shown still uses up its turn.
    _lastHudTime = platform::time::SinceStart();
    auto place = PlaceOnScreen(numRoot, number.pos, NoPlace);
    if (!place || !hudNumPre) return;

    auto hidden = std::ranges::find_if(hudNumMap, [](auto& known) { return !known->gameObject()->activeSelf(); });
    auto mark = hidden != hudNumMap.end() ? *hidden : hudNumPre->Instantiate(numRoot)->GetComponent<HudNum>();
    if (hidden == hudNumMap.end()) hudNumMap.push_back(mark);
    auto object = mark->gameObject();
    object->SetActive(true);
    // Each rises in another direction than the ones before, which are still there.
    constexpr float Fan[] = {0, -16, 16, -8, 8}; // degrees
    // The tilts repeat after five numbers, about as many as are seen at once with 0.1 s between
    // them and 0.5 s of life. A tilt of -16 also shifts the mark by 32 units along x.
    float tilt = Fan[_numbersShown++ % std::size(Fan)];
    object->transform()->SetLocalPosition({*place + hudPosOffset + Vector2(-2 * tilt, 0), 0});
    object->transform()->SetLocalEulerAngles({0, 0, tilt});
    mark->SetNum(number.num, number.color, number.isCrit, number.DamageAttr);
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, Lifetime, object, false);
    timer->EndHandler = [object] { object->SetActive(false); };
}

// ---- speech bubbles

int UIHUD::ShowTalkHud(const std::string& text, const platform::Color& color) {
    int index = LastHidden(hudTalkMap, [](auto& tip) { return tip.sceneObject; });
    if (index < 0) {
        if (!_talkHudPre) return -1;
        auto bubble = _talkHudPre->Instantiate(transform());
        auto background = bubble->transform()->Find("BgImg")->gameObject();
        auto label = background->transform()->Find("TalkTip")->gameObject();
        hudTalkMap.push_back(
            {bubble, background->GetComponent<platform::Image>(), label->GetComponent<platform::Text>()});
        index = static_cast<int>(hudTalkMap.size()) - 1;
    }
    // Bound after push_back, which may move the elements and leave earlier references dangling.
    auto& [bubble, background, label] = hudTalkMap[index];
    bubble->SetActive(true);
    label->text = text;
    label->color = color;

    constexpr int LettersInLine = 8;
    constexpr float LetterWidth = 25, LineHeight = 32;
    // Nine letters give (9 - 1) / 8 + 1 = 2 lines, so 200 by 64 units and a background of 225 by
    // 104.5. An empty text counts as one line, since -1 / 8 is 0, and gets the least size.
    int letters = static_cast<int>(platform::CountLetters(text)), lines = (letters - 1) / LettersInLine + 1;
    float width = std::max(85.0f, LetterWidth * static_cast<float>(lines == 1 ? letters : LettersInLine));
    float height = std::max(45.0f, LineHeight * static_cast<float>(lines));
    label->rectTransform()->SetSize({width, height + 10});
    background->rectTransform()->SetSize({width + 25, height + 40.5f});
    return index;
}

void UIHUD::MoveTalkHud(int index, Vector3 pos) {
    if (!Knows(hudTalkMap, index)) return;
    auto bubble = hudTalkMap[index].sceneObject->transform();
    MoveMark(bubble, pos, posOffset);
    auto card = hudTalkMap[index].talkImg->rectTransform(); // stays on the screen as a whole
    constexpr float Margin = 8;
    // How far the bubble's point may be from the middle. With half a screen of 960 by 540, a card
    // of 225 by 104.5 and no anchored offset, that is 839.5 to either side and 427.5 upwards;
    // downwards nothing limits it.
    Vector2 most = HalfScreen() - Vector2(card->size().x / 2, card->size().y + card->anchoredPosition.y) - Margin;
    Vector3 at = bubble->localPosition();
    bubble->SetLocalPosition({std::clamp(at.x, -most.x, most.x), std::min(at.y, most.y), 0});
}

// From now on ShowTalkHud may give this index to somebody else, so whoever hid the bubble must
// forget it.
void UIHUD::HideTalkHud(int index) {
    if (Knows(hudTalkMap, index)) hudTalkMap[index].sceneObject->SetActive(false);
}

void UIHUD::HideAllTalk() {
    for (auto& tip : hudTalkMap) tip.sceneObject->SetActive(false);
}

// ---- floating texts

int UIHUD::ShowHudText(const std::string& text, const platform::Color& color) {
    int index = LastHidden(hudTextMap, [](auto& label) { return label->gameObject(); });
    if (index < 0) {
        // Built without a template, so its look is set here once; a later change of fontMax
        // reaches only new labels.
        auto label = platform::SceneObject::Create("TextObj", transform())->AddComponent<platform::Text>();
        label->rectTransform()->SetSize({300, 100});
        label->bestFit = true;
        label->maxSize = static_cast<float>(fontMax);
        hudTextMap.push_back(label);
        index = static_cast<int>(hudTextMap.size()) - 1;
    }
    auto label = hudTextMap[index];
    label->gameObject()->SetActive(true);
    label->text = text;
    label->color = color;
    return index;
}

void UIHUD::MoveHUDText(int index, Vector3 pos) {
    if (Knows(hudTextMap, index)) MoveMark(hudTextMap[index]->transform(), pos, posOffset);
}

void UIHUD::HideHudText(int index) {
    if (Knows(hudTextMap, index)) hudTextMap[index]->gameObject()->SetActive(false);
}

// ---- arrows

bool UIHUD::CheckIsInScreen(Vector3 position) const {
    // A point for which there is no place counts as outside, one right on the border as inside.
    auto place = PlaceOnScreen(numRoot, position, NoPlace);
    Vector2 half = HalfScreen();
    return place && std::abs(place->x) <= half.x && std::abs(place->y) <= half.y;
}

int UIHUD::ShowEnemyArrow() {
    auto hidden = std::ranges::find_if(enemyArrList, [](auto& arrow) { return !arrow.sceneObject->activeSelf(); });
    // Taken before push_back, which may invalidate the iterator. With nothing hidden it equals the
    // old size, the index of the arrow added below.
    int index = static_cast<int>(hidden - enemyArrList.begin());
    if (hidden == enemyArrList.end()) {
        auto arrow = platform::SceneObject::Instantiate(enemyArrowPre, enemyArrowRoot);
        enemyArrList.push_back({arrow, arrow->transform()->Find("CircleRoot")});
    }
    enemyArrList[index].sceneObject->SetActive(true);
    return index;
}

// The arrow's place, or where it meets something on its way there from the middle: nothing is shown farther inside.
Vector2 UIHUD::BeforeOtherThings(Vector2 arrow) const {
    constexpr float Reach = 46; // units that an arrow takes around its place
    // Share of the line from the middle to the arrow that stays free. Dividing a corner by the
    // arrow tells, for each axis, at which share the line meets that side; it is inside the area
    // between the later entry and the earlier exit.
    float way = 1;
    for (auto& thing : NoArrows::shown) {
        auto area = thing->transform()->rect()->rect();
        auto corner = [&](float x, float y) {
            return Vector2(numRoot->InverseTransformPoint(thing->transform()->TransformPoint({x, y, 0})));
        };
        // For an arrow at (400, 200) and an area from (300, 100) to (340, 200), growing by 46
        // gives 254 to 386 and 54 to 246. The line enters at max(0.635, 0.27) and leaves at
        // min(0.965, 1.23), so the arrow stops at (254, 127).
        Vector2 low = (corner(area.x, area.y) - Reach) / arrow;
        Vector2 high = (corner(area.x + area.width, area.y + area.height) + Reach) / arrow;
        // Where the arrow has a negative coordinate, the two ends come in reverse.
        Vector2 in = glm::min(low, high), out = glm::max(low, high);
        float enters = std::max(in.x, in.y), leaves = std::min(out.x, out.y);
        // Areas around the middle or behind it are entered below 0 and passed over; of the others
        // the nearest counts.
        if (enters > 0 && enters < leaves) way = std::min(way, enters);
    }
    return arrow * way;
}

void UIHUD::MoveEnemyArrow(int index, Vector3 position) {
    constexpr float FromEdge = 150;
    if (!Knows(enemyArrList, index)) return;
    auto place = PlaceOnScreen(numRoot, position, NoPlace);
    if (!place) return;
    // Each axis is cut off by itself, then the point is drawn 150 units towards the middle. With
    // half a screen of 960 by 540, an enemy at (1600, 720) gives the corner (960, 540) and, with
    // nothing in the way, an arrow near (829, 466).
    Vector2 half = HalfScreen(), edge = glm::clamp(*place, -half, half);
    Vector2 at = BeforeOtherThings(edge - platform::Normalize(edge) * FromEdge), to = platform::Normalize(at);
    auto& [arrow, circle] = enemyArrList[index];
    arrow->transform()->SetLocalPosition({at, 0});
    // acos tells only the angle from straight up, 0 to 180, so x decides the side: (1, 0) gives
    // 270 and (-1, 0) gives 90. The clamp is for rounding, as acos of a value just above 1 is NaN.
    float angle = glm::degrees(std::acos(std::clamp(to.y, -1.0f, 1.0f)));
    circle->SetLocalEulerAngles({0, 0, to.x > 0 ? 360 - angle : angle});
}

void UIHUD::HideEnemyArrow(int index) {
    if (Knows(enemyArrList, index)) enemyArrList[index].sceneObject->SetActive(false);
}

void UIHUD::HideAllEnemyArrow() {
    for (auto& arrow : enemyArrList) arrow.sceneObject->SetActive(false);
}

// ---- bars

void UIHUD::ShowStoreForceProgressBar(float value) {
    storeForceImge->gameObject()->SetActive(true);
    storeForceImge->fillAmount = value;
}

void UIHUD::HideStoreForceProgress() {
    storeForceImge->fillAmount = 0;
    storeForceImge->gameObject()->SetActive(false);
}

// The bars belong to the controller, which gets its object in OnCreate and needs it before this.
void UIHUD::ShowMonsterEs(uint32_t guid, bool show, Vector3 position, int es, int esMax) {
    _monsterInfoCtrl.ShowMonsterEs(guid, show, position, es, esMax);
}
void UIHUD::UpdateMonsterEsPos(uint32_t guid, Vector3 position) { _monsterInfoCtrl.UpdateMonsterEsPos(guid, position); }
void UIHUD::ClearAllMonsterEs() { _monsterInfoCtrl.ClearAllEs(); }

} // namespace Tessar

RECORD(Tessar::NoArrows)
RECORD(Tessar::UIHUD)
