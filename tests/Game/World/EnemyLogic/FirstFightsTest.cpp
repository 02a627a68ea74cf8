// Balance of the first fights: standing in a warning area costs health, and dodging pays.

#include "Engine/Entities/Transform.h"
#include "Engine/Render/DangerSign.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Joystick.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Whether an attack will hit this position, or one half a metre beside it.
bool IsRed(Vector3 place) {
    // Height is ignored and signs that are not warning don't count. A sign with a reach of 2 makes
    // everything within 2.5 red.
    return std::ranges::any_of(Scene::FindComponents<DangerSign>(), [&](const DangerSign* sign) {
        const Vector3 way = place - sign->Owner().Position();
        return sign->IsWarning() && Length(Vector2{way.x, way.z}) < sign->Reach + 0.5f;
    });
}

// A simulated player fights through the real joystick: Fight looks at the hero's place, StepAside
// picks a way out of the warnings, and Push turns it into pointer events that GetInputSystem reads
// from the stick.
struct FirstFightsTest : WorldsTest {
    FirstFightsTest() {
        Interface::SetScreen({1080, 1920});
        World().Create(MoveInputComponent{}, PlayerTag{});
        canvas = Object::Create("Canvas");
        canvas->Add<Canvas>();
        stick = Object::Create("stick", &*canvas).Add<Joystick>();
        Frames(1);
        World().FindSystem<GetInputSystem>()->SetJoystick(*stick);
    }
    // Runs before the base fixture is torn down, and at once, so the canvas does not linger into
    // the next test.
    ~FirstFightsTest() override { canvas->DestroyNow(); }

    // One melee weapon.
    void TakeOnlyDagger() {
        auto& user = Get<UserDataManager>();
        // The ids are copied first because the second loop erases from the preset, which must not
        // change while it is being walked.
        std::vector<std::string> things;
        for (const auto& [id, placement] : user.GetCurrentPreset()) things.push_back(id);
        for (const std::string& id : things) {
            user.RemoveItemFromBackpack(id);
            user.GetCurrentPreset().erase(id);
        }
        // The item enters the storage first; the backpack then refers to it by the same id,
        // "dagger".
        Get<InventoryManager>().AddItemToStorage("dagger", "W_Dagger", 6, 1, Rarity::Common, "quest", false, true);
        user.AddItemToBackpack("dagger", ItemRotation::Up, 30, "W_Dagger");
    }
    void Push(Vector2 way) {
        PointerEvent thumb;
        // A zero way lifts the thumb, which stops the hero.
        if (way == Vector2()) return stick->OnPointerUp(thumb);
        thumb.Position = stick->Transform().ScreenRect().Center();
        stick->OnPointerDown(thumb);
        // The way's y is the world's z and runs against the screen's y: {0, 1} moves the thumb by
        // -400 there.
        thumb.Position += Vector2{way.x, -way.y} * 400;
        stick->OnDrag(thumb);
    }
    // The simulated player checks five times a second, and leaves a warning area by the shortest way.
    void StepAside(Vector3 from) {
        // Rings are tried from the inside out in steps of 30 degrees, so the first free place is
        // on the nearest ring. Ring 0 is where he stands: if that is free, the way is zero and he
        // stops. If no place is free, the stick stays as it was.
        for (float far : {0.f, 1.2f, 2.4f, 3.6f}) {
            for (int turn = 0; turn < 12; ++turn) {
                const Vector2 way = Vector2{std::cos(turn * Pi / 6), std::sin(turn * Pi / 6)} * far;
                if (!IsRed(from + Vector3{way.x, 0, way.y})) return Push(way);
            }
        }
    }
    // Returns the remaining health.
    float Fight(bool stepsAside) {
        const Entity hero = AddHero();
        const Entity wolves[] = {AddEnemy("Wolf", 1, {6, 0, 1}), AddEnemy("Wolf", 1, {-5, 0, 3}),
                                 AddEnemy("Wolf", 1, {1, 0, 6.5f})};
        auto isOver = [&] {
            // Written as not above 0, so that a NaN also ends the fight.
            return !(Stat(hero, "Health") > 0) ||
                   std::ranges::none_of(wolves, [&](Entity wolf) { return Stat(wolf, "Health") > 0; });
        };
        // At most 300 looks of 12 frames, 3600 frames in all; at five looks a second that is one
        // minute.
        for (int look = 0; look < 300 && !isOver(); ++look) {
            if (stepsAside) StepAside(World().Get<LocalTransform>(hero).Position);
            Frames(12);
        }
        EXPECT_TRUE(isOver());
        Push({});
        return Stat(hero, "Health") / Stat(hero, "MaxHealth");
    }

    Ref<Object> canvas;
    Ref<Joystick> stick;
};

} // namespace

TEST_F(FirstFightsTest, WhatABlowCosts) {
    const Entity hero = AddHero({2, 0, 0});
    const float whole = Stat(hero, "MaxHealth");
    // Least and Most are shares of the full health. The hero stands at x 2, so the wolf at 6.5
    // starts 4.5 away and must cost 15 to 20 percent, while the one at 3 starts 1 away and must
    // cost 3 to 10.
    struct {
        const char* Enemy;
        Vector3 Place;
        float Least, Most;
    } cases[] = {{"Slime", {}, 0.15f, 0.2f}, {"Wolf", {6.5f, 0, 0}, 0.15f, 0.2f}, {"Wolf", {3, 0, 0}, 0.03f, 0.1f}};
    for (const auto& [id, place, least, most] : cases) {
        // Each case starts from full health, since the cost is measured against it.
        World().Edit<StatHashMap>(hero).SetStatValue("Health", whole);
        const Entity enemy = AddEnemy(id, 1, place);
        // With 1000 health the enemy outlives the hero's own blows until it has struck.
        World().Edit<StatHashMap>(enemy).Find("MaxHealth")->SetBaseValue(1000);
        World().Edit<StatHashMap>(enemy).SetStatValue("Health", 1000);
        ASSERT_TRUE(Comes([&] { return Stat(hero, "Health") < whole - 1; }, 8)) << id;
        // For example, 83 left of 100 is a cost of 0.17.
        const float cost = 1 - Stat(hero, "Health") / whole;
        EXPECT_GE(cost, least) << id << place.x;
        EXPECT_LE(cost, most) << id << place.x;
        World().Destroy(enemy);
        // Lets whatever is still under way run out before the next case refills the health.
        Frames(60);
    }
}

TEST_F(FirstFightsTest, WhoStandsStillAmongWolvesFalls) {
    // Comes before Fight, which creates the hero and with him the weapons he has equipped.
    TakeOnlyDagger();
    EXPECT_FALSE(Fight(false) > 0);
}

TEST_F(FirstFightsTest, WhoStepsAsideWins) {
    TakeOnlyDagger();
    EXPECT_GT(Fight(true), 0);
}

} // namespace Game
