/*
 * Checks the numbers, speech bubbles, enemy arrows and shield bars that the HUD draws over the
 * fight, inside a running game in the hall. The tests call the panel's methods directly and then
 * read its containers and widgets, running frames where something has to happen over time. Several
 * of them hide things and show others, to see that indices and widgets are used again.
 */
#include "ui/ui_hud.h"

#include <climits>

#include "platform/render/camera.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "tests/support/in_the_hall.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

using platform::Vector2;
using platform::Vector3;
using testing::ElementsAre;

struct UIHUDTest : InTheHall {
    void SetUp() override {
        InTheHall::SetUp();
        hud = UI::Panel<UIHUD>();
        // A fatal failure here keeps the test bodies from running with an empty panel.
        ASSERT_TRUE(hud);
    }
    void Number(int number, Battle::DamageAttr element = Battle::DamageAttr::None) {
        // The green given here is what ElementsHaveTheirColours expects for a number without an
        // element.
        hud->ShowHudNum(hero->transform()->position(), number, {0, 1, 0, 1}, false, element);
    }
    static std::string Digits(const HudNum& number) {
        std::string shown;
        // Reads the last character of each visible sprite's name, so the sprites have to end in
        // the digit they show. Images left over from a longer number are inactive and don't count.
        for (auto& image : number.numImgs)
            if (image->gameObject()->activeSelf()) shown += image->sprite.name().back();
        return shown;
    }
    std::vector<std::string> Shown() {
        std::vector<std::string> shown;
        for (auto& number : hud->hudNumMap)
            if (number->gameObject()->activeSelf()) shown.push_back(Digits(*number));
        return shown;
    }
    // A point of the ground as far from the middle of the screen as said, in halves of the screen.
    Vector3 GroundAt(Vector2 halves) {
        auto ray = platform::Camera::Main();
        auto area = ray->ScreenArea();
        // Shifts the range -1 to 1 to 0 to 2 before scaling by half the screen: 0 gives the
        // middle, 1 the right or upper edge, and 1.5 a point a quarter of the screen beyond it.
        auto [origin, direction] = ray->ScreenRay((halves + 1.0f) * Vector2(area.width, area.height) / 2.0f);
        // Follows the ray to height 0. From a height of 10 with a slope of -0.5 that is 20 lengths
        // of the direction. The ray must not be level, or the division has no result.
        return origin - direction * (origin.y / direction.y);
    }

    platform::Ref<UIHUD> hud;
};

TEST_F(UIHUDTest, NumbersOfABurstComeOneAfterTheOther) {
    for (int i = 0; i < 14; ++i) Number(i);
    // All 14 calls come within one frame: 0 is shown at once and the others have to wait. The
    // queue keeps 11 of those 13, and the order below shows that 1 and 2 are the ones dropped.
    EXPECT_THAT(Shown(), ElementsAre("0"));
    EXPECT_EQ(hud->hudNums.size(), 11u);
    std::string order;
    // Notes the front of the queue whenever it changes, one frame at a time, until nothing waits.
    for (int last = -1; !hud->hudNums.empty(); Frame()) {
        int next = hud->hudNums.front().num;
        if (next != last) order += std::to_string(last = next) + " ";
        EXPECT_LE(Shown().size(), 6u);
    }
    EXPECT_EQ(order, "3 4 5 6 7 8 9 10 11 12 13 ");
    Seconds(0.6f);
    EXPECT_THAT(Shown(), testing::IsEmpty());
    EXPECT_LE(hud->hudNumMap.size(), 6u) << "they are used again";

    platform::time::SetScale(0);
    Number(1);
    Number(2);
    Seconds(1);
    EXPECT_EQ(hud->hudNums.size(), 1u) << "while the game stands still they wait";
}

TEST_F(UIHUDTest, ElementsHaveTheirColours) {
    Number(-1234);
    // The first widget made; it is given new numbers directly from here on.
    auto& number = *hud->hudNumMap.at(0);
    EXPECT_EQ(Digits(number), "1234");
    EXPECT_EQ(number.numImgs[0]->color, (platform::Color{0, 1, 0, 1}));
    // The positive value of INT_MIN doesn't fit an int, so the digits must not come from a plain
    // negation.
    number.SetNum(INT_MIN, {}, true, Battle::DamageAttr::Fire);
    EXPECT_EQ(Digits(number), "2147483648");
    EXPECT_EQ(number.numImgs[0]->color, number.hudNumArrFire.color);
    // Three digits no longer fit two images: nothing may be shown rather than a shortened number.
    number.numImgs.resize(2);
    number.SetNum(100, {}, false, {});
    EXPECT_EQ(Digits(number), "");
    // Taking the expected error out also keeps the fixture's destructor from failing the test.
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("数值超出上限"));
}

TEST_F(UIHUDTest, BubblesFitTheirTextsAndAreUsedAgain) {
    struct {
        const char* text;
        Vector2 size;
    } cases[] = {
        {"", {85, 55}}, {"三个字", {85, 55}}, {"一二三四五六七八", {200, 55}}, {"12345678901234567", {200, 106}}};
    // The width stays between 85 and 200; a text too long for one line grows in height instead,
    // here from 55 to 106.
    for (auto& [text, size] : cases) {
        auto& tip = hud->hudTalkMap[hud->ShowTalkHud(text, {})];
        EXPECT_EQ(tip.talkText->rectTransform()->size(), size) << text;
        EXPECT_EQ(tip.talkImg->rectTransform()->size(), size + Vector2(25, 30.5f));
    }
    hud->HideTalkHud(1);
    hud->HideTalkHud(3);
    // Neither 77 nor -1 belongs to a bubble. Were 77 put among the free ones, the next call would
    // return it.
    hud->HideTalkHud(77);
    hud->MoveTalkHud(-1, {});
    // The bubble hidden last comes back first: 3, then 1. With none left free, the next is a new
    // one, 4.
    EXPECT_EQ(hud->ShowTalkHud("x", {}), 3);
    EXPECT_EQ(hud->ShowTalkHud("x", {}), 1);
    EXPECT_EQ(hud->ShowTalkHud("x", {}), 4);
}

