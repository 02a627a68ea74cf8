/*
 * Runs the opening story on a temporary state of the player's profile: a given hero and given
 * items replace what is there, and at the end both are cleared in favour of the default character.
 * IsNext decides whether the story is due, the game mode calls Begin when its scene has loaded,
 * and Finish undoes the story. The saved flag IsUnderWay links them: Begin sets it, IsNext uses it
 * to resume after an interruption, and Finish does nothing without it.
 */
#include "Game/Play/Story/OpeningStory.h"

#include "Engine/Base/Log.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/TaskModule/Steps.h"
#include "Foundation/TutorialSystem/TutorialBlueprint.h"
#include "Game/Play/Bosses/Components.h"
#include "Game/Play/Story/StoryScreen.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

SAVED_RECORD(OpeningStoryData)

// ---- Profile

bool OpeningStory::IsNext() {
    if (common.IsMainStoryFTUEFinished()) return false;
    // All three must hold: a player of level 1 who has reached the town is not new. A story under
    // way counts even if they no longer hold.
    const bool isNew = common.IsStartPosition() && user.PlayerLevelValue() <= 1 && !user.IsReachedTown();
    if (TutorialBlueprint::EnableFTUE() && (isNew || IsUnderWay())) return true;
    Finish(); // if the story was disabled while it was under way
    common.SetCompleteMainStoryFTUE();
    return false;
}

// Clears defeated enemies, discovered places and used spawners.
void OpeningStory::ForgetWorld() {
    common.Clear();
    common.SaveDefaultPosition(false);
    common.Data->UsedFtuePoiSpawner.clear();
    common.Data->SpawnerIdToStartTime.clear();
}

// Wipes the inventory and the backpack, so it must run only when IsNext has allowed the story.
// After an interruption it runs again and starts from the same state.
void OpeningStory::Begin() {
    Data->IsUnderWay = true;
    ForgetWorld();
    // Applies to the character selected so far, and therefore comes before SelectCharacter.
    user.ClearPreset(user.GetSelectedCharacterId(), 0);
    inventory.RemoveAll();
    user.AddCharacter(params.MainStoryCharacterId);
    user.SelectCharacter(params.MainStoryCharacterId);
    user.ClearAllBackPack();
    for (const auto& [blueprintId, rarity] : params.MainStoryItem) {
        // Caught for each item, so that one unknown or oversized item doesn't cost the player the
        // remaining ones.
        try {
            GiveItem(blueprintId, rarity);
        } catch (const std::exception& error) {
            Log::Error("The story goes on without {0}: {1}", blueprintId, error.what());
        }
    }
}

// Puts an item into the first free cells of the backpack, locked ones included.
void OpeningStory::GiveItem(const std::string& blueprintId, Rarity rarity) {
    const ItemRecord& record = inventory.GetItemRecord(blueprintId);
    // A cell is free if no item of the current preset covers its index. Items placed earlier by
    // Begin count too, so the order of MainStoryItem affects the layout.
    const auto isFree = [&](const BackPackCellData& cell) {
        return std::ranges::none_of(user.GetCurrentPreset(), [&](const auto& other) {
            const auto& taken = other.second.OverLayItemSlots->GetList;
            return std::ranges::find(taken, cell.Index, &BackPackCellData::Index) != taken.end();
        });
    };
    for (const int cell : params.StarterBackPackSize) {
        ItemOverlay place = LayOutItem(record, cell, ItemRotation::Up, params.BackpackMaximumSize);
        // Every covered cell has to be free: an item over cells 3 and 4 is refused if 4 is taken,
        // and the next starting cell is tried. The item is never rotated.
        if (!std::ranges::all_of(place.Item.GetList, isFree)) continue;
        const std::string id = NewGuid();
        // Storage, equipped state and preset share one id. Nothing is stored before a place is
        // found, so the failure below leaves no stray item.
        inventory.AddItemToStorage(id, blueprintId, 1, 1, rarity, "", false, true);
        inventory.ChangeItemEquipState(id, true);
        user.AddItemToPreset(id,
                             {id, blueprintId, ItemRotation::Up, cell, std::move(place.Item), std::move(place.Bonus)});
        return;
    }
    throw Error("it has no room");
}

