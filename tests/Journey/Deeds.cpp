/*
 * Plays the game as a person would, by walking, fighting and tapping what is on the screen, and
 * keeps a tally of gold, time, falls and finds for each level. Nearly everything goes through
 * `player`, whose waiting and walking let game time pass. Long deeds are loops that look at the
 * world anew in each round, clear the screen with Settle, fight who is near and take one more
 * step. Most have a limit of rounds and throw an Error when it is reached, so that a hero who is
 * stuck ends the run with his position.
 */
#include "Journey/Deeds.h"

#include "Engine/Navigation/Navigation.h"
#include "Engine/Render/DangerSign.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Play/Main/MainScreen.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"
#include "Game/Screens/InventoryModule/ItemHolderViewController.h"
#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/ItemUpgrades/RarityTab.h"
#include "Game/Screens/ItemUpgrades/StarTab.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Journey/Packer.h"
#include "Kit/UIModule/ScreenManager.h"

using namespace Game;

// The pointers belong to the scenes and follow the order of scenes and roots. Whoever taps
// something that may rebuild a list should fetch it again, as GiveAStar does.
template<class T> static std::vector<T*> Shown() {
    std::vector<T*> shown;
    for (Scene* scene : Scene::All()) {
        for (Object* root : scene->Roots())
            std::ranges::copy(root->GetAllInChildren<T>(false), std::back_inserter(shown));
    }
    return shown;
}

// Books what has changed since the last call under the present level, so it has to be called
// before and after whatever is to be measured. Expenses count as nothing: from 300 to 250 gold
// adds 0, and from there to 280 adds 30.
void Deeds::Count() {
    Tally& tally = Tallies[player.Get<UserDataManager>().PlayerLevelValue()];
    tally.Gold += std::max(Gold() - std::exchange(goldBefore, Gold()), 0);
    tally.Minutes += player.Minutes() - std::exchange(minutesBefore, player.Minutes());
    for (auto& [id, item] : player.Get<InventoryManager>().GetStorageItems()) {
        // The id is noted even for what he had at the start, so each item is looked at once and
        // the start items never become finds.
        if (known.insert(id).second && item->FromSource != "StartItem")
            Finds.push_back({player.Minutes(), item->BlueprintId, item->Rarity});
    }
}

// Clears away whatever may lie over the screen, since a covered button cannot be tapped. It is
// called at the start of nearly every round of the long loops. Picking up comes last, when nothing
// covers the world any more. Reviving and surrendering both count as a fall, which Delve relies
// on.
void Deeds::Settle() {
    Count();
    if (player.Sees("quickSurrender")) { // he has fallen
        ++Falls;
        if (player.Sees("DungeonRevivePopupView/panel/revive")) { // the first time costs nothing, the next ones gems
            player.Tap("DungeonRevivePopupView/panel/revive");
            player.Wait(2);
        }
        // Looks a second time, because the button is gone if the revival has worked. Only
        // otherwise does he give up.
        if (player.Sees("quickSurrender")) {
            try {
                player.Tap("quickSurrender");
            } catch (const Error&) { // the popup's countdown has just ended
                // A failed tap is forgiven only if the popup has vanished by itself. If it is
                // still there, something else is wrong.
                if (player.Sees("quickSurrender")) throw;
            }
            player.Wait(2);
        }
    }
    if (player.Sees("RatingPopupView/btnLater")) player.Tap("RatingPopupView/btnLater");
    for (const char* claim : {"ClaimRewardPopupView/panel/btnClaim", "MineClaimRewardPopupView/panel/btnClaim"}) {
        if (player.Sees(claim)) player.Tap(claim);
    }
    if (player.Sees("PlayerLevelUpPopupView")) {
        player.Wait(1);
        player.Get<ScreenManager>().GoBack();
        player.Wait(1);
    }
    for (const char* offer : {"ShopNewbieView", "StarterPackView", "IronCladHeroPackView", "LunaHeroPackView",
                              "MalphasHeroPackView", "CommonOfferView"}) {
        if (!player.Sees(offer)) continue;
        player.Get<ScreenManager>().GoBack(); // he saves for lamps
        player.Wait(0.5f);
    }
    PickUp();
}

// Picks up the nearest dropped item within 12 m that was not tried before.
void Deeds::PickUp() {
    std::optional<Vector3> thing;
    player.World().ForEach<Without<ItemDropWaitAnimationComponent>>(
        [&](const ItemDroppedComponent& dropped, const WorldTransform& place) {
            // The insertion stands last in the condition, so an item is marked as tried only when
            // it is really chosen. What is too far away, or comes after the chosen one, remains
            // for a later call.
            if (!thing && dropped.IsItem && Length(place.Position() - player.Place()) < 12 &&
                seen.insert(dropped.ItemId.ToString()).second)
                thing = place.Position();
        });
    // He walks only after the iteration, because walking lets the world change.
    if (thing) player.WalkTo(*thing, 1.2f, 4);
}

// ---- Ways and fights

Entity Deeds::Nearest(const std::string& enemy, float within) {
    Entity nearest;
    player.World().ForEach<Without<DeathTag>>([&](Entity who, const EnemyTag& foe, const WorldTransform& place) {
        const float distance = Length(place.Position() - player.Place());
        // The locks of ore are attackable only while their POI is active.
        const bool isMeant =
            enemy.empty() ? foe.Id.View() != "miner_lock" && foe.Id.View() != "TrainingDummy" : foe.Id.View() == enemy;
        if (isMeant && distance < within) within = distance, nearest = who;
    });
    return nearest;
}

