// Signals for the zones that the hero enters.

#include "Game/Rules/Services/Signals.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Game/World/WorldMap/Components.h"
#include "Support/Worlds.h"

namespace Game {

// Both regions have a zone 1. A teleport pauses the game, and its destination is reported before the game resumes.
TEST_F(WorldsTest, EachZoneIsReportedWhenTheHeroEntersIt) {
    for (auto [region, x] : {std::pair("1", 0.f), {"2", 200.f}})
        World().Create(ZoneBlobComponent{region, "1", {x - 40, 0, -40}, {x + 40, 0, 40}});
    std::string entered;
    Subscription entering =
        Get<SignalBus>().Subscribe<EnterAreaSignal>([&](const EnterAreaSignal& zone) { entered += zone.AreaId; });
    const Entity hero = AddHero({});
    Frames(3);
    EXPECT_EQ(entered, "1");
    Frames(3);
    EXPECT_EQ(entered, "1") << "the hero stays there";
    Get<WayfarWorldController>().PauseGame();
    Frames(2);
    World().Edit<LocalTransform>(hero).Position = {200, 0, 0};
    Frames(3);
    EXPECT_EQ(entered, "11");
}

} // namespace Game
