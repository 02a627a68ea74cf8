#pragma once
// The signs over the town's plots. A tap opens what can be done there; when produce waits, it collects that first.

#include "Engine/UI/Text.h"
#include "Game/WayfarWorld/BaseBuilding/Model/ResourceGeneratorManager.h"
#include "Game/WayfarWorld/BaseBuilding/Systems/Components.h"
#include "Game/WayfarWorld/InteractivePoint/InteractiveButton.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class ToastMessageService;

class BaseBuildingInteractHandler : public InteractHandler {
public:
    REFLECT(BaseBuildingInteractHandler)

    void OnConstructed(TownManager& towns, ResourceGeneratorManager& production, ScreenManager& screens,
                       ToastMessageService& toasts);
    void Awake() override;
    void Update() override;
    void AfterBind() override { nextLook = 0; }
    void OnInteract() override;

protected:
    bool BindEntityInternal(World& world, Entity entity) override;
    virtual void Refresh(); // now and then
    BuildingSlot* Plot() const { return towns->GetBuildingSlotFromTown(plot.Id.ToString(), plot.Index); }
    void OpenPopup();

    TownManager* towns = nullptr;
    ResourceGeneratorManager* production = nullptr;
    ScreenManager* screens = nullptr;
    ToastMessageService* toasts = nullptr;
    InteractionButtonSlotComponent plot;

private:
    bool isProduceWaiting = false, isFromAbove = false;
    double nextLook = 0;
};

// While a house grows: the time that is left, for everybody to see.
class InBuild final : public BaseBuildingInteractHandler {
public:
    Ref<Text> timeToFinish;
    REFLECT_DERIVED(InBuild, BaseBuildingInteractHandler, timeToFinish)

    void AfterBind() override;
    void OnExitFocus() override {}
    void OnInteract() override { OpenPopup(); }

private:
    void Refresh() override;
};

void InstallBuildingPopups(Container& project);

} // namespace Game