// True within 0.6 m of an announced attack (`DangerSign`).
static bool IsRed(Vector3 place, const std::vector<DangerSign*>& warnings) {
    return std::ranges::any_of(warnings, [&](const DangerSign* sign) {
        // In the sign's own space z points along the attack and x to its side, so one test serves
        // every position and rotation.
        const Vector3 at = Inverse(sign->Owner().WorldMatrix()).Point(place);
        if (sign->Shape == EDangerShape::Line)
            return at.z > -0.6f && at.z < sign->Reach + 0.6f && std::abs(at.x) < sign->Width / 2 + 0.6f;
        // For a ring only the distance counts, so its middle is treated as dangerous too. A sector
        // is widened by 0.3 radians on each side: an angle of 90 degrees gives 0.785 + 0.3, about
        // 62 degrees to either side.
        const float aside = sign->Shape == EDangerShape::Ring ? 0 : std::abs(std::atan2(at.x, at.z));
        return Length(Vector2{at.x, at.z}) < sign->Reach + 0.6f && aside < sign->Angle / 2 * DegToRad + 0.3f;
    });
}

// Direction of the shortest way out of all warning areas; of equal ones, the one closest to `wish` (an angle).
static Vector2 WayOutOfTheRed(Vector3 from, float wish) {
    std::vector<DangerSign*> warnings = Shown<DangerSign>();
    std::erase_if(warnings, [](const DangerSign* sign) { return !sign->IsWarning(); });
    // Nearer circles are tried before farther ones, and on each the twelve directions fan out from
    // the wish: 0, +30, -30, +60 degrees and so on up to 180. Only the end point is tested, not
    // the way to it. Without warnings the first try returns the wish itself, and if every point is
    // red the wish is kept too.
    for (float far : {1.2f, 2.4f, 3.6f}) {
        for (int turn = 0; turn < 12; ++turn) {
            const float angle = wish + (turn % 2 ? 1.f : -1.f) * static_cast<float>((turn + 1) / 2) * Pi / 6;
            const Vector2 way{std::cos(angle), std::sin(angle)};
            if (!IsRed(from + Vector3{way.x, 0, way.y} * far, warnings)) return way;
        }
    }
    return {std::cos(wish), std::sin(wish)};
}

// Fights one enemy: weapons attack automatically; the player circles strong enemies and leaves warning areas.
void Deeds::Fight(Entity foe) {
    World& world = player.World();
    if (!world.Exists(foe)) return;
    Count();
    const float begin = player.Minutes();
    // The tally is chosen at the beginning, so a fight counts for the level on which it began,
    // even if he rises during it.
    Tally& tally = Tallies[player.Get<UserDataManager>().PlayerLevelValue()];
    const bool canStrike = world.Get<EnemyTag>(foe).Id.View() != "miner_lock";
    // A copy, because the entity and its components may be gone before the fight is evaluated.
    const EnemyTag tag = world.Get<EnemyTag>(foe);
    const auto* record = player.Get<EnemyBlueprint>().TryGetValue(tag.Id.ToString());
    const bool isUsual = canStrike && record && record->Levels[0].MaxHealth < 100 && // of his level, and no elite
                         std::abs(tag.Level - player.Get<UserDataManager>().PlayerLevelValue()) < 2;
    // Asked again in each round, and only while the enemy is known to exist, since it reads the
    // enemy's components.
    auto isStrong = [&] { // alone, or with many others
        return canStrike && (player.Get<DungeonGameState>().IsOnDungeon ||
                             world.Get<StatHashMap>(foe).Current(StatName::MaxHealth) > 100);
    };
    for (int i = 0; world.Exists(foe) && !world.IsOn<DeathTag>(foe) && !player.Sees("quickSurrender"); ++i) {
        const auto* place = world.Find<WorldTransform>(foe);
        // Weak enemies get 20 rounds. Strong ones get 1000 rounds of 0.15 s, about 150 s, so that
        // an enemy who cannot be reached does not hold him forever.
        if (!place || i == (isStrong() ? 1000 : 20)) break;
        if (!isStrong()) {
            player.WalkTo(place->Position(), 1.2f, 2);
            player.Wait(0.4f);
            continue;
        }
        if (player.Sees("PlayerLevelUpPopupView")) Settle();
        // The goal lies 2.8 m from the enemy, 0.7 radians further round than the hero stands. If
        // he is 5 m away along x, the goal is at 2.14, 1.80 from the enemy and the wish is -2.86,
        // 1.80: he comes closer and circles at once. If he is too near, the same sum leads him
        // outwards.
        const Vector3 away = player.Place() - place->Position();
        const float angle = std::atan2(away.z, away.x) + 0.7f;
        const Vector3 wish = Vector3{std::cos(angle), 0, std::sin(angle)} * 2.8f - away;
        const float course = std::atan2(wish.z, wish.x);
        // The phase runs from 0 to 1 every twentieth of a minute. With an Attention of 0.5 he
        // looks during the first 1.5 s of each 3 s, with 1 at all times and with 0 never.
        const bool looks = std::fmod(player.Minutes() * 20, 1.f) < Attention; // now and then, for three seconds
        player.Push(looks ? WayOutOfTheRed(player.Place(), course) : Vector2{std::cos(course), std::sin(course)});
        player.Wait(0.15f);
    }
    // An empty push ends the running of the last round.
    player.Push({});
    if (isUsual && !player.Sees("quickSurrender")) ++tally.Kills, tally.Fighting += (player.Minutes() - begin) * 60;
    Count();
}

