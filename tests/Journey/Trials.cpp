/*
 * Plays the three trials, mill, tower and expedition, from the list of trials to the way home, and
 * measures them for balancing. The public runs share the same steps: Open finds the card, Enter
 * starts the run, Deeds or Defend plays it, and ComeHome leaves it and checks that it is over.
 * Grow and the clock come between runs, since both are followed by a restart of the program.
 * Progress goes to `tell`, and whatever blocks the way is thrown as an Error, while a lost run is
 * usually just a result.
 */
#include "Journey/Trials.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Expedition/ExpeditionScreen.h"
#include "Game/Play/Trials/GameModeList.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/TowerProgress.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Journey/Growth.h"
#include "Journey/Packer.h"

using namespace Game;
using Engine::Testing::Find;

// Player levels for the balancing of mill stages and tower floors.
static constexpr int MillLevels[] = {6, 7, 7, 8, 9, 11, 13, 15, 17, 19};
// Compare uses the first one as a stand-by for stages and floors, where the map plays no part.
static constexpr const char* Maps[] = {"Map_HollowOak", "Map_QuarryBelow", "Map_DrownedFair"};
// Floors count from 1 and the table from 0, so TowerLevels[floor] is the level for the floor after
// it: having won floor 3, he needs TowerLevels[3], which is 10, for floor 4.
static constexpr int TowerLevels[] = {7, 8, 9, 10, 11, 12, 13, 14, 15, 15, 15, 16, 16, 17, 17, 18, 19, 20, 21, 22};

// The level comes first, because the Packer is made for the hero as he is then. The restart ends
// whatever was open, so go on with Open afterwards.
void Trials::Grow(int level) {
    GrowTo(player, level);
    const Packer packer(player);
    packer.Lay(packer.Careful());
    player.Start();
}

// Offers and letters may appear after a start, so this first gives them two seconds and then
// closes what is in front, one per second, until a main play screen is reached. An empty front
// also counts as not there yet. After 20 closings it gives up.
void Trials::LeaveScreens() {
    player.Wait(2);
    auto& screens = player.Get<ScreenManager>();
    for (int tries = 0; !dynamic_cast<IMainPlayScreen*>(screens.CurrentActiveScreen.Get().get()); ++tries) {
        if (tries == 20) throw Error("He does not get back to the road");
        screens.CloseCurrentScreen().Forget(); // an offer, a letter
        player.Wait(1);
    }
}

// Card 0 is the mill, 1 the tower and 2 the expedition. It can be called from any screen that can
// be closed, since it goes back to the road first.
void Trials::Open(int card) {
    LeaveScreens();
    player.Tap("BtnGameMode");
    player.Wait(1);
    deeds.Settle();
    tell("looks at the list of trials");
    // Tapped as an object and not by name, because the cells of the list share the same button
    // name.
    player.Tap(Find<GameModeAdapter>("gameModeAdapter").CellAt(card)->Get<GameModeItemView>()->btnSelect->Owner());
    player.Wait(2);
}

void Trials::Enter(std::string_view button, std::string_view screen) {
    player.Tap(button);
    if (!player.Until([&] { return player.Sees(screen); }, 20)) throw Error("{0} does not open {1}", button, screen);
    // Seeing the screen isn't enough: the run gets four more seconds to begin before anyone acts
    // or measures.
    player.Wait(4);
}

void Trials::ComeHome(std::string_view button) {
    player.Tap(button);
    // Asked again each frame: the request for a rating may cover the road at any moment, and is
    // put off here so that the button behind it can be seen.
    auto isHome = [&] {
        if (player.Sees("RatingPopupView/btnLater")) player.Tap("RatingPopupView/btnLater");
        return player.Sees("BtnGameMode");
    };
    player.Wait(3);
    if (!player.Until(isHome, 20)) throw Error("He does not come home");
    // The road alone proves little: the state of the run must have ended too, or the next Open
    // would start on top of it.
    if (player.Get<DungeonGameState>().IsOnDungeon) throw Error("He is home, and his run goes on");
}

