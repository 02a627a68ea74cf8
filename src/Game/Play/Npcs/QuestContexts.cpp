/*
 * Carries out three quest actions: demanding assets, showing a dialog and removing an NPC or POI.
 * Each handler names its action in Type and receives the data in ProcessInternal. Only the demands
 * leave state behind: they are kept by NPC id until the popup's callback erases them, and the NPC
 * reads them through IsWaiting and Ask.
 */
#include "Game/Play/Npcs/QuestContexts.h"

#include "Engine/Async/Loop.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/Play/Npcs/Npc.h"
#include "Game/Screens/Dialog/DialogPopup.h"
#include "Game/Screens/SwapItem/AssetPopups.h"
#include "Game/World/POIModule/Components.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

Task<> ProvideAssetsQuestContext::ProcessInternal(ProvideAssetsQuestActionData data) {
    // Copied first, because the next line moves the data away. The demand is stored before any
    // waiting, so the NPC counts as waiting at once; a newer demand of the same NPC replaces the
    // old one.
    const std::string who = data.PoiId;
    demands[who] = std::move(data);
    co_await NextFrame(); // the same task may open a dialog first
    co_await Until([this] { return !dynamic_cast<DialogPopupPresenter*>(screens.CurrentActiveScreen.Get().get()); });
    // The demand may have been met or cleared while this coroutine waited, and Ask needs an
    // existing one.
    if (IsWaiting(who)) Ask(who);
}

void ProvideAssetsQuestContext::Ask(const std::string& npcId) {
    // Throws for an NPC without a demand, so callers check IsWaiting first.
    const auto& demand = demands.at(npcId);
    // The callback holds its own copy of the id, since it runs after this call has returned.
    screens
        .OpenScreen<ProvidePopupPresenter>(
            ProvidePopupModel{demand.DemandRecords, demand.RewardMultiplier, [this, npcId] { demands.erase(npcId); }})
        .Forget();
}

namespace {

struct ShowDialogActionData {
    std::string Description, Speaker; // see DialogPopupModel
    REFLECT(ShowDialogActionData, Description, Speaker)
};
class ShowDialogContext final : public ActionHandler<ShowDialogActionData> {
public:
    explicit ShowDialogContext(ScreenManager& screens) : screens(screens) {}
    std::string_view Type() const override { return "ShowDialog"; }
    Task<> ProcessInternal(ShowDialogActionData data) override {
        // Not awaited, so the action ends while the dialog is still open. That is why
        // ProvideAssets waits for the dialog itself.
        screens.OpenScreen<DialogPopupPresenter>(DialogPopupModel{data.Description, data.Speaker}).Forget();
        return {};
    }

private:
    ScreenManager& screens;
};

struct RemoveNpcActionData {
    std::string POIId; // a POI or an NPC
    REFLECT(RemoveNpcActionData, POIId)
};
// Hides an NPC or POI, and removes it as an obstacle.
struct RemoveNpcContext final : ActionHandler<RemoveNpcActionData> {
    std::string_view Type() const override { return "RemoveNPC"; }
    Task<> ProcessInternal(RemoveNpcActionData data) override {
        if (World* world = DefaultWorld()) {
            // The id may belong to either kind, so both are searched, and every match is removed.
            world->ForEach([&](Entity who, const PoiCommonComponent& place) {
                if (place.Id == Name(data.POIId)) Remove(*world, who);
            });
            world->ForEach([&](Entity who, const NPCComponent& person) {
                if (person.NpcId == Name(data.POIId)) Remove(*world, who);
            });
        }
        return {};
    }

private:
    // The entity itself stays, with its quests; only its view and its agent components go.
    static void Remove(World& world, Entity who) {
        const auto* view = world.Find<GameObjectHybridLink>(who);
        // An entity may have no link, or one without an object; then there is nothing to hide.
        if (view && view->Value) view->Value->SetActive(false);
        world.Remove<AgentCollider>(who);
        world.Remove<AgentShape>(who);
        world.Remove<AgentSeparation>(who);
    }
};

} // namespace

void InstallNpcs(Container& project) {
    // NPC takes ProvideAssetsQuestContext in OnConstructed, so it has to be bound before the first
    // NPC is built.
    InjectionUtils::BindAll<IActionHandle, ProvideAssetsQuestContext, RemoveNpcContext, ShowDialogContext>(project);
    RegisterNpcs();
}

} // namespace Game
