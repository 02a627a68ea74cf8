// The first hours of a new player, played through. Prints when each step was reached, beside the minute at which it is
// meant to be; ends with code 1 when one is not reached.

#include "Journey/Player.h"

#include "Engine/Base/Log.h"
#include "Game/UserData/UserDataManager.h"

#include <cstdio>

namespace {

using namespace Game;

struct Journey {
    Player player{"/tmp/wayfar-journey"};
    std::string pictures; // a folder, or none
    int step = 0;

    void Reached(const char* what, float minute) {
        std::printf("%5.1f min  (%4.1f)  level %d  %s\n", player.Minutes(), minute,
                    player.Get<UserDataManager>().PlayerLevelValue(), what);
        if (!pictures.empty()) player.Picture(Format("{0}/{1}.png", pictures, ++step));
    }

    void FirstSteps() {
        player.Start();
        Reached("wakes by the fire", 0);
        player.Tap("BtnInventory");
        player.Wait(1);
        Reached("looks into the pack", 0.5f);
        player.Tap("btnBack");
        player.WalkTo({0, 0, -20});
        Reached("walks over the bridge", 1);
        player.Wait(5);
        Reached("meets the first Puddles", 2);
        if (!player.Until([&] { return player.Get<UserDataManager>().GetCurrentExp() > 0; }, 60))
            throw Error("Nobody falls by his sword");
        player.Wait(1.5f);
        Reached("fells the first of them", 2.5f);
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