void Deeds::ChaseOff(float within) {
    // The limit only ends the chase and is no error, since new enemies may come as fast as others
    // fall.
    for (int i = 0; i < 20; ++i) {
        const Entity foe = Nearest("", within);
        if (!foe) break;
        Fight(foe);
    }
}

// Next waypoint. Zones are 80 m wide, and only those around the hero are loaded, so the way leads from gap to gap.
static Vector3 NextOnTheWay(Vector3 from, Vector3 to, bool isEbbmarsh, bool areStairsLit) {
    // Zone 0 reaches from -40 to 40 and zone 1 from there to 120, so its middle is at 80. The
    // function returns only the next point, and the caller asks again when he has arrived.
    auto zone = [](float at) { return std::round(at / 80); };
    // `column` is the side, -1 or 1, and `beyond` says on which side of the border at 40 the point
    // lies: -5 gives 35, just before it from the middle, and 5 gives 45, just behind it.
    auto sideGap = [&](float column, float beyond) {
        const float rows[] = {1, 88.6f, 162.6f};
        const float z = isEbbmarsh          ? rows[std::clamp(static_cast<int>(zone(from.z)), 0, 2)]
                        : zone(from.z) == 1 ? (column < 0 ? 77.f : 83.6f)
                                            : 7.5f;
        return Vector3{column * (40 + beyond), 0, z};
    };
    if (zone(from.x) == zone(to.x) && zone(from.z) == zone(to.z)) return to;
    auto isCorner = [&](Vector3 at) { return !isEbbmarsh && zone(at.x) != 0 && zone(at.z) == 2; };
    if (isCorner(from) || isCorner(to)) { // these are reached from the south alone
        const float gap = (isCorner(from) ? from : to).x < 0 ? -72.1f : 85.2f;
        // The border of the corner zones is at z = 120, and the points 113 and 125 lie on either
        // side of it. From 140 he goes to 125 first and then to 113; on the way in from 100 it is
        // 113 and then 125. So he crosses in a straight line through the gap.
        if (isCorner(from)) return {gap, 0, from.z > 129 ? 125.f : 113.f};
        if (zone(from.x) == zone(to.x) && zone(from.z) == 1) return {gap, 0, from.z > 110 ? 125.f : 113.f};
        // First he goes to the zone south of the corner. This goal is in row 1 and he is in no
        // corner himself, so the call does not go deeper than once.
        return NextOnTheWay(from, {to.x, 0, 80}, false, false);
    }
    const bool hasStairs = areStairsLit && zone(to.x) == 1 && std::max(from.z, to.z) < 120; // from the pier up
    // From a side zone the way leads through the middle column. From x = 70 he is sent to 45, and
    // from there, being within 50, to 35, which is already the middle zone.
    if (zone(from.x) != 0 && !hasStairs) return sideGap(zone(from.x), std::abs(from.x) > 50 ? 5 : -5);
    // The same crossing outwards: from the middle he goes to 35, and once he is beyond 30, to 45
    // in the side zone.
    if (zone(from.z) == zone(to.z)) return sideGap(zone(to.x), std::abs(from.x) > 30 ? 5.f : -5.f);
    const float north = zone(to.z) > zone(from.z) ? 1.f : -1.f;
    const float x = !isEbbmarsh ? 1 : zone(from.x) == 1 ? 88 : std::min(from.z, to.z) < 40 ? 4.2f : -8.4f;
    // He lines up with the gap before he goes through. From z = 0 northwards he is sent to 35, and
    // only when he is beyond 30 and within 8 m of the gap's x, to 45 in the next zone. Without the
    // test of x he would run into the border beside it.
    const bool isAtTheGap = north * (from.z - zone(from.z) * 80) > 30 && std::abs(from.x - x) < 8;
    return {x, 0, zone(from.z) * 80 + north * (isAtTheGap ? 45.f : 35.f)};
}

// Approach covers only one stretch, so this repeats it until he is near enough, and deals with
// popups and pursuers in between.
void Deeds::GoTo(Vector3 place, float near) {
    for (int tries = 0; Length(place - player.Place()) > near; ++tries) {
        if (tries == 60)
            throw Error("He does not get from {0}, {1} to {2}, {3}", player.Place().x, player.Place().z, place.x,
                        place.z);
        Settle();
        if (player.World().IsOn<EnemyNearCharacterTag>(player.Hero())) {
            if (Entity foe = Nearest("", 6)) Fight(foe);
        }
        const Vector3 before = player.Place();
        Approach(place, near);
        if (Length(player.Place() - before) > 0.5f) continue;
        // Successive tries are 2.4 radians apart, about 137 degrees, so they soon point to all
        // sides instead of repeating a few directions.
        const float angle = static_cast<float>(tries) * 2.4f; // whoever stands in a corner tries another way
        player.WalkTo(before + Vector3{std::cos(angle), 0, std::sin(angle)} * 8, 1, 3);
    }
}

// Goes towards the next waypoint only and may end far from `place`; callers have to check and call
// again. The waypoints belong to the open world, so in a dungeon the path leads straight to the
// goal.
void Deeds::Approach(Vector3 place, float near) {
    Vector3 next = place;
    if (!player.Get<DungeonGameState>().IsOnDungeon) {
        const auto& common = player.Get<UserCommonManager>();
        const bool isEbbmarsh = common.CurrentRegionId() == "2";
        next = NextOnTheWay(player.Place(), place, isEbbmarsh, isEbbmarsh && common.IsZoneUnlock("4", "2"));
    }
    Buffer<Vector3> corners;
    Navigation(player.World()).FindPath(player.Place(), next, corners);
    // After five corners the path is found anew, because enemies and popups may have changed his
    // position by then.
    const size_t legs = std::min<size_t>(corners.size(), 5);
    for (size_t i = 0; i < legs; ++i) {
        if (Length(corners[i] - player.Place()) > 200) return; // something has carried him away
        // Only the last corner may be missed by `near`. The others need 0.6 m, since cutting a
        // corner early could leave him hanging on it.
        player.WalkTo(corners[i], i + 1 == corners.size() ? near : 0.6f, 12);
    }
    // Where no path is found, he simply walks towards the goal for a while.
    if (!legs) player.WalkTo(place, near, 5);
}

