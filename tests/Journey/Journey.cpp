// The first hour of a new player, played through from quest to quest. Prints when each step was reached, beside the minute
// at which it is meant to be; ends with code 1 when one is not reached.

#include "Journey/Player.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/InventoryModule/UIs/BackpackTab.h"
#include "Game/InventoryModule/UIs/InventoryTab.h"
#include "Game/QuestModule/Manager/QuestManager.h"
#include "Game/UserData/UserDataManager.h"
#include "Game/WayfarWorld/CommonSystems/Components.h"
#include "Kit/UIModule/ScreenManager.h"

#include <cstdio>
#include <filesystem>
#include <unistd.h>

namespace {

using namespace Game;

using Places = std::vector<Vector3>;

// Where he meets them.
const Places Meadow{{0, 0, -27}, {19.5f, 0, -14.5f}, {-19.5f, 0, -14.5f}, {23, 0, 9}};
const Places Wolves{{18, 0, 28}, {-13, 0, 60}, {-22, 0, 78}, {10, 0, 61}, {-15, 0, 99}};
const Places Bees{{-61, 0, 8}, {-66, 0, 25.5f}, {-79, 0, -28}, {-102, 0, -5}, {-96.5f, 0, -24}};
const Places Beetles{{-64, 0, 67}, {-67.5f, 0, 85.5f}, {-88, 0, 76}, {-107, 0, 70}};
const Places Wisps{{61.5f, 0, 85}, {89, 0, 55}, {89, 0, 81}, {72, 0, 100}};
const Places Gnomes{{-13.6f, 0, 146.4f}, {13.6f, 0, 146.4f}, {0, 0, 160}, {-13.6f, 0, 173.6f}, {27, 0, 160}};

struct Journey {
    ~Journey() { std::filesystem::remove_all(folder); }

    // Several may be on their way at once.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Format("wayfar-journey-{0}", getpid());
    Player player{folder};
    std::string pictures; // a folder, or none
    int step = 0, falls = 0;
    Vector3 home;

    void Reached(const std::string& what, float minute) {
        std::printf("%5.1f min  (%4.1f)  level %d, %4d gold, %d falls  %s\n", player.Minutes(), minute,
                    player.Get<UserDataManager>().PlayerLevelValue(), Gold(), falls, what.c_str());
        std::fflush(stdout);
        if (!pictures.empty()) player.Picture(Format("{0}/{1}.png", pictures, ++step));
    }
    int Gold() { return Owned("gold"); }
    int Owned(const std::string& currency) { return player.Get<WalletManager>().Get(currency)->Get(); }

    // What comes in between: a new level, a fall, a thing that is his.
    void Attend() {
        if (player.Sees("PlayerLevelUpPopupView")) {
            player.Wait(1);
            player.Get<ScreenManager>().GoBack();
            player.Wait(0.7f);
        }
        if (player.Sees("quickSurrender")) {
            ++falls;
            player.Tap("quickSurrender");
            player.Wait(2);
        }
    }
    void Go(Vector3 place, float near = 1) {
        for (int tries = 0; !player.WalkTo(place, near, 20); ++tries) {
            if (tries == 20)
                throw Error("He does not get to {0}, {1}, but to {2}, {3}", place.x, place.z, player.Place().x,
                            player.Place().z);
            Attend();
            Fight({}, {}, [&] { return !player.World().IsOn<EnemyNearCharacterTag>(player.Hero()); });
        }
    }

    // Goes after the nearest of them, or to where they live, until it is so. His weapons strike by themselves.
    template<class F> void Fight(const std::vector<Name>& kinds, const Places& homes, F&& isEnough) {
        size_t home = 0;
        for (const float end = player.Minutes() + 12; !isEnough(); player.Wait(0.3f)) {
            if (player.Minutes() > end) throw Error("Nobody falls by his sword");
            Attend();
            std::optional<Vector3> nearest;
            float distance = 18;
            player.World().ForEach([&](const EnemyTag& foe, const WorldTransform& at) {
                const float now = Length(at.Value.T - player.Place());
                if ((!kinds.empty() && std::ranges::find(kinds, foe.Id) == kinds.end()) || now >= distance) return;
                distance = now;
                nearest = at.Value.T;
            });
            if (nearest) {
                player.WalkTo(*nearest, 1.3f, 2);
            } else if (!homes.empty() && player.WalkTo(homes[home % homes.size()], 3, 15)) {
                ++home;
            }
        }
    }
    void Earn(int gold, const Places& homes) {
        Fight({}, homes, [&] { return Gold() >= gold; });
    }

    // ---- Quests