TEST_F(UIHUDTest, ArrowsPointAtWhatIsOutside) {
    EXPECT_TRUE(hud->CheckIsInScreen(GroundAt({0.9f, -0.9f})));
    EXPECT_FALSE(hud->CheckIsInScreen(GroundAt({1.1f, 0})));
    Vector3 camera = platform::Camera::Main()->transform()->position();
    // Five units behind the camera and one lower. Perspective can map such a point onto the
    // screen, so its depth has to count too.
    Vector3 behind = camera - platform::Camera::Main()->transform()->forward() * 5.0f - platform::Up;
    EXPECT_FALSE(hud->CheckIsInScreen(behind));

    // Places are measured from the middle, and arrows stop 150 short of the edge: with a half
    // width of 960 the right one stands at 810. Angles run counterclockwise from the top, so right
    // is 270 and left is 90.
    Vector2 half = hud->numRoot->rect()->size() / 2.0f;
    struct {
        Vector3 enemy;
        Vector2 place;
        float angle;
    } cases[] = {{GroundAt({1.5f, 0}), {half.x - 150, 0}, 270},
                 {GroundAt({-1.5f, 0}), {150 - half.x, 0}, 90},
                 {GroundAt({0, -1.5f}), {0, 150 - half.y}, 180},
                 {behind, {0, 150 - half.y}, 180}};
    int index = hud->ShowEnemyArrow();
    for (auto& [enemy, place, angle] : cases) {
        hud->MoveEnemyArrow(index, enemy);
        auto& [arrow, circle] = hud->enemyArrList[index];
        EXPECT_LT(platform::Length(Vector2(arrow->transform()->localPosition()) - place), 1)
            << place.x << " " << place.y;
        // Adding a full turn first brings a negative angle into range: -90 becomes 270.
        EXPECT_NEAR(std::fmod(circle->localEulerAngles().z + 360, 360), angle, 1);
    }

    for (float angle = 0; angle < 2 * platform::Pi; angle += 0.1f) { // whatever else is shown stays free
        // Goes round the hero at a distance of 50, in steps of 0.1 radians.
        hud->MoveEnemyArrow(index,
                            hero->transform()->position() + 50.0f * Vector3(std::sin(angle), 0, std::cos(angle)));
        auto place = hud->enemyArrList[index].sceneObject->transform()->position();
        // How far out the arrow stands, as a share of the half screen on each axis. One axis above
        // 0.45 is enough.
        Vector2 outwards = glm::abs(Vector2(hud->enemyArrList[index].sceneObject->transform()->localPosition())) / half;
        EXPECT_GT(std::max(outwards.x, outwards.y), 0.45f) << "in the middle of the fight, at " << angle;
        for (auto& thing : NoArrows::shown) {
            auto area = thing->transform()->rect()->rect();
            // Brought into the widget's own coordinates, in which its rectangle is given. The
            // rectangle is then widened by 30 on each side, to leave room around the arrow's
            // centre.
            Vector3 at = thing->transform()->InverseTransformPoint(place);
            constexpr float Radius = 30;
            EXPECT_FALSE(at.x > area.x - Radius && at.x < area.x + area.width + Radius && at.y > area.y - Radius &&
                         at.y < area.y + area.height + Radius)
                << thing->gameObject()->name() << " at " << angle;
        }
    }
    EXPECT_EQ(hud->ShowEnemyArrow(), 1);
    hud->HideAllEnemyArrow();
    // Hiding all arrows starts the numbering again at 0.
    EXPECT_EQ(hud->ShowEnemyArrow(), 0);
    // No arrow was given number 5; the call just has to come through.
    hud->MoveEnemyArrow(5, {});
}

TEST_F(UIHUDTest, ShieldBarsGoFromMonsterToMonster) {
    auto& bars = hud->_monsterInfoCtrl;
    hud->ShowMonsterEs(1, false, {}, 0, 0); // has none
    hud->ShowMonsterEs(1, true, GroundAt({0, 0}), 3, 4);
    // A maximum of 0 must give an empty bar and not the result of a division by zero.
    hud->ShowMonsterEs(2, true, GroundAt({0, 0}), 0, 0);
    auto first = bars._monsterEsImages.at(1);
    EXPECT_EQ(first->fillAmount, 0.75f);
    EXPECT_EQ(bars._monsterEsImages.at(2)->fillAmount, 0);
    EXPECT_LT(platform::Length(first->transform()->parent()->localPosition()), 1);
    hud->ShowMonsterEs(1, false, {}, 0, 0);
    // A hidden bar is moved far off the screen.
    EXPECT_GT(first->transform()->parent()->localPosition().x, 100'000);
    hud->ShowMonsterEs(3, true, GroundAt({0, 0}), 1, 1);
    // Monster 3 gets the very image that monster 1 gave back.
    EXPECT_EQ(bars._monsterEsImages.at(3), first);
    hud->ClearAllMonsterEs();
    // Two images served three monsters, and the first call, for a monster without a shield, made
    // none.
    EXPECT_EQ(bars._monsterEsPool.size(), 2u);
}

} // namespace
} // namespace Tessar