// Climbs until he loses or no next floor is offered. While he is strong enough he stays in the
// same run; otherwise he goes home, grows and comes back on the next day.
void Trials::ClimbTower() {
    auto floorOf = [&] { return player.Get<TowerUserDataService>().GetCurrentFloor("WindyTower"); };
    Open(1);
    tell("stands before the tower");
    Enter("btnGetKey", "TowerModeScreenView");
    while (true) {
        // Read before the fight, because the service may name the next floor once this one is won.
        // The text and the level for the next floor below depend on the old number.
        const int floor = floorOf();
        if (!player.Until([&] { return player.Sees("TowerModeScreenView/btnOutDungeon"); }, 10))
            throw Error("The guest of floor {0} does not introduce himself", floor);
        player.Wait(1);
        tell(Format("is on floor {0}", floor));
        if (!deeds.Win("TowerResultPopupView")) break;
        player.Wait(0.5f);
        tell(Format("has won floor {0}", floor));
        if (!player.Sees("btnNextFloor")) break;
        if (player.Get<UserDataManager>().PlayerLevelValue() >= TowerLevels[floor]) {
            Enter("btnNextFloor", "TowerModeScreenView");
            continue;
        }
        ComeHome("TowerResultPopupView/panel/btnClose"); // until he is strong enough
        Grow(TowerLevels[floor]);
        // A new day brings new keys. The clock moves before the restart, so the program already
        // starts on that day.
        Clock::Advance(24 * 3600);
        player.Start();
        Open(1);
        Enter("btnGetKey", "TowerModeScreenView");
    }
    // After a defeat there is quickSurrender to tap, after a win the button that closes the
    // result.
    ComeHome(player.Sees("quickSurrender") ? "quickSurrender" : "TowerResultPopupView/panel/btnClose");
    tell("is home again");
}

// Unlike ClimbTower, he doesn't grow on the way: this shows how far he gets as he is. A defeat
// ends the run without an Error.
void Trials::PlayFloors() {
    Open(1);
    if (!player.Sees("btnGetKey")) return LeaveScreens(); // he has met everybody
    Enter("btnGetKey", "TowerModeScreenView");
    for (int floor = player.Get<TowerUserDataService>().GetCurrentFloor("WindyTower");; ++floor) {
        // Minutes also counts 1.5 s for each tap, so the time in the report includes choosing.
        const float began = player.Minutes();
        const bool isWon = deeds.Win("TowerResultPopupView");
        tell(Format("{0} floor {1} after {2:0} s", isWon ? "has won" : "has lost", floor,
                    (player.Minutes() - began) * 60));
        player.Wait(0.5f);
        if (!isWon || !player.Sees("btnNextFloor")) break;
        Enter("btnNextFloor", "TowerModeScreenView");
    }
    ComeHome(player.Sees("quickSurrender") ? "quickSurrender" : "TowerResultPopupView/panel/btnClose");
    tell("is home from the tower");
}

void Trials::PayForTower() {
    // Compares exactly, so nothing else may give or take gems between two checks, not even a
    // reward.
    auto expect = [&](int gems, const std::string& when) {
        if (deeds.Has("gem") != gems) throw Error("He has {0} gems instead of {1} {2}", deeds.Has("gem"), gems, when);
        tell(Format("has {0} gems {1}", gems, when));
    };
    // Uses up the two free keys by entering and leaving at once; only then does a key cost gems.
    for (int gift = 0; gift < 2; ++gift) {
        Open(1);
        Enter("btnGetKey", "TowerModeScreenView");
        player.Tap("btnOutDungeon");
        tell("is asked whether he wants to leave");
        ComeHome("ConfirmExitDungeonView/panel/btnClaim");
    }
    player.Get<WalletManager>().Add("gem", 39 - deeds.Has("gem")); // enough for one key, and not for two
    // Always 39 here, since the line above adds the difference, which may be negative. A key costs
    // 20, so 19 remain, too few for a second one.
    const int gems = deeds.Has("gem");
    Open(1);
    tell("sees what a key costs");
    Enter("btnGetKey", "TowerModeScreenView");
    expect(gems - 20, "after he has paid");
    if (!deeds.Win("TowerResultPopupView")) throw Error("He falls on the floor that he has paid for");
    player.Wait(0.5f);
    // A win gives the price back: 19 and 20 make 39 again, which pays for the run that follows.
    expect(gems, "after he has won");
    ComeHome("TowerResultPopupView/panel/btnClose");

    Open(1);
    Enter("btnGetKey", "TowerModeScreenView");
    player.Start(); // the phone's battery was empty
    // A run that was cut off gives nothing back, so he stays at 19 gems.
    expect(gems - 20, "after the game was closed in the middle");
    Open(1);
    player.Tap("btnGetKey");
    // Here the screen must not appear: Until returns true if he got in without paying, and five
    // seconds without it are the success.
    if (player.Until([&] { return player.Sees("TowerModeScreenView"); }, 5)) throw Error("He plays without a key");
    tell("cannot pay for another key");
    player.Tap("TowerScreenView/btnClose");
    player.Tap("GameModeScreenView/btnClose");

    Clock::Advance(24 * 3600);
    player.Start();
    Open(1);
    tell("has new keys on the next day");
    Enter("btnGetKey", "TowerModeScreenView");
    player.Tap("btnOutDungeon");
    ComeHome("ConfirmExitDungeonView/panel/btnClaim");
}

