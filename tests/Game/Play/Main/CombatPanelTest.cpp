// List of status effects, and the auto-play button.

#include "Game/Play/Main/CombatPanel.h"

#include "Engine/UI/Joystick.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

StatusEffectChangeElement Change(const char* name, int stacks, bool isReduce, float seconds = 5,
                                 bool isSingle = false) {
    return {{{}, name, stacks}, seconds, isReduce, false, isSingle};
}

// Writes name and stacks of each effect from front to back, with a space after each one. The
// expected texts therefore end with a space.
std::string Shown(const UICombatPresenter::List& list) {
    std::string text;
    for (const auto& effect : list) text += Format("{0}{1} ", effect.statusEffectName.View(), effect.stackCount);
    return text;
}

} // namespace

TEST(StatusEffectList, TheNewestStandsInFront) {
    UICombatPresenter::List list;
    // The steps share one list, so each row builds on the one before. The number is the new count
    // of stacks, not a difference. A gain moves the effect to the front: Haste 3 passes Guard. A
    // loss keeps its place: Haste 2 stays behind Guard. Zero stacks remove it, and removing an
    // absent effect changes nothing.
    const struct {
        StatusEffectChangeElement Now;
        const char* Shown;
    } steps[] = {
        {Change("Haste", 1, false), "Haste1 "},        {Change("Guard", 1, false), "Guard1 Haste1 "},
        {Change("Haste", 3, false), "Haste3 Guard1 "}, {Change("Guard", 2, false), "Guard2 Haste3 "},
        {Change("Haste", 2, true), "Guard2 Haste2 "},  {Change("Haste", 0, true), "Guard2 "},
        {Change("Haste", 0, true), "Guard2 "}, // the list was cleared when he respawned
    };
    for (const auto& step : steps) {
        UICombatPresenter::Apply(step.Now, list);
        EXPECT_EQ(Shown(list), step.Shown);
    }
}

TEST_F(WorldsTest, TheHeroFightsByHimselfWhileTheArrowsTurn) {
    Entity hero = AddHero();
    World().Create(MoveInputComponent{});
    auto& user = Get<UserDataManager>();
    Get<UnlockManager>().TryAddNewUnlockFeature(Get<MiscParam>().IdleFeatureId);
    Object& screen = Instantiate("MainScreenView", nullptr);
    // The system is given the stick of this screen, since the hero takes over only while nobody
    // holds it.
    World().FindSystem<GetInputSystem>()->SetJoystick(*screen.GetInChildren<Joystick>(true));
    auto button = Get<Container>().Create<AfkPresenter>();
    button->SetView(*screen.GetInChildren<AfkView>(true));
    button->Show();
    EXPECT_TRUE(World().IsOn<DisableIdleModeTag>(hero));

    // Pressing allows the idle mode at once by clearing the disabling tag. The hero enters it
    // later, which is why the next check waits.
    button->View->afkButton->Press();
    EXPECT_FALSE(World().IsOn<DisableIdleModeTag>(hero));
    EXPECT_TRUE(Comes([&] { return World().IsOn<PlayerInIdleModeTag>(hero); }, 5)) << "nobody holds the stick";

    button->View->afkPanel->SetActive(true); // usually shown by TransitToIdleModeSignal
    Frames(2);
    EXPECT_EQ(button->View->afkPanel->GetInChildren<Text>()->Value, "Nobody is near.");
    // No enemy exists yet. The spawner alone has to change the text, so the hero doesn't seem to
    // be without work between two waves.
    const Entity waves = World().Create(DungeonEntitySpawner{"Hall"}, SpawnerStateComponent{});
    Frames(2);
    EXPECT_EQ(button->View->afkPanel->GetInChildren<Text>()->Value, "Look, no hands!") << "the next wave is coming";
    // Takes the spawner away, so that the enemy added next is the only reason for the text to
    // change.
    World().Destroy(waves);
    Frames(2);
    AddEnemy("Slime", 1, {8, 0, 0});
    EXPECT_TRUE(Comes([&] { return button->View->afkPanel->GetInChildren<Text>()->Value == "Look, no hands!"; }, 2));

    button->View->afkButton->Press();
    // Switching off takes effect without a frame in between, both on the hero and in the saved
    // setting.
    EXPECT_FALSE(World().IsOn<PlayerInIdleModeTag>(hero));
    EXPECT_FALSE(user.IsEnableAfkMode());

    World().Switch<PlayerInTownTag>(hero, true);
    // The first press switches the mode on and explains that it doesn't work in town. The second
    // switches it off and must stay silent.
    for (bool isOn : {true, false}) {
        // A new capture for each press, so the second check can't find the toast of the first.
        Log::Capture toasts; // without a canvas they are logged
        button->View->afkButton->Press();
        EXPECT_EQ(toasts.Contains("toast_mes_afk_in_town"), isOn);
    }
    // The screen was created without a parent, so the test has to remove it itself.
    screen.Destroy();
}

} // namespace Game