// Fights whoever is wanted until `isEnough`, and goes round the homes when nobody is there.
// `homes` must have at least one entry, because it is indexed and its size is the divisor. With a
// single one `round` stays 0 and he waits there.
void Deeds::Hunt(const std::string& enemy, const std::function<bool()>& isEnough, const std::vector<Vector3>& homes) {
    for (int tries = 0, round = 0; !isEnough(); ++tries) {
        if (tries == 600)
            throw Error("Nobody of \"{0}\" falls any more around {1}, {2}", enemy, player.Place().x, player.Place().z);
        Settle();
        Entity foe = Nearest(enemy, 30);
        if (!foe) foe = Nearest("", 12); // who has taken their place
        if (foe) {
            const auto* place = player.World().Find<WorldTransform>(foe);
            // Far enemies are approached over the waypoints first, because Fight itself walks in a
            // straight line. While the boss screen is shown he fights from where he is.
            if (place && Length(place->Position() - player.Place()) > 8 && !player.Sees("CombatBossScreenView"))
                GoTo(place->Position(), 5);
            Fight(foe);
            continue;
        }
        if (Length(player.Place() - homes[round]) > 5) {
            GoTo(homes[round], 2);
            continue;
        }
        player.Wait(5); // they come back
        round = (round + 1) % static_cast<int>(homes.size());
    }
}

void Deeds::HuntFor(const std::string& task, const std::string& enemy, const std::vector<Vector3>& homes) {
    Hunt(
        enemy, [&] { return IsDone(task); }, homes);
}
void Deeds::EarnGold(int amount, Vector3 home) {
    // Light comes back to this place when gold is missing for a lamp.
    hunted = home;
    Hunt("", [&] { return Gold() >= amount; }, {home});
}

// Stays at one place until it has given enough, in cycles of 60 rounds. In the last round of each
// he goes 30 m towards the middle of the map, waits two minutes and then returns.
void Deeds::PlayUntil(const std::function<bool()>& isEnough, Vector3 place) {
    for (int tries = 0; !isEnough(); ++tries) {
        if (tries == 300) throw Error("The place at {0}, {1} does not give enough", place.x, place.z);
        Settle();
        if (tries % 60 == 59) { // it has gone, and comes back for whoever comes back
            GoTo(place + Vector3{place.x > 0 ? -30.f : 30.f, 0, 0}, 5);
            player.Wait(120);
        }
        if (Length(place - player.Place()) > 6) GoTo(place, 2);
        player.WalkTo(place, 1.6f, 2); // he stays in the ring
        player.Wait(1.2f);             // until it is full
        if (Entity lock = Nearest("miner_lock", 8)) Fight(lock);
        // Ranged enemies don't come near: they are attacked first.
        if (Entity foe = tries % 60 > 4 ? Nearest("", 10) : Entity()) Fight(foe);
        std::optional<Vector3> dark; // a stone to stand on
        // The position is only noted here, and he walks after the iteration.
        player.World().ForEach([&](const PlateComponent& plate, const WorldTransform& stone) {
            if (!plate.IsTrigger && Length(stone.Position() - place) < 10) dark = stone.Position();
        });
        if (dark) player.WalkTo(*dark, 0.3f, 4);
        player.Wait(1.2f);
    }
}

void Deeds::Play(const std::string& task, Vector3 place, int amount) {
    // An amount of 0 asks for the whole task. IsDone has to come first: it is also true when the
    // task is no longer found, so Find cannot return null after it.
    PlayUntil([&] { return IsDone(task) || (amount && Find(task)->Progress.front().CurrentValue >= amount); }, place);
}

void Deeds::Dig(const std::string& ore, int amount, Vector3 place) {
    // The whole stock counts, not only what is dug now: whoever already has enough does not dig at
    // all.
    PlayUntil([&] { return Has(ore) >= amount; }, place);
}

// Position of a spawner that is not cleared. Some spawn their enemies only when the hero comes near.
std::optional<Vector3> Deeds::WhereSomebodyHides(const std::string& room) const {
    std::optional<Vector3> corner;
    player.World().ForEach<IncludeDisabled>(
        [&](const DungeonEntitySpawner& spawner, const SpawnerStateComponent& state, const LocalTransform& place) {
            if (spawner.OwnerRoomId == Name(room) && !state.IsCleared) corner = place.Position;
        });
    return corner;
}