    bool IsDone(const std::string& quest, const std::string& task) {
        auto log = player.Get<QuestManager>().GetQuest(quest);
        if (!log) return true;
        auto found = std::ranges::find(log->TaskProgress, task, &TaskLog::TaskId);
        if (found == log->TaskProgress.end()) throw Error("{0} does not ask for {1}", quest, task);
        return found->IsCompleted();
    }
    // The arrow beside the task shows him the way.
    void FollowArrow(const std::string& quest, float minute) {
        for (Attend(); player.Sees("btnClaimReward"); Attend()) player.Tap("btnClaimReward"); // for what he has done
        player.Tap("btnGotoQuest");
        player.Wait(1.2f);
        Reached(quest + ": is shown the way", minute);
        for (std::string_view close : {"BuildingPopupView/btnClose", "InventoryScreenView/btnBack", "closeBtn"}) {
            if (player.Sees(close)) player.Tap(close);
        }
        player.Until([&] { return player.Sees("MainScreenView/Joystick"); }, 8);
    }
    void TakeThanks(const std::string& quest, float minute) {
        for (int tries = 0; !player.Get<QuestManager>().IsQuestRewarded(quest); ++tries) {
            Attend();
            if (tries == 10) throw Error("Nobody thanks him for {0}", quest);
            player.Tap("btnClaimReward");
        }
        player.Wait(0.5f);
        Reached(quest + ": has his thanks, and the next task", minute);
    }

    // ---- The pack

    void OpenPack() {
        Attend();
        player.Tap("BtnInventory");
        player.Wait(0.5f);
    }
    void ClosePack() { player.Tap("InventoryScreenView/btnBack"); }
    void PutOn(const std::string& item, float minute) {
        OpenPack();
        auto& list = Testing::Find<InventoryTabAdapter>("inventoryTabAdapter");
        const auto& things = list.Models();
        auto found = std::ranges::find_if(
            things, [&](const auto& one) { return one.InventoryItem && one.InventoryItem->BlueprintId == item; });
        if (found == things.end()) throw Error("{0} is not there", item);
        Testing::Press(*list.CellAt(static_cast<int>(found - things.begin()))->Root);
        player.Wait(0.5f);
        player.Tap("btnEquip");
        Reached("puts on " + item, minute);
        ClosePack();
    }
    void Improve(int times, float minute) {
        OpenPack();
        player.Tap("ItemHolder");
        for (int i = 0; i < times; ++i) player.Tap("btnUpgrade");
        Reached("improves what he has", minute);
        player.Tap("btnBackToInventory");
        ClosePack();
    }
    void SewCells(int count, float minute) {
        OpenPack();
        player.Tap("btnUnlockSlot");
        for (int i = 0; i < count; ++i) {
            for (auto* cell : Testing::FindControl("backpackTabView").GetAllInChildren<InventoryBackpackSlotView>()) {
                if (!cell->btnUnlock->Owner().IsActive() || cell->unlockFuncImg->Sprite == cell->isChooseImg) continue;
                Testing::Press(cell->btnUnlock->Owner());
                break;
            }
            player.Wait(0.3f);
        }
        Reached("makes more room in his pack", minute);
        player.Tap("inventoryUnlockBackpackChooseView/btnConfirm");
        player.Wait(0.5f);
        ClosePack();
    }

    // ---- The town and the land

    // Builds what the plot near that place is for, and waits until it stands.
    void Build(const std::string& id, Vector3 place, float seconds, float minute) {
        Go(place, 0.5f);
        player.Wait(1);
        player.Tap("BuildInteractiveButton/button");
        player.Wait(0.5f);
        Reached("looks what he can build", minute);
        player.Tap(id + "/btnMain");
        player.Wait(seconds);
        Reached("stands before " + id, minute);
    }
    void LightLamp(Vector3 lamp, float minute) {
        for (int tries = 0; !player.Sees("UnlockPoint/light"); ++tries) {
            if (tries == 10) throw Error("There is no lamp at {0}, {1}", lamp.x, lamp.z);
            Go(lamp, 1.5f);
            player.Wait(1);
            Fight({}, {}, [&] { return !player.World().IsOn<EnemyNearCharacterTag>(player.Hero()); });
        }
        player.Tap("UnlockPoint/light");
        player.Wait(1.5f);
        Reached("lights a lamp", minute);
    }

    // ---- Step by step