// Grows before he finds the maps, because each map takes the hero's level at that moment.
void Trials::GoOnExpedition() {
    Grow(12);
    for (const char* kind : Maps) {
        FindMap(kind);
        if (!FollowMap()) throw Error("He falls where {0} leads", kind);
    }
}

void Trials::FindMap(const std::string& kind) {
    auto map = std::make_shared<Ticket>();
    // The Id depends only on the kind, so don't add the same kind twice; Compare removes the old
    // tickets before it adds one.
    map->Id = "found_" + kind;
    map->BlueprintId = kind;
    map->CurrentLevel = player.Get<UserDataManager>().PlayerLevelValue();
    player.Get<InventoryManager>().AddExpeditionTicket(map);
}

// Confirms the map that is already chosen and picks the fourth modifier, as cells count from 0.
// The caller must have added a ticket first. There is no ComeHome here, because Delve is given the
// place where he set out.
bool Trials::FollowMap() {
    Open(2);
    tell("unfolds his map");
    player.Tap("btnChooseMap");
    player.Wait(1);
    tell("has a look at the others");
    player.Tap("btnChooseMapConfirm");
    player.Tap("modifierSlotsContainer/btnSlot");
    player.Tap(Find<ExpeditionModifierGridAdapter>("modifierGridAdapter")
                   .CellAt(3)
                   ->Get<ExpeditionModifierItemView>()
                   ->btnRow->Owner());
    tell("promises to bear their new boots");
    player.Tap("btnChooseModifierConfirm");
    player.Wait(1);
    tell("is ready to set out");
    // Must be read before Enter, which takes him to another place.
    const Engine::Vector3 start = player.Place();
    Enter("btnEnter", "DungeonScreenView");
    const bool isWon = deeds.Delve(start, [&](const std::string& room) { tell("has come to " + room); });
    tell(isWon ? "is home again" : "has fallen");
    return isWon;
}

// The first run is only begun and cut off by a restart, to see that the game recovers from it.
// Then he plays one stage for each level in the table and stops at the first defeat.
void Trials::DefendMill() {
    Open(0);
    Enter("btnGetKey", "DefenderModeScreenView");
    player.Wait(10);
    player.Start();
    tell("has closed the game while he defended the mill, and is back");
    for (const int level : MillLevels) {
        // Only raises him: where the table says 7 twice, the second stage is played without
        // growing or restarting.
        if (player.Get<UserDataManager>().PlayerLevelValue() < level) Grow(level);
        if (!PlayStage()) break;
    }
}

bool Trials::PlayStage() {
    // Kept for the report, because a win may move the saved stage on.
    const int stage = player.Get<DefenderUserDataService>().GetSavedStage("OldMill");
    Open(0);
    Enter("btnGetKey", "DefenderModeScreenView");
    const float began = player.Minutes();
    const bool isWon = Defend();
    player.Wait(0.5f);
    tell(Format("{0} stage {1} after {2:0} s", isWon ? "has won" : "has lost", stage, (player.Minutes() - began) * 60));
    ComeHome(isWon ? "DefenderResultPopupView/panel/btnClose" : "quickSurrender");
    return isWon;
}

