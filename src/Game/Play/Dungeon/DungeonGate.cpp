/*
 * Provides the places around dungeons: the gate, its button, and the captive held behind a boss.
 * The factories recognise a place by its id and build its entity, and the gate's factory stores
 * the table row in DungeonGateConfig. DungeonKey later reads that config and the optional
 * CoolDownComponent from its entity, to show the time left and the possible rewards. The two
 * install functions at the end divide the setup between the project and the scene.
 */
#include "Game/Play/Dungeon/DungeonGate.h"

#include "Engine/Base/Clock.h"
#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Dungeon/DungeonScreen.h"
#include "Game/Play/Dungeon/Rooms.h"
#include "Game/Play/Dungeon/Run.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Screens/SwapItem/AssetPopups.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"

namespace Game {

// Stores pointers it does not own. OnInteract uses them unchecked, so this has to run first.
void DungeonKey::OnConstructed(ScreenManager& screens, PoolSampler& pools) {
    this->screens = &screens;
    this->pools = &pools;
}

void DungeonKey::OnEnterFocus() {
    // Differs from the 0 of a ready gate, so the OnStayFocus call below fills in the button anew.
    // That happens before the base class handles the focus.
    shown = -1;
    OnStayFocus();
    InteractHandler::OnEnterFocus();
}

void DungeonKey::OnStayFocus() {
    const auto* rest = world->Find<CoolDownComponent>(entity);
    // Rounds up, so 0.2 seconds left still shows as 1 and the gate does not look ready too early.
    // A gate without a CoolDownComponent counts as 0, which means ready.
    const int64_t left = rest ? std::lrint(std::ceil(rest->SecondsLeft(Clock::UtcNow().Ticks))) : 0;
    // Text and image are touched only when the whole second changes, not on every call.
    if (std::exchange(shown, left) == left) return;
    buttonView->UpdateText(left > 0 ? FormatNumberHelper::ConvertSecondToTime(static_cast<double>(left), true)
                                    : StringTables::Find(DefaultTable, Texts::DungeonKeyReady));
    buttonView->UpdateButtonImage(left > 0 ? "Sign/wait" : "Sign/open");
}

// Shows what the gate's reward pool can give; it grants nothing and does not enter the dungeon.
void DungeonKey::OnInteract() {
    ShowPossibleDropPopupModel drops;
    for (auto& thing : pools->SampleAllMaxValues(world->Get<DungeonGateConfig>(entity).RewardPoolId.ToString())) {
        // An asset that occurs several times in the pool is listed once, by its first entry. The
        // copy gets an amount of 1 in place of the sampled one.
        const bool isListed = std::ranges::any_of(drops.PossibleDropList,
                                                  [&](const auto& other) { return other->AssetId == thing->AssetId; });
        if (!isListed) drops.PossibleDropList.push_back(std::make_shared<Asset>(thing->AssetId, 1.f, thing->AssetType));
    }
    // An empty pool opens no popup.
    if (!drops.PossibleDropList.empty()) screens->OpenScreen<ShowPossibleDropPopupPresenter>(drops).Forget();
}

namespace {

// Builds the gate for ids found in the dungeon table. CreateEntity looks up the row without a
// check, so it relies on CanHandle having accepted the id.
class DungeonPOIEntityFactory final : public IPOIElementEntityFactory {
public:
    explicit DungeonPOIEntityFactory(const DungeonBlueprint& dungeons) : dungeons(dungeons) {}
    bool CanHandle(const std::string& id) const override { return dungeons.ContainsKey(id); }
    int Priority() const override { return 200; }
    Entity CreateEntity(World& world, const ElementInfoBuffer& element, const CommonSpawnerData&, Name) override {
        const DungeonRecord& row = dungeons.GetDataById(element.Id.ToString());
        const Entity gate = CreatePlaced(world);
        world.Add(gate, TagComponent{"Dungeon"}, TemplateTag{},
                  DungeonGateConfig{row.Id, row.DungeonSceneId, row.RewardPool, row.DungeonRoomBlueprintId, row.GateId,
                                    row.RandomGate, row.TriggerTime},
                  DungeonGateProgress{}, ReadyCheckEnterDungeon{});
        // The hero trigger is a sphere of radius 3 around the gate, independent of the row's
        // AgentRadius used for the body.
        AddHeroTrigger(world, gate, PhysicsCollider::Sphere({}, 3));
        AgentNavigationUtils::SetupAgentBody(world, gate, row.AgentRadius);
        AddViewAssetPathComponent(world, gate, row.ModelAssetPath, true);
        world.AddSwitched(gate, ActivedPOIComponent{}, true);
        // Added only to gates that have a cooldown; DungeonKey treats its absence as ready.
        if (row.HasCoolDown) world.Add(gate, CoolDownComponent{.CoolDownTime = row.CoolDownTime});
        return gate;
    }

private:
    const DungeonBlueprint& dungeons;
};

// A worker held behind a boss: a place of type "captive". It has no trigger and is no enemy, so it is never hit and never
// keeps a door locked. RoomClearing.cpp frees it.
class CaptivePOIEntityFactory final : public IPOIElementEntityFactory {
public:
    explicit CaptivePOIEntityFactory(const MapEventPoiBlueprint& places) : places(places) {}
    bool CanHandle(const std::string& id) const override {
        const auto* row = places.TryGetValue(id);
        // The id must exist and be of this type, so other places in the same table are left to
        // other factories.
        return row && row->Type == "captive";
    }
    int Priority() const override { return 350; } // before the factory of all other places
    Entity CreateEntity(World& world, const ElementInfoBuffer& element, const CommonSpawnerData&, Name) override {
        const Entity captive = CreatePlaced(world);
        world.Add(captive, TemplateTag{}, ResecureWorkerTag{});
        // This lookup has no fallback; CanHandle has already found the row.
        AddViewAssetPathComponent(world, captive, places.GetDataById(element.Id.ToString()).ModelAssetPath, true);
        return captive;
    }

private:
    const MapEventPoiBlueprint& places;
};

} // namespace

// Registers what lasts for the whole project. The container must already be able to resolve
// SystemList.
void InstallDungeon(Container& project) {
    RegisterComponents<DungeonKey>();
    RegisterDungeonScreen();
    RegisterRoomAuthoring();
    auto& systems = project.Resolve<SystemList>();
    RegisterEntering(systems);
    RegisterExit(systems);
    RegisterGateTrigger(systems);
    RegisterPortalLocks(systems);
    RegisterPortalSetup(systems);
    RegisterPortalTravel(systems);
    RegisterRoomClearing(systems);
    RegisterRoomEnemies(systems);
    RegisterRoomPointers(systems);
    RegisterRoomSpawners(systems);
}

// The factories are bound under their interface as well as their own type, so code that asks for
// IPOIElementEntityFactory can find both.
void InstallDungeonScene(Container& scene) {
    scene.BindInterfacesAndSelf<CaptivePOIEntityFactory, IPOIElementEntityFactory>();
    scene.BindInterfacesAndSelf<DungeonPOIEntityFactory, IPOIElementEntityFactory>();
    scene.Bind<DungeonScreenServices>();
}

} // namespace Game