    void LooksAround() {
        player.Start();
        home = player.Place();
        Reached("wakes by the fire", 5);
        OpenPack();
        Reached("looks into the pack", 5);
        player.Tap("ItemHolder");
        Reached("reads what his sword can do", 5);
        player.Tap("btnBackToInventory");
        player.Tap("btnCharacterTab");
        Reached("looks at himself", 5);
        ClosePack();
        player.Tap("OpenFullMapBtn");
        Reached("looks at the map", 5);
        player.Tap("openWorldMapBtn");
        Reached("sees how large the world is", 5);
        player.Tap("closeButton");
        player.Tap("closeBtn");
    }

    void Main1() {
        FollowArrow("main_1", 5);
        Fight({"Slime"}, Meadow, [&] { return IsDone("main_1", "main_1_slimes"); });
        Reached("has freed the buttercups", 7);
        TakeThanks("main_1", 7);
    }

    void FliesHome(float minute) {
        player.Tap("OpenFullMapBtn");
        player.Tap("TeleportPoint/btnPoint");
        Reached("finds his lamp on the map", minute);
        player.Tap("TeleportPoint/btnInteract");
        player.Until([&] { return player.Sees("BtnInventory") && Length(player.Place() - home) < 8; }, 8);
        player.Wait(1.5f);
        if (Length(player.Place() - home) > 8)
            throw Error("The lamp leads him {0} m from home", Length(player.Place() - home));
        Reached("is at home", minute);
    }

    void Main2() {
        FollowArrow("main_2", 7);
        PutOn("W_Dagger", 8);
        FollowArrow("main_2", 9);
        Fight({"Wolf"}, Wolves, [&] { return IsDone("main_2", "main_2_wolves"); });
        TakeThanks("main_2", 10);
    }

    void Main3() {
        FliesHome(11);
        FollowArrow("main_3", 11);
        Earn(50, Meadow);
        Build("Town_Center", {0, 0, 13.8f}, 11, 12);
        TakeThanks("main_3", 13);
    }

    void Main4() {
        Earn(40, Meadow);
        Improve(1, 14);
        Fight({"Wolf"}, Wolves, [&] { return IsDone("main_4", "main_4_wolves"); });
        TakeThanks("main_4", 16);
    }

    void Main5() {
        FollowArrow("main_5", 17);
        Fight({}, {{-28, 0, 56}}, [&] { return IsDone("main_5", "main_5_miner"); });
        Reached("has found the miner", 20);
        Earn(110, Wolves);
        FliesHome(21);
        Build("Mining_Building", {-1.5f, 0, 12}, 21, 22);
        player.Tap("BuildingInteract_Mining/button");
        player.Tap("stone/btnWorker");
        player.Wait(0.5f);
        Reached("gives him something to dig", 22);
        player.Tap("BuildingPopupView/btnClose");
        TakeThanks("main_5", 22);
    }

    void Main6() {
        Earn(85, Meadow);
        SewCells(2, 23);
        Earn(80, Meadow);
        FollowArrow("main_6", 24);
        LightLamp({-45, 0, 7}, 25);
        TakeThanks("main_6", 26);
    }

    void Main7() {
        FollowArrow("main_7", 27);
        Fight({"Bee"}, Bees, [&] { return IsDone("main_7", "main_7_bees"); });
        TakeThanks("main_7", 34);
    }

    void Main8() {
        Earn(150, Bees);
        FollowArrow("main_8", 34);
        LightLamp({-45.5f, 0, 77.4f}, 35);
        for (const Vector3 deposit : {Vector3{-63, 0, 52}, Vector3{-107, 0, 53}}) {
            const int stones = Owned("stone");
            Fight({}, {deposit}, [&] { return Owned("stone") > stones; });
            Reached("has broken a deposit open", 38);
        }
        Fight({"SergeantAnvil"}, {{-107, 0, 107}}, [&] { return IsDone("main_8", "main_8_anvil"); });
        TakeThanks("main_8", 41);
    }

    void Falls() {
        player.World().Edit<StatHashMap>(player.Hero()).SetStatValue(StatName::Health, 0);
        player.Tap("quickSurrender");
        player.Wait(2);
        if (Length(player.Place() - home) > 5) throw Error("He wakes {0} m from home", Length(player.Place() - home));
        Reached("wakes by the fire again", 60);
    }

    void Play() {
        LooksAround();
        Main1();
        Main2();
        Main3();
        Main4();
        Main5();
        Main6();
        Main7();
        Main8();
        Falls();
    }
};

} // namespace

int main(int count, char** arguments) {
    Journey journey;
    if (count > 1) journey.pictures = arguments[1];
    try {
        journey.Play();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        if (!journey.pictures.empty()) journey.player.Picture(journey.pictures + "/end.png");
        return 1;
    }
    return Log::ErrorCount() ? 1 : 0;
}