// Plays a Defender run: attacks the nearest enemy, walks around the mill, and picks the first ability offered.
bool Trials::Defend() {
    World& world = player.World();
    least = 1;
    for (int i = 0; !player.Sees("DefenderResultPopupView"); ++i) {
        const Entity mill = world.OnlyOne<With<DefendObjectTag>>();
        // A lost mill shows itself in two ways: it is gone from the world, or the question about
        // giving up is on the screen.
        if (!mill || player.Sees("quickSurrender")) return false;
        // Each turn lasts 0.2 s, so this ends a run after ten minutes or more.
        if (i == 3000) throw Error("The mill is defended for ever");
        if (player.Sees("AbilityChoicePanel")) player.Tap("AbilityChoiceItemsRoot/ChoiceButton");
        const auto& stats = world.Get<StatHashMap>(mill);
        // Keeps the lowest share of health seen, not the last, since the mill may be repaired on
        // the way.
        least = std::min(least, stats.Current(StatName::Health) / stats.Current(StatName::MaxHealth));

        std::optional<Vector3> way;
        world.ForEach<With<EnemyTag>, Without<DeathTag>>([&](const WorldTransform& place) {
            const Vector3 there = place.Position() - player.Place();
            if (!way || Length(there) < Length(*way)) way = there;
        });
        const Vector3 wall = world.Get<WorldTransform>(mill).Position() - player.Place();
        // The mill is in his way if it is nearer than 2.2 and less than 60 degrees off his path
        // (cosine above 0.5). Then he walks at a right angle to it, on the side where the enemy
        // is: with the mill at (0, 2) and the enemy at (1, 4), in x and z, the sign is positive
        // and he goes towards (4, 0); with the enemy at (-1, 4) he goes towards (-4, 0).
        if (way && Length(wall) < 2.2f && Dot(Normalize(*way), Normalize(wall)) > 0.5f)
            way = Vector3{wall.z, 0, -wall.x} * (way->x * wall.z - way->z * wall.x < 0 ? -2.f : 2.f);
        // Within 1.5 of the enemy he releases the stick and stands.
        player.Push(way && Length(*way) > 1.5f ? Vector2{way->x, way->z} : Vector2{});
        player.Wait(0.2f);
    }
    player.Push({});
    tell(Format("has kept {0:0} % of the mill", least * 100));
    return true;
}

