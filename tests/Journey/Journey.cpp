// The first hours of a new player, played through. Prints when each step was reached, beside the minute at which it is
// meant to be; ends with code 1 when one is not reached.

#include "Journey/Player.h"

#include "Engine/Base/Log.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/QuestModule/Manager/QuestManager.h"
#include "Game/UserData/UserDataManager.h"
#include "Game/WayfarWorld/CommonSystems/Components.h"
#include "Kit/UIModule/ScreenManager.h"

#include <cstdio>
#include <filesystem>

namespace {

using namespace Game;

struct Journey {
    Player player{std::filesystem::temp_directory_path() / "wayfar-journey"};
    std::string pictures; // a folder, or none
    int step = 0;

    void Reached(const char* what, float minute) {
        std::printf("%5.1f min  (%4.1f)  level %d  %s\n", player.Minutes(), minute,
                    player.Get<UserDataManager>().PlayerLevelValue(), what);
        if (!pictures.empty()) player.Picture(Format("{0}/{1}.png", pictures, ++step));
    }

    // Goes after whoever is nearest until it is so. When he falls, he gets up and goes on.
    template<class F> void Hunt(F&& isEnough) {
        for (int tries = 0; !isEnough(); ++tries) {
            if (tries == 100) throw Error("Nobody falls by his sword");
            if (player.Sees("quickSurrender")) {
                player.Tap("quickSurrender");
                player.Wait(2);
            }
            Vector3 nearest = player.Place() + Vector3{0, 0, -5};
            float distance = 200;
            player.World().ForEach<With<EnemyTag>>([&](const WorldTransform& foe) {
                const float now = Length(foe.Value.T - player.Place());
                if (now < distance) distance = now, nearest = foe.Value.T;
            });
            player.WalkTo(nearest, 1.5f, 3);
            player.Wait(1); // his sword strikes by itself
        }
    }

    // Builds what the plot near that place is for, and waits until it stands.
    void Build(const std::string& id, Vector3 place, const std::string& what, float seconds, float minute) {
        player.WalkTo(place, 0.5f);
        player.Wait(1);
        player.Tap("BuildInteractiveButton/button");
        player.Wait(0.5f);
        Reached(("looks what he can build: " + what).c_str(), minute);
        player.Tap(id + "/btnMain");
        player.Wait(2);
        Reached(("sees them build " + what).c_str(), minute);
        player.Wait(seconds);
        Reached(("stands before " + what).c_str(), minute);
    }

    void FirstSteps() {
        player.Start();
        const Vector3 home = player.Place();
        Reached("wakes by the fire", 0);
        player.Tap("BtnInventory");
        player.Wait(1);
        Reached("looks into the pack", 0.5f);
        player.Tap("ItemHolder");
        Reached("reads what his sword can do", 0.5f);
        player.Tap("btnBackToInventory");
        player.Tap("btnCharacterTab");
        player.Wait(0.5f);
        Reached("looks at himself", 0.5f);
        player.Tap("btnBack");
        player.Tap("OpenFullMapBtn");
        player.Wait(0.5f);
        Reached("looks at the map", 0.5f);
        player.Tap("openWorldMapBtn");
        player.Wait(0.5f);
        Reached("sees how large the world is", 0.5f);
        player.Tap("closeButton");
        player.Wait(0.5f);
        player.Tap("closeBtn");
        player.Wait(0.5f);
        player.WalkTo({1.5f, 0, 2.5f});
        player.Wait(0.5f);
        Reached("lights his way home", 1);
        player.WalkTo({0, 0, -20});
        Reached("walks over the bridge", 1);
        player.Wait(5);
        Reached("meets the first Puddles", 2);
        Hunt([&] { return player.Get<UserDataManager>().GetCurrentExp() >= 1; });
        player.Wait(1.5f);
        Reached("fells the first of them", 2.5f);
        Hunt([&] { return player.Sees("btnClaimReward"); });
        Reached("has freed the buttercups", 4);
        player.Tap("btnClaimReward");
        if (!player.Get<QuestManager>().IsQuestRewarded("main_1")) throw Error("Nobody thanks him for it");
        Reached("has his thanks, and the next task", 4);

        player.Tap("OpenFullMapBtn");
        player.Tap("TeleportPoint/btnPoint");
        player.Wait(0.3f);
        Reached("finds his lamp on the map", 4.5f);
        player.Tap("TeleportPoint/btnInteract");
        player.Wait(1.5f);
        Reached("flies home", 4.5f);
        player.Until([&] { return player.Sees("BtnInventory") && Length(player.Place() - home) < 8; }, 8);
        player.Wait(1.5f);
        if (Length(player.Place() - home) > 8)
            throw Error("The lamp leads him {0} m from home", Length(player.Place() - home));
        Reached("is at home", 4.5f);

        player.Get<WalletManager>().Add("gold", 500);
        Build("Town_Center", {0, 0, 13.8f}, "the Town Hall", 11, 6);
        Build("Mining_Building", {-1.5f, 0, 12}, "the mine", 21, 8);
        player.Tap("BuildingInteract_Mining/button");
        player.Wait(0.5f);
        Reached("looks into the mine", 8.5f);
        player.Tap("stone/btnMain");
        player.Wait(1.5f);
        Reached("has stone broken", 8.5f);
        player.Tap("BuildingPopupView/btnClose");

        const int stone = player.Get<WalletManager>().Get("stone")->Get();
        Clock::Advance(8 * 3600); // he closes the game for the night
        player.Start();
        player.WalkTo({-1.5f, 0, 12}, 0.5f);
        player.Tap("claimPanel/btn");
        player.Wait(0.5f);
        const int broken = player.Get<WalletManager>().Get("stone")->Get() - stone;
        if (broken != 20) throw Error("They have broken {0} stone instead of 20", broken);
        Reached("takes what they have broken while he was away", 9);

        for (int tries = 0; !player.Sees("UnlockPoint/light") && tries < 5; ++tries) {
            player.WalkTo({-45, 0, 7}, 1, 90);
            player.Wait(1);
            Hunt([&] { return !player.World().IsOn<EnemyNearCharacterTag>(player.Hero()); }); // who follows him there
        }
        Reached("stands before the Dim", 24);
        player.Tap("UnlockPoint/light");
        player.Wait(0.6f);
        Reached("lights his first lamp", 24);
        player.Wait(2);
        player.WalkTo({-60, 0, 8}, 2, 20);
        Reached("looks at the Crooked Orchard", 25);

        player.Get<UserDataManager>().ReceiveExp(1000);
        player.Until([&] { return player.Sees("PlayerLevelUpPopupView"); }, 3);
        player.Wait(1);
        Reached("sees his new level", 20);
        player.Get<ScreenManager>().GoBack();
        player.Wait(1);
        player.Tap("BtnInventory");
        player.Tap("btnUnlockSlot");
        player.Wait(0.5f);
        Reached("makes more room in his pack", 20);
        player.Tap("inventoryUnlockBackpackChooseView/btnClose");
        player.Tap("btnBack");
        player.Wait(0.5f);

        player.World().Edit<StatHashMap>(player.Hero()).SetStatValue(StatName::Health, 0);

        player.Tap("quickSurrender");
        player.Wait(2);
        if (Length(player.Place() - home) > 5) throw Error("He wakes {0} m from home", Length(player.Place() - home));
        Reached("wakes by the fire again", 5);
    }
};

} // namespace

int main(int count, char** arguments) {
    Journey journey;
    if (count > 1) journey.pictures = arguments[1];
    try {
        journey.FirstSteps();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return Log::ErrorCount() ? 1 : 0;
}
