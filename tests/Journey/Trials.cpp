#include "Journey/Trials.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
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

using namespace Game;
using Engine::Testing::Find;

void Trials::LeaveScreens() {
    player.Wait(2);
    auto& screens = player.Get<ScreenManager>();
    for (int tries = 0; !dynamic_cast<IMainPlayScreen*>(screens.CurrentActiveScreen.Get().get()); ++tries) {
        if (tries == 20) throw Error("He does not get back to the road");
        screens.CloseCurrentScreen().Forget(); // an offer, a letter
        player.Wait(1);
    }
}

void Trials::Open(int card) {
    LeaveScreens();
    player.Tap("BtnGameMode");
    player.Wait(1);
    tell("looks at the list of trials");
    player.Tap(Find<GameModeAdapter>("gameModeAdapter").CellAt(card)->Get<GameModeItemView>()->btnSelect->Owner());
    player.Wait(2);
}

void Trials::Enter(std::string_view button, std::string_view screen) {
    player.Tap(button);
    if (!player.Until([&] { return player.Sees(screen); }, 20)) throw Error("{0} does not open {1}", button, screen);
    player.Wait(4);
}

void Trials::ComeHome(std::string_view button) {
    player.Tap(button);
    auto isHome = [&] {
        if (player.Sees("RatingPopupView/btnLater")) player.Tap("RatingPopupView/btnLater");
        return player.Sees("BtnGameMode");
    };
    player.Wait(3);
    if (!player.Until(isHome, 20)) throw Error("He does not come home");
    if (player.Get<DungeonGameState>().IsOnDungeon) throw Error("He is home, and his run goes on");
}

void Trials::ClimbTower() {
    constexpr int levels[] = {7,  7,  8,  8,  9,  9,  10, 11, 12, 13,
                              14, 15, 16, 17, 18, 19, 19, 20, 21, 22}; // of the guests
    auto floorOf = [&] { return player.Get<TowerUserDataService>().GetCurrentFloor("WindyTower"); };
    Open(1);
    tell("stands before the tower");
    Enter("btnGetKey", "TowerModeScreenView");
    while (true) {
        const int floor = floorOf();
        if (!player.Until([&] { return player.Sees("TowerModeScreenView/btnOutDungeon"); }, 10))
            throw Error("The guest of floor {0} does not introduce himself", floor);
        player.Wait(1);
        tell(Format("is on floor {0}", floor));
        if (!deeds.Win("TowerResultPopupView")) break;
        player.Wait(0.5f);
        tell(Format("has won floor {0}", floor));
        if (!player.Sees("btnNextFloor")) break;
        if (player.Get<UserDataManager>().PlayerLevelValue() >= levels[floor]) {
            Enter("btnNextFloor", "TowerModeScreenView");
            continue;
        }
        ComeHome("TowerResultPopupView/panel/btnClose"); // until he is strong enough
        deeds.Grow(levels[floor]);
        Clock::Advance(24 * 3600);
        player.Start();
        Open(1);
        Enter("btnGetKey", "TowerModeScreenView");
    }
    ComeHome(player.Sees("quickSurrender") ? "quickSurrender" : "TowerResultPopupView/panel/btnClose");
    tell("is home again");
}

void Trials::PlayFloors() {
    Open(1);
    Enter("btnGetKey", "TowerModeScreenView");
    while (deeds.Win("TowerResultPopupView")) {
        player.Wait(0.5f);
        if (!player.Sees("btnNextFloor")) break;
        Enter("btnNextFloor", "TowerModeScreenView");
    }
    ComeHome(player.Sees("quickSurrender") ? "quickSurrender" : "TowerResultPopupView/panel/btnClose");
    tell("is home from the tower");
}