// `number` counts stages and floors from 1, but for a map it is the level itself: stage 6 is
// played at level 11, floor 9 at level 15, and map 12 at level 12. Each trial is played with a
// careless and a careful pack, and a map trial with all three maps, which makes six runs.
void Trials::Compare(std::string_view trial, int number) {
    const int level = trial == "stage" ? MillLevels[number - 1] : trial == "floor" ? TowerLevels[number - 1] : number;
    player.FramesPerSecond = 30;
    deeds.Attention = 0.6f;
    for (const char* map : Maps) {
        if (trial != "map" && map != Maps[0]) break;
        for (bool isCareful : {false, true}) {
            GrowTo(player, level);
            const Packer packer(player);
            const Packer::Pack pack = isCareful ? packer.Careful() : packer.Careless();
            packer.Lay(pack);
            const Worth worth = packer.Reckon(pack);
            const std::string drawn = packer.Draw(pack);
            auto& mill = player.Get<DefenderUserDataService>();
            mill.ResetStage("OldMill");
            // A reset mill is at its first stage, so stage 4 takes three steps forward.
            for (int stage = 1; trial == "stage" && stage < number; ++stage) mill.AdvanceStage("OldMill", 0);
            player.Get<TowerUserDataService>().SetCurrentFloor("WindyTower", trial == "floor" ? number : 1);
            // Leaves only the map added next, as FollowMap confirms whichever is chosen already.
            player.Get<InventoryManager>().RemoveAllExpeditionTickets();
            FindMap(map);
            Clock::Advance(24 * 3600); // for new keys
            player.Start();

            const std::string who =
                Format("{0}, level {1}, {2}", trial == "map" ? map : Format("{0} {1}", trial, number), level,
                       isCareful ? "careful" : "careless");
            if (trial != "map") {
                Open(trial == "stage" ? 0 : 1);
                Enter("btnGetKey", trial == "stage" ? "DefenderModeScreenView" : "TowerModeScreenView");
            }
            const float began = player.Minutes();
            const int falls = deeds.Falls;
            float ofHero = 0, ofMill = 0; // lost, in per cent: at worst, or counted all together
            auto watch = [&](Entity who, float& lost) {
                const auto* stats = player.World().Find<StatHashMap>(who);
                if (!stats) return;
                const float all = stats->Current(StatName::MaxHealth), left = stats->Current(StatName::Health);
                const float missing = 100 * (1 - std::max(left, 0.f) / all);
                // With 150 of 200 health left, 25 % is missing. Normally the worst value is kept.
                // When counting, health is filled up again after each look, so losses of 25 and
                // then 10 add up to 35. At zero it isn't filled up, so that he or the mill can
                // still fall.
                lost = IsCounting ? lost + missing : std::max(lost, missing);
                if (IsCounting && left > 0 && left < all)
                    player.World().Edit<StatHashMap>(who).SetStatValue(StatName::Health, all);
            };
            tell(Format("{0}:\n{1}", who, drawn));
            if (trial != "map") {
                float next = player.Minutes() + 0.3f;
                // Runs after each frame while the trial is played, and reports every 0.3 minutes,
                // which is 18 seconds. `next` is a copy that the function changes for itself.
                player.EachFrame = [&, next]() mutable {
                    if (player.Minutes() > next) next += 0.3f, tell("is in the middle of it");
                    watch(player.Hero(), ofHero);
                    watch(player.World().OnlyOne<With<DefendObjectTag>>(), ofMill);
                };
            }
            const bool isWon = trial == "map"     ? FollowMap()
                               : trial == "stage" ? Defend()
                                                  : deeds.Win("TowerResultPopupView", 240);
            // Must be cleared before this turn ends, because the function refers to variables that
            // live only until then.
            player.EachFrame = {};
            tell(
                Format("{0}: {1:0} damage, {2:0} health: {3} after {4:0} s, {5} falls, {6:0} % of the hero, {7:0} % of "
                       "the mill",
                       who, worth.Damage, worth.Health, isWon ? "won" : "LOST", (player.Minutes() - began) * 60,
                       deeds.Falls - falls, ofHero, ofMill));
        }
    }
}

void Trials::LoseMill() {
    // Breaks the mill by setting its health to 0, and waits until the game asks about it. An open
    // choice of abilities would keep that question away, so it is answered on the way.
    auto ruin = [&] {
        const Entity mill = player.World().OnlyOne<With<DefendObjectTag>>();
        player.World().Edit<StatHashMap>(mill).SetStatValue(StatName::Health, 0);
        auto isAsked = [&] { // the stage may have given him something to choose
            if (player.Sees("AbilityChoicePanel")) player.Tap("AbilityChoiceItemsRoot/ChoiceButton");
            return player.Sees("DefenderRevivePopupView");
        };
        if (!player.Until(isAsked, 12)) throw Error("Nobody asks what shall become of the mill");
        player.Wait(1);
    };
    Open(0);
    tell("looks at the stage");
    Enter("btnGetKey", "DefenderModeScreenView");
    player.Wait(8);
    ruin();
    tell("sees the mill fall");
    player.Tap("DefenderRevivePopupView/panel/revive");
    player.Wait(2);
    if (!player.World().OnlyOne<With<DefendObjectTag>>()) throw Error("A push does not lift the mill");
    tell("has pushed the wheel");
    player.Wait(5);
    // The second fall in the same run leads to a different question: the first was answered with a
    // push, this one asks for gems.
    ruin();
    tell("is asked for gems");
    ComeHome("quickSurrender");
    tell("has given up");

    Open(0);
    Enter("btnGetKey", "DefenderModeScreenView");
    player.Wait(5);
    // The same button opens the pause twice: first to see that play goes on after BtnResume, then
    // to leave through BtnExit, where ComeHome checks that the run has ended.
    player.Tap("btnOutDungeon");
    player.Wait(0.5f);
    tell("has a moment's peace");
    player.Tap("BtnResume");
    player.Wait(3);
    player.Tap("btnOutDungeon");
    ComeHome("BtnExit");
    tell("has left the mill alone");
}
