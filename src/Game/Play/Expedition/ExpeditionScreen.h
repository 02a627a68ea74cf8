/*
 * Declares the screen's view, a set of references to its widgets, and the presenter that drives
 * it. The selected ids are the source of what is shown, and the tier and slot count are derived
 * from the ticket. Those derived fields are shared by the methods that draw bonuses, slots and the
 * modifier grid, so they must be renewed whenever the ticket changes.
 */
#pragma once
// Entry screen of expeditions: choice of a map ticket and of modifiers, and their bonuses. Starting a run uses up the
// ticket.

#include "Engine/Animation/Tween.h"
#include "Game/Play/Expedition/ExpeditionCells.h"
#include "Game/Play/Expedition/ExpeditionEntry.h"
#include "Game/Play/GameModes/GameModeScreens.h"

namespace Game {

class InventoryManager;
class PoolSampler;
class ToastMessageService;
struct Ticket;

class ExpeditionScreenView final : public BaseGameModeScreenView {
public:
    Ref<Object> mainArea, chooseMapArea, chooseModifierArea; // at most one of the other two covers the main area
    Ref<ExpeditionMapTicketGridAdapter> mapGridAdapter;
    Ref<ExpeditionModifierGridAdapter> modifierGridAdapter;
    Ref<Button> btnChooseMap, btnChooseMapConfirm, btnChooseModifierConfirm, btnEnter, btnBack;
    Ref<Image> imgMapIcon, imgMapThumbnail, imgCreature;
    Ref<Object> imgMapPreview; // shown while no ticket is selected
    // Used when no ticket is selected or the map has no picture of its own.
    Name defaultMapIcon, defaultThumbnail, defaultCreature;
    Ref<Text> txtMapName, txtMapLevel, txtModifiersLabel, txtBonusTitle, txtGoldBonusValue, txtXpBonusValue;
    // ShowSlots spawns one view per slot from this into the container below and makes it active.
    Ref<ModifierSlotView> modifierSlotTemplate;
    Ref<Object> modifierSlotsContainer;
    REFLECT_DERIVED(ExpeditionScreenView, BaseGameModeScreenView, mainArea, chooseMapArea, chooseModifierArea,
                    mapGridAdapter, modifierGridAdapter, btnChooseMap, btnChooseMapConfirm, btnChooseModifierConfirm,
                    btnEnter, btnBack, imgMapIcon, imgMapThumbnail, imgCreature, imgMapPreview, defaultMapIcon,
                    defaultThumbnail, defaultCreature, txtMapName, txtMapLevel, txtModifiersLabel, txtBonusTitle,
                    txtGoldBonusValue, txtXpBonusValue, modifierSlotTemplate, modifierSlotsContainer)
};

class ExpeditionScreenPresenter final
    : public BaseGameModeScreenPresenter<ExpeditionScreenView, EGameMode::Expedition> {
public:
    // The blueprints and services are kept as references, so they must outlive the presenter.
    ExpeditionScreenPresenter(const GameModeServices& services, const ExpeditionContentBlueprint& contents,
                              const ExpeditionModifierBlueprint& modifiers, InventoryManager& inventory,
                              PoolSampler& pools, ToastMessageService& toasts)
        : BaseGameModeScreenPresenter(services), contents(contents), modifiers(modifiers), inventory(inventory),
          pools(pools), toasts(toasts) {}
    void OnViewReady() override;
    Task<> BindData() override;
    std::shared_ptr<IScreenModel> CreatePausePopupModel(const OpenDungeonPauseSignal& pause) override {
        return CreateExitQuestion(pause, "dungeon_exit_note_map");
    }

private:
    // This implementation ignores the argument. It returns true only after the ticket was removed
    // and the signal fired, and the enter button then closes the screen.
    bool EnterChallenge(bool isFirstTime) override;
    void OnRunCompleted() override {} // there is no key to refund

    const Ticket* Chosen() const; // null when no ticket is selected
    ExpeditionRoute RouteOf(const Ticket& ticket) const;

    void ShowMain();
    void ShowMap();
    void ShowBonus();
    void ShowSlots();

    void ChooseMap();
    void FillMaps();
    void OnMapTicketClicked(const std::string& ticketId);

    void ChooseModifiers();
    void FillModifiers();
    void OnModifierItemClicked(const std::string& modifierId);

    const ExpeditionContentBlueprint& contents;
    const ExpeditionModifierBlueprint& modifiers;
    InventoryManager& inventory;
    PoolSampler& pools;
    ToastMessageService& toasts;

    // Empty while none is selected. After a tap it is the id of the first ticket in the tapped
    // stack.
    std::string selectedTicketId;
    // ShowMap trims the list and OnModifierItemClicked refuses more, so it does not outgrow
    // modifierSlots.
    std::vector<std::string> selectedModifierIds; // in the order of choice
    int modifierTier = 1;                         // of the selected ticket
    // 0 without a valid route, otherwise at least 1.
    size_t modifierSlots = 0;
    float goldBonus = 0, xpBonus = 0; // displayed values
    Tween goldTween, xpTween;
    // Views now on screen, in slot order; ShowSlots recycles them before it spawns new ones.
    std::vector<Ref<ModifierSlotView>> slots;
};

void InstallExpedition(Container& project);

} // namespace Game