// Leads him in through the gate, from room to room until the boss has fallen, and out again. It
// returns true when he stands at the gate with his reward, and false if he was inside from the
// start and has dropped out, since there is no gate for him to try again. `tell` is called
// whenever the room changes, also when he returns to an earlier one.
bool Deeds::Delve(Vector3 gate, const std::function<void(const std::string& room)>& tell) {
    auto run = [&]() -> DungeonGameState& { return player.Get<DungeonGameState>(); }; // another one after a break
    std::string room;
    const bool isThere = run().IsOnDungeon; // a map has led him in, and no gate
    int falls = Falls;
    for (int tries = 0; !run().IsKilledBoss(); ++tries) {
        if (tries == 400) throw Error("He does not find the way through the dungeon at {0}, {1}", gate.x, gate.z);
        Settle();
        if (isThere && !run().IsOnDungeon) return false;
        if (!run().IsOnDungeon) {
            // Two falls since the last preparation send him home: with 3 noted, this happens at 5.
            // Then the count begins anew.
            if (Falls > falls + 1) { // he is too weak, and does something about it
                falls = Falls;
                MakeReady(0);
            }
            if (Entity foe = Nearest("", 12)) Fight(foe);
            try {
                GoTo(gate + Vector3{-6, 0, 0}, 1); // a gate looks at who comes
                GoTo(gate, 1);
            } catch (const Error&) {
                if (!run().IsOnDungeon) throw; // else he is inside already
            }
            player.Wait(2.5f);
        } else if (run().CachedRequestRoom && run().CachedRequestRoom->RoomId != room) {
            // Gives the enemies up to 4 s to appear before the room is told, since some come only
            // after he has entered.
            player.Until([&] { return bool(Nearest("", 30)); }, 4); // nobody stands still among wolves
            room = run().CachedRequestRoom->RoomId;
            tell(room);
        } else if (Entity foe = Nearest("", 30)) {
            Fight(foe);
        } else {
            std::optional<Vector3> way; // to a room where somebody waits, or back
            player.World().ForEach<Without<PortalLockComponent>>(
                [&](const PortalElementComponent& portal, const WorldTransform& place) {
                    if (portal.TargetRoomId.Empty()) return; // not in this layout
                    // The last portal that does not lead to the finish is taken. The finish itself
                    // is chosen only when no other portal is open, so that no room is left out too
                    // early.
                    if (!way || !run().IsFinishRoom(portal.TargetRoomId.ToString())) way = place.Position();
                });
            // A portal that opens around the hero works only after he has left and entered it again.
            if (way && Length(*way - player.Place()) < 2) player.WalkTo(*way - Vector3{0, 0, 4}, 0.5f, 3);
            // Without an open portal, somebody in this room has not come out yet. Going near makes
            // him appear.
            if (!way) way = WhereSomebodyHides(room);
            if (way) Approach(*way, 0.5f);
            player.Until([&] { return bool(Nearest("", 30)); }, 1);
        }
    }
    // The boss has fallen, but the result is shown only after he has used the way home, which may
    // take a while to appear.
    for (int tries = 0; !player.Sees("DungeonResultPopupView"); ++tries) {
        if (tries == 20) throw Error("Nothing leads out of the dungeon at {0}, {1}", gate.x, gate.z);
        player.Wait(3);
        Settle();
        const Entity home = player.World().SingleOrNone<With<DungeonTeleportTag>>();
        if (Entity foe = Nearest("", 12)) Fight(foe); // nobody leaves while he is chased
        if (home) GoTo(player.World().Get<WorldTransform>(home).Position(), 1.2f);
        if (!player.Sees("InteractiveTeleportal/button")) continue;
        try {
            player.Tap("InteractiveTeleportal/button");
        } catch (const Error&) { // the camera still shows the captive, and the button is off the screen
            if (tries == 19) throw;
        }
    }
    player.Tap("DungeonResultPopupView/panel/btnClaim");
    if (!player.Until([&] { return player.Sees("BtnInventory") && !player.Sees("DungeonScreenView"); }, 10))
        throw Error("He does not come out of the dungeon");
    player.Wait(2);
    // The hero returns to where he entered, which is within 3 m of the gate.
    if (Length(player.Place() - gate) > 4) throw Error("He comes out at {0}, {1}", player.Place().x, player.Place().z);
    return true;
}

// The time is checked only between fights, so a long one can exceed it. A result that is already
// shown wins, even if the time is over.
bool Deeds::Win(std::string_view result, float seconds) {
    for (const float end = player.Minutes() * 60 + seconds; !player.Sees(result);) {
        if (player.Sees("quickSurrender") || player.Minutes() * 60 > end) return false;
        if (Entity foe = Nearest("", 40)) Fight(foe);
        player.Wait(0.5f);
    }
    return true;
}

// ---- Quests and purses

const TaskLog* Deeds::Find(const std::string& task) {
    // The task lies inside its quest, so the pointer should be used at once and not kept.
    for (const auto& quest : player.Get<QuestManager>().GetAllQuestsType(QuestProviderType::Main)) {
        for (const TaskLog& log : quest->TaskProgress) {
            if (log.TaskId == task) return &log;
        }
    }
    return nullptr;
}

bool Deeds::IsDone(const std::string& task) {
    const TaskLog* log = Find(task); // none: its quest has been paid
    return !log || log->TaskStatus == QuestStatus::Completed || log->TaskStatus == QuestStatus::Rewarded;
}

int Deeds::Has(const std::string& currency) {
    auto* purse = player.Get<WalletManager>().Get(currency);
    // A currency he has never owned may have no purse, and counts as 0.
    return purse ? purse->Get() : 0;
}
int Deeds::Gold() { return Has("gold"); }

void Deeds::Claim() {
    // Several rewards may wait one after the other. Settle at the start of each round closes what
    // the last one has opened, or what made the tap fail.
    for (int tries = 1; tries <= 5; ++tries) {
        Settle();
        if (!player.Sees("btnClaimReward")) break;
        try {
            player.Tap("btnClaimReward");
        } catch (const Error&) { // an offer has just opened over it
            if (tries == 5) throw;
        }
        player.Wait(1.5f);
    }
    Settle();
}