void Trials::PayForTower() {
    auto expect = [&](int gems, const std::string& when) {
        if (deeds.Has("gem") != gems) throw Error("He has {0} gems instead of {1} {2}", deeds.Has("gem"), gems, when);
        tell(Format("has {0} gems {1}", gems, when));
    };
    for (int gift = 0; gift < 2; ++gift) {
        Open(1);
        Enter("btnGetKey", "TowerModeScreenView");
        player.Tap("btnOutDungeon");
        tell("is asked whether he wants to leave");
        ComeHome("ConfirmExitDungeonView/panel/btnClaim");
    }
    const int gems = deeds.Has("gem");
    Open(1);
    tell("sees what a key costs");
    Enter("btnGetKey", "TowerModeScreenView");
    expect(gems - 20, "after he has paid");
    if (!deeds.Win("TowerResultPopupView")) throw Error("He falls on the floor that he has paid for");
    player.Wait(0.5f);
    expect(gems, "after he has won");
    ComeHome("TowerResultPopupView/panel/btnClose");

    Open(1);
    Enter("btnGetKey", "TowerModeScreenView");
    player.Start(); // the phone's battery was empty
    expect(gems - 20, "after the game was closed in the middle");
    Open(1);
    player.Tap("btnGetKey");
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

void Trials::GoOnExpedition() {
    deeds.Grow(12);
    auto map = std::make_shared<Ticket>();
    map->Id = "found";
    map->BlueprintId = "Map_HollowOak";
    map->CurrentLevel = player.Get<UserDataManager>().PlayerLevelValue();
    player.Get<InventoryManager>().AddExpeditionTicket(map);
    FollowMap();
}

void Trials::FollowMap() {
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
    const Engine::Vector3 start = player.Place();
    Enter("btnEnter", "DungeonScreenView");
    deeds.Delve(start, [&](const std::string& room) { tell("has come to " + room); });
    tell("is home again");
}

void Trials::DefendMill() {
    constexpr int levels[] = {6, 7, 7, 8, 9, 11, 13, 15, 17, 19}; // of those who come
    Open(0);
    Enter("btnGetKey", "DefenderModeScreenView");
    player.Wait(10);
    player.Start();
    tell("has closed the game while he defended the mill, and is back");
    for (const int level : levels) {
        if (player.Get<UserDataManager>().PlayerLevelValue() < level) deeds.Grow(level);
        if (!PlayStage()) break;
    }
}

bool Trials::PlayStage() {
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

// He goes to the nearest one, around the mill, and takes the first idea that is offered.
bool Trials::Defend() {
    World& world = player.World();
    float least = 1;
    for (int i = 0; !player.Sees("DefenderResultPopupView"); ++i) {
        const Entity mill = world.OnlyOne<With<DefendObjectTag>>();
        if (!mill || player.Sees("quickSurrender")) return false;
        if (i == 3000) throw Error("The mill is defended for ever");
        if (player.Sees("AbilityChoicePanel")) player.Tap("AbilityChoiceItemsRoot/ChoiceButton");
        const auto& stats = world.Get<StatHashMap>(mill);
        least = std::min(least, stats.Current(StatName::Health) / stats.Current(StatName::MaxHealth));

        std::optional<Vector3> way;
        world.ForEach<With<EnemyTag>, Without<DeathTag>>([&](const WorldTransform& place) {
            const Vector3 there = place.Position() - player.Place();
            if (!way || Length(there) < Length(*way)) way = there;
        });
        const Vector3 wall = world.Get<WorldTransform>(mill).Position() - player.Place();
        if (way && Length(wall) < 2.2f && Dot(Normalize(*way), Normalize(wall)) > 0.5f)
            way = Vector3{wall.z, 0, -wall.x} * (way->x * wall.z - way->z * wall.x < 0 ? -1.f : 1.f);
        player.Push(way && Length(*way) > 1.5f ? Vector2{way->x, way->z} : Vector2{});
        player.Wait(0.2f);
    }
    player.Push({});
    tell(Format("has kept {0:0} % of the mill", least * 100));
    return true;
}
