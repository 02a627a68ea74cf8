// The sign above a dungeon gate: cooldown and possible loot.

#include "Game/Play/Dungeon/DungeonGate.h"

#include "Engine/Base/Clock.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Screens/SwapItem/AssetPopups.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

using DungeonGateTest = SeenWorldsTest;

}

// Builds a real gate through the factory that handles HollowOak, waits for its sign, and checks
// what the sign says when the key is ready, how it counts down, and which loot its button shows.
// The hero stands nearby from the start, and the sign's button has to be active before the texts
// are read.
TEST_F(DungeonGateTest, TellsWhenItOpensAndWhatIsInside) {
    AddHero({2, 0, 0});
    Entity original;
    for (auto& factory : Kit::InjectionUtils::GetCurrentContainer().ResolveAll<IPOIElementEntityFactory>()) {
        if (factory->CanHandle("HollowOak")) original = factory->CreateEntity(World(), {"HollowOak"}, {}, {});
    }
    ASSERT_TRUE(original);
    const Entity gate = World().Instantiate(original);
    ASSERT_TRUE(Comes([&] { return World().Has<ViewLink<InteractiveButton>>(gate); }));
    InteractiveButton& sign = *World().Get<ViewLink<InteractiveButton>>(gate).Value;
    ASSERT_TRUE(Comes([&] { return sign.button->Owner().IsActive(); }));
    EXPECT_EQ(sign.state->Value, "The key is ready");
    for (const Kit::LanguageInfo& language :
         Kit::StringTables::Languages()) { // the hero's health bar is below the line
        Kit::StringTables::Select(language.Index);
        sign.state->Value = Kit::StringTables::Find(Kit::DefaultTable, Texts::DungeonKeyReady);
        // The text has to fit in each language, as a longer one would leave the sign's own width.
        EXPECT_LE(sign.state->PreferredWidth(), sign.state->Transform().Size().x) << language.LanguageCode;
    }
    // The chosen language is shared, so it is set back for the countdown and later tests.
    Kit::StringTables::Select(0);

    // A start 205 seconds ago leaves 95, shown as 01:35, so the whole cooldown is 300 seconds.
    World().Edit<CoolDownComponent>(gate).StarTime = Clock::UtcNow().Ticks - TimeSpan::Seconds(205).Ticks;
    Frames(2);
    EXPECT_EQ(sign.state->Value, "01:35");

    sign.button->Press();
    Frames(30);
    auto popup =
        std::dynamic_pointer_cast<ShowPossibleDropPopupPresenter>(Get<ScreenManager>().CurrentActiveScreen.Get());
    ASSERT_TRUE(popup);
    std::set<std::string> seen;
    for (const auto& thing : popup->Model->PossibleDropList) {
        // insert gives false for an id already seen, so the same loot listed twice fails here.
        EXPECT_TRUE(seen.insert(thing->AssetId).second) << thing->AssetId;
        EXPECT_EQ(thing->Amount, 1);
    }
    EXPECT_TRUE(seen.contains("gem") && seen.contains("W_Axe"));
}

} // namespace Game