// ---- Home

bool Deeds::IsHome() const { return Length(player.Place() - Vector3{0, 0, 4}) < 12; }

// Does nothing if he is home already. Otherwise he may need several tries, as an enemy can keep
// him from the portal, and each try gives the journey 4 s.
void Deeds::FlyHome() {
    Settle();
    if (IsHome()) return;
    player.Tap("btnOpenPortal");
    player.Wait(1);
    const Entity portal = player.World().SingleOrNone<With<TeleportPortalTag>>();
    for (int tries = 0; tries < 5 && !IsHome(); ++tries) { // nobody steps in while he is chased
        if (Entity foe = Nearest("", 12)) Fight(foe);
        GoTo(player.World().Get<WorldTransform>(portal).Position(), 1.5f);
        player.Tap("InteractiveTeleportal/button");
        player.Until([&] { return player.Sees("BtnInventory") && IsHome(); }, 4);
    }
    player.Wait(1.5f);
    if (!IsHome()) throw Error("The portal leads him to {0}, {1}", player.Place().x, player.Place().z);
}

// Taps a sign in the world. If the HUD covers it, the hero steps aside first.
void Deeds::TapSign(const std::string& sign) {
    const Vector3 place = player.Place();
    // Each step is measured from where he stood at first, so the tries do not add up. The first is
    // no step at all.
    for (const Vector3 step : {Vector3{}, {-1.5f, 0, 0}, {0, 0, -1.5f}, {1.5f, 0, 0}}) {
        player.WalkTo(place + step, 0.3f, 2);
        try {
            return player.Tap(sign);
        } catch (const Error&) {}
    }
    throw Error("He cannot tap {0}", sign);
}

void Deeds::Build(const std::string& building, Vector3 plot, float seconds) {
    GoTo(plot, 0.5f);
    player.Wait(1);
    Settle();
    TapSign("BuildInteractiveButton/button");
    player.Tap(building + "/BuildingButton");
    player.Tap("BuildScreenView/buildButton");
    player.Tap("BuildOrUpgradeBuildingView/buildButton");
    player.Wait(seconds);
}

void Deeds::Employ(const std::string& house, const std::string& thing, int times) {
    TapSign(house + "/button");
    player.Tap("tabWorker/changeTabButton");
    player.Tap("autoAssignButton");
    player.Tap("tabBuilding/changeTabButton");
    if (!player.Sees(thing + "/addButton")) { // whoever is there makes something else
        player.Tap("tabWorker/changeTabButton");
        // The same taps take a worker away or add him. So the other craft comes first and loses
        // him, and the wanted one then gets him.
        for (const std::string& crafter : {std::string(thing == "stone" ? "iron_ore" : "stone"), thing}) {
            player.Tap(crafter + "/manageWorkerButton");
            player.Tap("WorkerArrangeView/removeOrAddButton");
            player.Tap("WorkerArrangeView/confirmButton");
        }
        player.Tap("tabBuilding/changeTabButton");
    }
    for (int i = 0; i < times; ++i) player.Tap(thing + "/addButton");
    player.Tap(thing + "/startButton");
    player.Tap("exitButton");
}

void Deeds::Light(Vector3 lamp) {
    // Whether the lamp burns is read from the number of unlocked zones in all regions, and not
    // from the tap, which may only have opened the popup about missing oil.
    auto lit = [&] { // each lamp opens a zone
        size_t zones = 0;
        for (auto& [id, region] : player.Get<UserCommonManager>().Data->RegionIdToProgressionData)
            zones += region.UnlockedZone.size();
        return zones;
    };
    const size_t before = lit();
    for (int tries = 0; lit() == before; ++tries) {
        if (tries == 20) throw Error("The lamp at {0}, {1} stays dark", lamp.x, lamp.z);
        GoTo(lamp, 2.2f);
        player.Wait(0.5f);
        if (Entity foe = Nearest("", 12))
            Fight(foe);
        else if (player.Sees("UnlockPoint/light"))
            player.Tap("UnlockPoint/light");
        player.Wait(2);
        if (!player.Sees("AssetInfoPopupView")) continue;
        player.Get<ScreenManager>().GoBack(); // what its oil costs is told, since he has less
        player.Wait(1);
        // The goal is relative to what he has: with 250 gold he hunts until 350 and then tries the
        // lamp again.
        EarnGold(Gold() + 100, hunted);
    }
}

void Deeds::Pack(const std::string& thing, const std::string& cell) {
    player.Wait(1);
    for (InventoryTabItemView* view : Shown<InventoryTabItemView>()) {
        // Views without an active group show no item and are passed over. The item is recognised
        // by a part of its picture's name, and the first match is taken.
        if (view->itemGroup->IsActive() && view->imgIcon->Sprite.View().find(thing) != std::string_view::npos)
            return player.Carry(view->Owner(), Testing::FindControl(cell));
    }
    throw Error("There is no {0} in the bag", thing);
}

// Selects the locked backpack cell nearest to the middle.
void Deeds::ChooseCell() {
    std::string best;
    float nearest = 100;
    for (int i = 0; i < 72; ++i) {
        // The map has 8 rows of 9 cells, and a name holds row, column and number. Cell 40 is
        // Map_4_4_40 with a distance of 0.4 + 0, nearer than cell 31 in row 3 with 0.6. Only locks
        // that are visible count.
        const std::string lock = Format("Map_{0}_{1}_{2}/btnUnlock", i / 9, i % 9, i);
        const float distance = std::abs(i / 9 - 3.6f) + std::abs(i % 9 - 4.f);
        if (distance < nearest && player.Sees(lock)) nearest = distance, best = lock;
    }
    if (!best.empty()) player.Tap(best);
}

