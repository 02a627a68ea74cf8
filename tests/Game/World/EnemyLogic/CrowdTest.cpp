// Enemies around the hero stay visible, and those that attack next are outlined.

#include "Engine/Entities/Transform.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// The hero is a member with an initializer, so he exists before the constructor's body edits him.
// He and the wolves get 9000 health to outlast the waits in the tests.
struct CrowdTest : WorldsTest {
    CrowdTest() {
        // The maximum is raised before the health, so the health is never set above it.
        World().Edit<StatHashMap>(hero).Find(StatName::MaxHealth)->SetBaseValue(9000);
        World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, 9000);
        // The wolves start 0.2 apart and 1.3 behind him, which breaks both rules of areSeen; the
        // test can therefore expect false before any frame has run.
        for (float x : {-0.2f, 0.f, 0.2f}) wolves.push_back(AddEnemy("Wolf", 1, {x, 0, 1.3f}));
        for (Entity wolf : wolves) {
            World().Edit<StatHashMap>(wolf).Find(StatName::MaxHealth)->SetBaseValue(9000);
            World().Edit<StatHashMap>(wolf).SetStatValue(StatName::Health, 9000);
        }
    }
    Vector3 PlaceOf(Entity who) { return World().Get<LocalTransform>(who).Position; }

    Entity hero = AddHero();
    std::vector<Entity> wolves;
};

} // namespace

TEST_F(CrowdTest, NobodyStaysBehindHisBackOrInAFriendsPlace) {
    auto areSeen = [&] {
        for (Entity wolf : wolves) {
            const Vector3 way = PlaceOf(wolf) - PlaceOf(hero);
            // Behind him means a larger z within a strip 0.8 to either side: a wolf at (0.2, 1.3)
            // fails, one at (1, 1.3) passes.
            if (way.z > 0.2f && std::abs(way.x) < 0.8f) return false;
            for (Entity other : wolves) {
                if (other != wolf && Distance(PlaceOf(other), PlaceOf(wolf)) < 0.6f) return false;
            }
        }
        return true;
    };
    EXPECT_FALSE(areSeen());
    EXPECT_TRUE(Comes(areSeen, 6));
    for (Entity wolf : wolves) EXPECT_LE(Distance(PlaceOf(wolf), PlaceOf(hero)), 1.8f) << "they still bite him";
}

TEST_F(CrowdTest, WhoeverStrikesNextHasARedRim) {
    // The view has to be there before the next line dereferences it.
    ASSERT_TRUE(Comes([&] { return FindView<VisualController>(World(), wolves[0]); }, 1));
    SkeletonView& figure = *FindView<VisualController>(World(), wolves[0])->skeletonAnimation;
    auto isRed = [&] { return figure.OutlineWidth > 0 && figure.OutlineColor.g < 0.5f; };
    EXPECT_FALSE(isRed());
    const float before = Stat(hero, "Health");
    // The order matters: the rim turns red first, the hero's loss follows, and then the rim goes
    // out again.
    ASSERT_TRUE(Comes(isRed, 8));
    EXPECT_TRUE(Comes([&] { return Stat(hero, "Health") < before; }, 2));
    EXPECT_TRUE(Comes([&] { return !isRed(); }, 2));
}

} // namespace Game
