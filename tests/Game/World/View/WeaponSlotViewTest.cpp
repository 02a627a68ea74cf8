// Weapon views: idle, aim, attack, and mirroring.

#include "Game/World/View/WeaponSlotView.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Entities/World.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Register.h"
#include "Foundation/REDIzar/ViewSystems/Views.h"
#include "Game/World/View/View.h"
#include "Kit/Utilities/InjectionUtils.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// The services are declared before what is constructed from them. The destructor body destroys the
// weapons first, while the world and the services they were bound to still exist.
struct WeaponSlotViewTest : testing::Test {
    WeaponSlotViewTest() : current(services) {
        RegisterAnimation();
        RegisterInterface();
        services.Bind<SystemList>();
        RegisterAbilityViews(services.Resolve<SystemList>());
        InstallView(services);
    }
    ~WeaponSlotViewTest() override {
        for (Object* object : made) object->DestroyNow();
    }
    // Each weapon gets an entity of its own. It is noted in `made` before it is bound, so the
    // destructor also finds it if the binding throws.
    WeaponSlotView& Make(std::string_view text) {
        made.push_back(&Template::Parse(text, "Weapon")->Instantiate());
        auto& slot = *made.back()->Get<WeaponSlotView>();
        slot.BindEntity(world, world.Create());
        return slot;
    }
    void Pass(float seconds) {
        for (float step = 0.02f; seconds > 0; seconds -= step) {
            Tweens::Update(step, step);
            Scene::Update(step);
        }
    }

    Container services;
    CurrentContainer current;
    World world{"Test"};
    std::vector<Object*> made;
};

// The scale differs in y, so that a mirrored or wrongly restored axis shows in the numbers.
constexpr std::string_view sword = R"(
Weapon  WeaponSlotView
    + WeaponIdleAnimation state=Idle weaponObject=hand travelDistance=0.2 duration=1 idleAngle=0,30,0
    + WeaponAimAnimation state=Aim
    + WeaponHideAnimation state=Attack weaponObject=hand
    weapon scale=1,2,1
        hand
)";

} // namespace

TEST_F(WeaponSlotViewTest, StatesComeAndGo) {
    WeaponSlotView& slot = Make(sword);
    Object& hand = *slot.Owner().FindBelow("hand");
    // Nobody has set a state yet: binding alone brings the weapon into Idle with its angle of 30
    // degrees.
    EXPECT_NEAR(hand.LocalEuler().y, 30, 0.01f);
    Pass(1);
    EXPECT_GT(hand.LocalPosition().z, 0.15f) << "it bobs";
    slot.SetState("Aim");
    EXPECT_EQ(hand.LocalPosition(), Vector3());
    EXPECT_NEAR(hand.LocalEuler().y, 0, 0.01f);
    slot.SetState("Throw");
    slot.SetState("Attack", 0.5f);
    EXPECT_TRUE(slot.IsTriggeringAnimation("Attack")) << "it has no throw, which changes nothing";
    EXPECT_FALSE(hand.IsSetActive());
    // At 0.6 s the first blow would have been over for 0.1 s, but the second, begun at 0.3 s,
    // lasts until 0.8 s. At 0.9 s that one has ended too, and the hand is visible again.
    Pass(0.3f);
    slot.SetState("Attack", 0.5f);
    Pass(0.3f);
    EXPECT_TRUE(slot.IsTriggeringAnimation("Attack")) << "the second blow takes its own time";
    Pass(0.3f);
    EXPECT_FALSE(slot.IsTriggeringAnimation("Attack"));
    EXPECT_TRUE(hand.IsSetActive());
}

TEST_F(WeaponSlotViewTest, SizeAndSideGoTogether) {
    WeaponSlotView& slot = Make(sword);
    Object& weapon = *slot.weapon;
    slot.Flip(false, true);
    EXPECT_EQ(weapon.LocalScale(), Vector3(-1, 2, 1));
    // A scale of 0 must not lose the proportions. The next one starts from the original 1, 2, 1,
    // which doubled and still mirrored gives -2, 4, 2.
    slot.ScaleWeapon(0);
    slot.ScaleWeapon(2);
    EXPECT_EQ(weapon.LocalScale(), Vector3(-2, 4, 2));
    slot.RevertScaleWeapon();
    // Reverting takes back the mirroring as well as the size.
    EXPECT_EQ(weapon.LocalScale(), Vector3(1, 2, 1));

    // Beyond half a turn the weapon would be upside down, so its height is mirrored. 180 still
    // counts as upright and 181 does not. The short pass lets the aim see the new angle.
    struct {
        float Turn, Height;
    } cases[] = {{180, 2}, {181, -2}, {359, -2}, {1, 2}};
    slot.SetState("Aim");
    for (auto [turn, height] : cases) {
        slot.Owner().SetLocalEuler({0, turn, 0});
        Pass(0.02f);
        EXPECT_EQ(weapon.LocalScale().y, height) << turn;
    }
}

TEST_F(WeaponSlotViewTest, AllWhoRestBobTogether) {
    WeaponSlotView &first = Make(sword), &second = Make(sword);
    Pass(0.5f);
    auto height = [](WeaponSlotView& slot) { return slot.Owner().FindBelow("hand")->LocalPosition().z; };
    // The heights are compared exactly, so both have to follow the same movement and not merely
    // similar ones.
    EXPECT_EQ(height(first), height(second));
    first.SetState("Aim");
    const float before = height(second);
    Pass(0.1f);
    EXPECT_NE(height(second), before) << "the others go on";
}

TEST_F(WeaponSlotViewTest, AWeaponThatCannotAimIsAMistake) {
    // The error has to come while the weapon is made, and not only when somebody sets a state.
    EXPECT_THROW(Make("Weapon  WeaponSlotView  WeaponAimAnimation state=Idle\n    weapon\n"), Error);
}

} // namespace Game