void Deeds::LookAt(const ItemHolderViewController& thing) {
    // The cells are numbered by rows of 9, so 23 becomes Map_2_5_23.
    const int cell = thing.OverLay().front(); // the middle of its picture may be beside it
    player.TapWhatLiesOn(Format("Map_{0}_{1}_{2}", cell / 9, cell % 9, cell));
}

// Flies home and spends what exceeds `savings`: first on room in the backpack, then on its
// contents, the hero and the items. The order matters, since new cells are to be filled and only
// packed items are improved. Promote and Improve also keep to the member Savings.
void Deeds::MakeReady(int savings) {
    FlyHome();
    player.Wait(2); // a new level is shown after the fight
    Settle();
    player.Tap("BtnInventory");
    player.Wait(1);
    // Goes on as long as each round costs something. If he cannot pay, the popup is closed, the
    // gold stays the same and the loop ends.
    for (int before = 0; Gold() != before && Gold() > savings + 50 && player.Sees("btnUnlockSlot");) {
        before = Gold();
        player.Tap("btnUnlockSlot");
        ChooseCell();
        const std::string sew = "inventoryUnlockBackpackChooseView/btnConfirm";
        const bool canPay = Testing::Find<Button>(sew).Interactable;
        player.Tap(canPay ? sew : "inventoryUnlockBackpackChooseView/btnClose");
        player.Wait(1);
    }
    if (!IsCareful) PackAsItComes();
    player.Tap("btnBack");
    if (IsCareful) {
        const Packer packer(player);
        // The Packer starts after the inventory has been closed, while PackAsItComes needs it
        // open.
        packer.Lay(packer.Careful());
    }
    if (Gold() > savings) Promote(1);
    // One improvement for each 100 gold to spare, and three at most: 370 gold with savings of 100
    // give 2.
    if (const int times = std::min((Gold() - savings) / 100, 3); times > 0) Improve(times);
}

// Empties the backpack, then equips items in the order of their power while there is room.
void Deeds::PackAsItComes() {
    const auto& pack = player.Get<InventoryRuntimeDataManager>().BackPackItemsList;
    // `pack` is the live list and shrinks with each item taken off, so the number is fixed
    // beforehand and the front is taken each time.
    for (size_t things = pack.size(); things > 0; --things) {
        LookAt(*pack.front());
        player.Tap("btnEquip");
        player.Wait(0.5f);
    }
    std::set<std::string> tooLarge;
    for (;;) {
        // Fetched again in each round, because equipping changes the bag.
        const auto bag = Shown<InventoryTabItemView>();
        InventoryTabItemView* best = nullptr;
        auto power = [](auto* view) { return std::atoi(view->txtPower->PlainValue().c_str()); };
        for (auto* view : bag) {
            if (!view->itemGroup->IsActive() || tooLarge.contains(view->imgIcon->Sprite.ToString())) continue;
            if (!best || power(view) > power(best)) best = view;
        }
        if (!best) break;
        const std::string sprite = best->imgIcon->Sprite.ToString();
        player.Tap(best->Owner());
        player.Tap("btnEquip");
        player.Wait(0.5f);
        // If the button is still there, the item has found no room. Its picture is noted, so that
        // others of the same kind are not tried again; without this the strongest one would be
        // chosen forever.
        if (!player.Sees("functionButtonGroup/btnBack")) continue;
        player.Tap("functionButtonGroup/btnBack");
        tooLarge.insert(sprite);
        if (tooLarge.size() == 8) break; // the rest is weaker
    }
}

void Deeds::Promote(int times) {
    player.Tap("BtnInventory");
    player.Wait(0.5f);
    player.Tap("btnCharacterTab");
    const Character& hero = *player.Get<UserDataManager>().GetSelectedCharacter();
    // The level tells whether the last tap has worked. No level is -1, so the first round takes
    // place, and a round without effect ends the loop.
    for (int before = -1; times > 0 && hero.CurrentLevel != before && Gold() > Savings; --times) {
        before = hero.CurrentLevel;
        player.Wait(0.5f);
        player.Tap("upgradeHeroButton");
        player.Wait(1.5f);
        if (player.Sees("AssetInfoPopupView")) player.Get<ScreenManager>().GoBack(); // what he lacks
        player.Wait(0.5f);
    }
    player.Tap("btnBack");
}

// Looks for the hero by trying: each next one is upgraded, and he is the right one when his shards
// have become fewer. That is also what the result says.
bool Deeds::BringAlong(const std::string& hero) {
    const std::string shards = hero + "_heroshard";
    const int before = Has(shards);
    player.Tap("BtnInventory");
    player.Wait(0.5f);
    player.Tap("btnCharacterTab");
    player.Tap("allHeroesButton");
    player.Wait(1);
    player.Tap("openHeroInventoryButton");
    player.Wait(0.5f);
    for (int others = 0; others < 4 && Has(shards) == before; ++others) {
        player.Tap("nextHeroButton");
        player.Wait(0.5f);
        player.Tap("upgradeHeroButton");
        player.Wait(1.5f);
        if (player.Sees("AssetInfoPopupView")) player.Get<ScreenManager>().GoBack(); // shards of this one
        player.Wait(0.5f);
    }
    player.Get<ScreenManager>().CloseAllScreen<MainScreenPresenter>();
    player.Wait(1);
    return Has(shards) < before;
}