void OpeningStory::Finish() {
    // Clears the flag while reading it, so a second call can't wipe the profile that the player
    // has by then.
    if (!std::exchange(Data->IsUnderWay, false)) return;
    common.SetCompleteMainStoryFTUE();
    ForgetWorld();
    user.ClearAllBackPack();
    inventory.ClearAllItems();
    // Must precede InitNewBackpack, which is given the id of the selected character.
    user.SelectCharacter(params.DefaultCharacter);
    user.InitNewBackpack(user.GetSelectedCharacterId());
    user.PlayerPower() = 0; // of the story's hero; counted anew when the next world begins
    // Saved last, so that the profile is written with all changes above.
    common.SaveCurrentProfile();
}

void OpeningStory::FinishAndGoHome(SceneDirector& director) {
    if (!IsUnderWay()) return; // already leaving
    Finish();
    director.LoadSingleSceneAsync("1.MainScene").Forget();
}

// ---- Start

void MainStoryFtueInitializeWayfarGameMode::OnFinishLoadingNewScene() {
    // Precedes the base implementation, so that it runs with the story's hero and backpack already
    // in the profile.
    story.Begin();
    InitializeWayfarGameMode::OnFinishLoadingNewScene();
}

Task<> MainStoryFtueInitializeWayfarGameMode::PreloadAllAssets() {
    screens.GetScreen<MainStoryFTUEScreenPresenter>();
    return {};
}

Task<> MainStoryFtueInitializeWayfarGameMode::OpenScreenPlay() {
    // Tag and drop setting are in place before the screen is awaited, since play may go on in the
    // meantime.
    InitPlay();
    co_await screens.OpenScreen<MainStoryFTUEScreenPresenter>();
}

// Enemies drop nothing: the player would keep it after the story.
void MainStoryFtueInitializeWayfarGameMode::InitPlay() {
    World& world = *worlds.WorldInstance();
    // The tag marks this world as the story's: the boss system requires it, and
    // MainStoryPlayerDeath looks for it together with DeathTag.
    world.Add(world.Single<Present<CharacterTag>>(), MainStoryPlayerTag{});
    world.EditSingle<TravelStateData>().DisableEnemyDrop = true;
}

namespace {

struct MainStoryBossTag {}; // for debugging

struct InitMainStoryBossSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnCreate() override { Require<MainStoryPlayerTag>(); }
    void OnUpdate() override {
        ForEach<With<BossTag>, Without<MainStoryBossTag>>([&](Entity boss) { world.Add(boss, MainStoryBossTag{}); });
    }
};

// Fires PlayerDeathOnMainStorySignal once. Last in its group, so that the boss fight's clean-up sees the death first.
class MainStoryPlayerDeath final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>.Last();

    explicit MainStoryPlayerDeath(SignalBus& signals) : signals(signals) {}
    void OnUpdate() override {
        // The dead hero may keep DeathTag over many updates; isTold limits this to one signal for
        // the life of the system.
        if (isTold || !world.Any<With<MainStoryPlayerTag, DeathTag>>()) return;
        isTold = true;
        signals.Fire(PlayerDeathOnMainStorySignal{});
    }

private:
    SignalBus& signals;
    bool isTold = false;
};

// Step that finishes the story. Has no effect outside the story.
struct CompleteMainStoryFTUETag {
    REFLECT(CompleteMainStoryFTUETag)
};

class CompleteMainStoryFTUESystem final : public System {
public:
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    CompleteMainStoryFTUESystem(OpeningStory& story, SceneDirector& director) : story(story), director(director) {}
    void OnUpdate() override {
        ForEach<With<CompleteMainStoryFTUETag, TaskIndex, ActivatedState>, Without<CompletedState>>([&](Entity task) {
            story.FinishAndGoHome(director);
            // Happens outside the story too, where the call above returns at once. Without the
            // transition the step would match again at the next update.
            EntitiesStateMachineHelper::TransitionToState<CompletedState>(world, task);
        });
    }

private:
    OpeningStory& story;
    SceneDirector& director;
};

} // namespace

void InstallOpeningStory(Container& project) {
    project.Bind<OpeningStory>().NonLazy();
    RegisterStoryScreen();
    AddTaskWord<CompleteMainStoryFTUETag, ITaskCompleteActionComponentConverter>("CompleteMainStoryFTUETag");
    project.Resolve<SystemList>().Add<InitMainStoryBossSystem, MainStoryPlayerDeath, CompleteMainStoryFTUESystem>();
}

void InstallOpeningStoryScene(Container& scene) {
    scene.Signals().Declare<PlayerDeathOnMainStorySignal>();
    scene.Bind<MainStoryFtueInitializeWayfarGameMode>().NonLazy();
}

} // namespace Game
