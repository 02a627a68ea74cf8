// AfterBoss: the permanent change of a region after its boss is defeated.

#include "Engine/Animation/SkeletonView.h"
#include "Game/Play/Bosses/Bosses.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Puts up a lamp that should change from "off" to "on" once its boss has fallen, and lets enemies
// fall without a fight.
struct AfterBossTest : SeenWorldsTest {
    SkeletonView& AddLamp() {
        SkeletonView& lamp = Object::Create("Lighthouse_Lamp").Add<SkeletonView>();
        lamp.Animation().Set(0, "off", true);
        AfterBoss& after = lamp.Owner().Add<AfterBoss>();
        after.Boss = "HarbourMaster", after.Plays = "on", after.Delay = 1;
        Frames(2);
        return lamp;
    }
    static std::string Shows(SkeletonView& lamp) { return std::string(lamp.Animation().Current(0)->Animation->Name); }
    // Does both things a defeat does: the signal reaches lamps that are already there, the kill
    // count remains for those created later. The frames leave time for the Delay of the lamp.
    void Falls(const std::string& who) {
        Get<SignalBus>().Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::KillEnemy, {who}, 1});
        Get<UserCommonManager>().AddKillCount(who);
        Frames(90);
    }
};

} // namespace

TEST_F(AfterBossTest, TheLighthouseBurnsFromThenOn) {
    SkeletonView& lamp = AddLamp();
    Falls("OilWolf");
    EXPECT_EQ(Shows(lamp), "off");
    Falls("HarbourMaster");
    EXPECT_EQ(Shows(lamp), "on");
    // This lamp is created after the signal and gets only the two frames of AddLamp, so it must
    // show the change at once.
    EXPECT_EQ(Shows(AddLamp()), "on") << "who comes back another day sees it, too";
}

} // namespace Game
