#pragma once
// Opening story, a playable prologue of three minutes: the new player controls his later hero, loses his weapons and wakes
// up as a beginner.
//
// The story uses the player's own profile and resets it at the end, so it starts only with an empty profile. If the game is
// closed during the story, the story starts again.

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

struct PlayerDeathOnMainStorySignal {}; // the story's hero has died

struct OpeningStoryData {
    bool IsUnderWay = false; // the profile contains the story's hero and items
    REFLECT(OpeningStoryData, IsUnderWay)
};

class OpeningStory final : public BaseDataManager<OpeningStoryData> {
public:
    OpeningStory(const MiscParam& params, UserDataManager& user, InventoryManager& inventory, UserCommonManager& common)
        : params(params), user(user), inventory(inventory), common(common) {}

    // Whether the game continues with the story after its start. If not, the story is marked as finished for good.
    bool IsNext();
    bool IsUnderWay() const { return Data->IsUnderWay; }
    void Begin();
    // Resets the profile to that of a new player.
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

// Start of the story's scene, with the story's screen in place of the main screen.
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
void InstallOpeningStoryScene(Container& scene); // for the story's scene only

} // namespace Game
