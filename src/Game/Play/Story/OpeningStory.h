#pragma once
// The opening story: a new player is for three minutes who he will be one day, on the Long Road, with three great
// weapons. He loses them and wakes by Nan's fire.
//
// Its hero is the player's own, in a profile that has nothing yet. So the story begins only there, and whoever has played
// before never sees it; when it ends, the profile is a new one again. Closed in the middle, it begins anew.

#include "Engine/Inject/Container.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Play/Main/InitializeWayfarGameMode.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Kit {
class SceneDirector;
}

namespace Game {

class InventoryManager;
class UserCommonManager;
class UserDataManager;

struct PlayerDeathOnMainStorySignal {}; // the hero of the story has fallen

struct OpeningStoryData {
    bool IsUnderWay = false; // the profile is the story's
    REFLECT(OpeningStoryData, IsUnderWay)
};

class OpeningStory final : public BaseDataManager<OpeningStoryData> {
public:
    OpeningStory(const MiscParam& params, UserDataManager& user, InventoryManager& inventory, UserCommonManager& common)
        : params(params), user(user), inventory(inventory), common(common) {}

    // Asked when the game has started: whether it goes on with the story. If not, it never will.
    bool IsNext();
    bool IsUnderWay() const { return Data->IsUnderWay; }
    void Begin();
    // He has lost all of it, and has what every new hero has.
    void Finish();
    void FinishAndGoHome(SceneDirector& director);

private:
    void ForgetWorld();
    void GiveItem(const std::string& blueprintId, Rarity rarity);

    const MiscParam& params;
    UserDataManager& user;
    InventoryManager& inventory;
    UserCommonManager& common;
};

// Starts the story's world, and its screen in place of the one of play.
class MainStoryFtueInitializeWayfarGameMode final : public InitializeWayfarGameMode {
public:
    MainStoryFtueInitializeWayfarGameMode(ScreenManager& screens, WayfarWorldController& worlds, SignalBus& signals,
                                          GameplayDataController& gameplay, GameSoundServices& sounds,
                                          OpeningStory& story)
        : InitializeWayfarGameMode(screens, worlds, signals, gameplay, sounds), screens(screens), worlds(worlds),
          story(story) {}

protected:
    void OnFinishLoadingNewScene() override;
    Task<> PreloadAllAssets() override;
    Task<> OpenScreenPlay() override;

private:
    void InitPlay();

    ScreenManager& screens;
    WayfarWorldController& worlds;
    OpeningStory& story;
};

void InstallOpeningStory(Container& project);
void InstallOpeningStoryScene(Container& scene); // of the story alone

} // namespace Game