// The result depends on whether gold was spent, so a missing button and a lack of means both give
// false.
bool Deeds::Raise(const std::string& house) {
    const int before = Gold();
    TapSign(house + "/button");
    player.Wait(0.5f);
    if (player.Sees("upgradeButton")) {
        player.Tap("upgradeButton");
        player.Wait(0.5f);
        if (player.Sees("BuildOrUpgradeBuildingView/buildButton")) player.Tap("BuildOrUpgradeBuildingView/buildButton");
    }
    player.Get<ScreenManager>().CloseAllScreen<MainScreenPresenter>();
    player.Wait(1);
    return Gold() < before;
}

void Deeds::TakeApart(int things) {
    TapSign("BuildingInteract_Salvage/button");
    player.Tap("add/selectButton");
    player.Wait(0.5f);
    for (ItemSalvageArrangeItemView* card : Shown<ItemSalvageArrangeItemView>()) {
        if (!card->baseItemCardView->Owner().IsActive()) continue;
        player.Tap(card->selectButton->Owner());
        // Counts down after the choice, so 0 or less never meets the end and every active card is
        // chosen.
        if (--things == 0) break;
    }
    player.Tap("ItemSalvageArrangeView/confirmButton");
    if (!player.Until([&] { return player.Sees("claimPayout"); }, 300)) throw Error("Nothing is taken apart");
    player.Tap("claimPayout");
    player.Wait(1);
    player.Tap("exitButton");
}

bool Deeds::GiveAStar() {
    TapSign("BuildingInteract_Salvage/button");
    player.Tap("tabStar/changeTabButton");
    player.Wait(0.5f);
    bool isGiven = false;
    // The list is fetched again for each thing, because the taps in between may rebuild it and old
    // pointers would no longer hold.
    for (size_t thing = 0; !isGiven && thing < Shown<ItemSalvageArrangeItemView>().size(); ++thing) {
        ItemSalvageArrangeItemView& card = *Shown<ItemSalvageArrangeItemView>()[thing];
        if (!card.baseItemCardView->Owner().IsActive()) continue;
        player.Tap(card.selectButton->Owner());
        player.Wait(0.3f);
        auto& page = *Shown<ItemUpgradeStarBuildingTabView>().front();
        player.Tap("confirmButton"); // what goes into it
        player.Wait(0.3f);
        isGiven = page.confirmButton->Interactable && !page.itemStarUpgraderView->requirementAdapter->Models().empty();
        const int before = Gold();
        if (isGiven) player.Tap("confirmButton");
        if (player.Sees("UIPopupNotice/BtnOk")) player.Tap("UIPopupNotice/BtnOk"); // a rare thing goes into it
        player.Wait(isGiven ? 6 : 0.3f);
        // An enabled button is not enough: only spent gold proves that the star was given. If not,
        // the choice is cancelled and the next thing is tried.
        isGiven = Gold() < before;
        player.Tap("cancelButton");
        player.Wait(0.3f);
    }
    player.Tap("exitButton");
    return isGiven;
}

// Returns whether an attempt was possible, not whether it succeeded. Only the first active card is
// tried.
bool Deeds::TryARarity() {
    TapSign("BuildingInteract_Salvage/button");
    player.Tap("tabRarity/changeTabButton");
    player.Wait(0.5f);
    for (ItemSalvageArrangeItemView* card : Shown<ItemSalvageArrangeItemView>()) {
        if (!card->baseItemCardView->Owner().IsActive()) continue;
        player.Tap(card->selectButton->Owner());
        break;
    }
    player.Wait(0.5f);
    // Uses all of the first material; the others are needed elsewhere.
    const auto rows = Shown<ResourceSettingUpgradeRarityView>();
    if (!rows.empty()) Engine::Testing::Drag(rows.front()->amountSlider->Owner(), {600, 0});
    player.Wait(0.3f);
    // Read after the slider has been moved and some time has passed, since the material decides
    // whether the button is enabled.
    const bool isPossible = Shown<ItemRarityUpgraderView>().front()->confirmButton->Interactable;
    if (isPossible) player.Tap("confirmButton");
    player.Wait(6);
    player.Tap("exitButton");
    return isPossible;
}

// Goes through the backpack from the front and improves each item as long as it can be paid, until
// `times` or the gold above Savings is used up.
void Deeds::Improve(int times) {
    player.Tap("BtnInventory");
    player.Wait(0.5f);
    const auto& pack = player.Get<InventoryRuntimeDataManager>().BackPackItemsList;
    for (size_t thing = 0; times > 0 && Gold() > Savings && thing < pack.size(); ++thing) {
        LookAt(*pack[thing]);
        while (times > 0 && Gold() > Savings && player.Sees("btnUpgrade")) {
            const int before = Gold();
            player.Tap("btnUpgrade");
            // No gold spent means no improvement, so this does not count towards `times`, and the
            // next item has its turn.
            if (Gold() == before) break; // this one costs more than he has
            --times;
        }
        const auto item = player.Get<InventoryManager>().GetSpecificItem(pack[thing]->ItemData.Id);
        const auto& shard = player.Get<ItemCounterTypeToShardBlueprint>().GetDataById(item->StaticData->CounterType);
        // A reroll is extra and not counted. It needs 5 shards of the item's type and leaves a
        // margin of 100 gold above the savings.
        if (player.Sees("btnReroll") && Has(shard.Shard) >= 5 && Gold() > Savings + 100)
            player.Tap("btnReroll"); // its extras may be better ones
        player.Tap("btnBackToInventory");
    }
    player.Tap("btnBack");
}
