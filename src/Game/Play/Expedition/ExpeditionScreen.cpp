/*
 * Runs the choice of ticket and modifiers and starts the expedition. The selection is kept as ids;
 * after a change the Show methods redraw the main area from it and the Fill methods rebuild the
 * open grid with fresh models. ShowMap comes first after a change of ticket, because it sets the
 * tier and slot count that ShowBonus, ShowSlots and FillModifiers read. Entering removes the
 * ticket from the inventory and fires ConfirmExpeditionSignal, which the entry system turns into a
 * dungeon request.
 */
#include "Game/Play/Expedition/ExpeditionScreen.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/Widgets/TextAnimation.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

namespace {
constexpr auto noMap = Texts::ExpeditionNotHaveTicket;
// Rounds to whole percents: 0.126 becomes "13%".
std::string PercentText(float share) { return Format("{0}%", std::lrint(share * 100)); }
} // namespace

void ExpeditionScreenPresenter::OnViewReady() {
    auto wire = [this](const Ref<Button>& button, auto action) { subscriptions += button->OnClick.Subscribe(action); };
    wire(View->btnChooseMap, [this] { ChooseMap(); });
    wire(View->btnChooseMapConfirm, [this] { ShowMain(); });
    wire(View->btnChooseModifierConfirm, [this] { ShowMain(); });
    wire(View->btnEnter, [this] {
        if (EnterChallenge(true)) CloseView();
    });
    wire(View->btnBack, [this] {
        // From an open chooser, back leads to the main area and keeps the selection, since taps
        // take effect at once.
        const bool isChoosing = View->chooseMapArea->IsSetActive() || View->chooseModifierArea->IsSetActive();
        isChoosing ? ShowMain() : CloseView();
    });
}

Task<> ExpeditionScreenPresenter::BindData() {
    selectedModifierIds.clear();
    selectedTicketId.clear();
    for (const auto& [id, ticket] : inventory.GetExpeditionTickets()) {
        // A ticket without its record has neither map nor route, so the first one with a record is
        // preselected.
        if (!ticket->StaticData) continue;
        selectedTicketId = id;
        break;
    }
    goldTween.Kill(true);
    xpTween.Kill(true);
    goldBonus = xpBonus = 0;
    ShowMap();
    ShowMain();
    if (selectedTicketId.empty()) toasts.ShowText(noMap);
    EventSystem::Current().IgnoreDoubleTap(); // the button that uses up the map lies where the mode was chosen
    return {};
}

// The raw pointer is valid only while the inventory keeps the ticket, so use it at once and do not
// store it.
const Ticket* ExpeditionScreenPresenter::Chosen() const {
    return inventory.GetExpeditionTicket(selectedTicketId).get();
}

ExpeditionRoute ExpeditionScreenPresenter::RouteOf(const Ticket& ticket) const {
    return ExpeditionRoute::Of(ticket.StaticData, ticket.CurrentLevel, contents);
}

// Uses up the ticket only if it leads to a valid dungeon.
bool ExpeditionScreenPresenter::EnterChallenge(bool) {
    // Shared ownership keeps the ticket readable for the signal below after it has left the
    // inventory.
    const std::shared_ptr<Ticket> ticket = inventory.GetExpeditionTicket(selectedTicketId);
    if (!ticket) return false;
    const ExpeditionRoute route = RouteOf(*ticket);
    if (!route) {
        toasts.ShowText("expedition_map_unreadable");
        return false;
    }
    inventory.RemoveExpeditionTicket(selectedTicketId);
    Join();
    Signals().Fire(ConfirmExpeditionSignal{.TicketBlueprintId = ticket->BlueprintId,
                                           .TicketLevel = ticket->CurrentLevel,
                                           .ModifierTier = route.Level->ModifierTier,
                                           .SelectedModifierIds = selectedModifierIds,
                                           .GoldBonus = goldBonus,
                                           .XpBonus = xpBonus});
    return true;
}

// ---- Selection

void ExpeditionScreenPresenter::ShowMain() {
    // Does not call ShowMap, so the ticket's details, tier and slot count must be up to date
    // already.
    View->chooseMapArea->SetActive(false);
    View->chooseModifierArea->SetActive(false);
    ShowBonus();
    ShowSlots();
}

// Draws the ticket's details and derives the tier and slots from its route. The ticket, its record
// and its route can each be missing, so they are tested separately.
void ExpeditionScreenPresenter::ShowMap() {
    const Ticket* ticket = Chosen();
    const ExpeditionMapTicketRecord* map = ticket ? ticket->StaticData : nullptr;
    const ExpeditionRoute route = ticket ? RouteOf(*ticket) : ExpeditionRoute();
    auto show = [&](const Ref<Image>& image, std::string ExpeditionMapTicketRecord::*address, Name otherwise) {
        image->Sprite = map && !(map->*address).empty() ? Name(map->*address) : otherwise;
    };
    show(View->imgMapIcon, &ExpeditionMapTicketRecord::Icon, View->defaultMapIcon);
    show(View->imgMapThumbnail, &ExpeditionMapTicketRecord::Thumbnail, View->defaultThumbnail);
    show(View->imgCreature, &ExpeditionMapTicketRecord::Creature, View->defaultCreature);
    View->imgMapThumbnail->Owner().SetActive(map);
    View->imgCreature->Owner().SetActive(map);
    View->imgMapPreview->SetActive(!map);
    Localize(View->txtMapName, DefaultTable, map ? map->Name : Texts::ExpeditionChooseMapTicket);
    Localize(View->txtMapLevel, DefaultTable, Texts::ProfileLevel, map ? std::to_string(ticket->CurrentLevel) : "?");
    BindRewardList(route ? pools.SampleAllMaxValues(route.Level->RewardPoolId) : AssetList());
    modifierTier = route ? std::max(route.Level->ModifierTier, 1) : 1;
    // The limit is raised to 1 before the cast, since a negative number would turn into a huge
    // size_t. Without a route there are no slots at all.
    modifierSlots = route ? static_cast<size_t>(std::max(route.Level->MaxModifierSlots, 1)) : 0;
    // Keeps the earliest choices: with three chosen and two slots, the third is dropped.
    if (selectedModifierIds.size() > modifierSlots) selectedModifierIds.resize(modifierSlots);
    // A record is enough to enable the button; EnterChallenge still refuses a ticket without a
    // route and explains it with a toast.
    View->btnEnter->Interactable = map;
}

void ExpeditionScreenPresenter::ShowBonus() {
    float gold = 0, xp = 0;
    for (const std::string& id : selectedModifierIds) {
        // Modifiers without a row in this tier add nothing. Two with 0.1 and 0.05 gold give 0.15,
        // shown as "+15%".
        if (const auto* tier = FindTier(modifiers.TryGetValue(id), modifierTier)) {
            gold += tier->GoldBonusPercent;
            xp += tier->XpBonusPercent;
        }
    }
    auto write = [](float share) { return "+" + PercentText(share); };
    TextAnimation::AnimateValue(goldTween, View->txtGoldBonusValue, goldBonus, gold, write, true);
    TextAnimation::AnimateValue(xpTween, View->txtXpBonusValue, xpBonus, xp, write, true);
}

void ExpeditionScreenPresenter::ShowSlots() {
    for (const Ref<ModifierSlotView>& slot : std::exchange(slots, {})) Recycle(*slot);
    for (size_t i = 0; i < modifierSlots; ++i) {
        ModifierSlotView& slot = Spawn(*View->modifierSlotTemplate, View->modifierSlotsContainer.Get());
        slots.push_back(slot);
        slot.Owner().SetActive(true);
        const auto* promise = i < selectedModifierIds.size() ? modifiers.TryGetValue(selectedModifierIds[i]) : nullptr;
        slot.imgIconPlus->SetActive(!promise);
        slot.imgIconModifier->Owner().SetActive(promise);
        if (promise) slot.imgIconModifier->Sprite = promise->Icon;
        // Views are reused, so the handler is replaced; adding one each time would run
        // ChooseModifiers several times per tap.
        slot.btnSlot->OnClick.Replace([this] { ChooseModifiers(); });
    }
    const std::string count = Format("({0}/{1})", selectedModifierIds.size(), modifierSlots);
    Localize(View->txtModifiersLabel, DefaultTable, Texts::ExpeditionChooseModifier, count);
    Localize(View->txtBonusTitle, DefaultTable, Texts::ExpeditionBonus, count);
}

// ---- Map tickets

void ExpeditionScreenPresenter::ChooseMap() {
    // Filled first because the check below reads the adapter's models; with no usable ticket the
    // area is not opened.
    FillMaps();
    if (View->mapGridAdapter->Models().empty()) return toasts.ShowText(noMap);
    View->chooseModifierArea->SetActive(false);
    View->chooseMapArea->SetActive(true);
}

void ExpeditionScreenPresenter::FillMaps() {
    std::vector<ExpeditionMapTicketModel> maps;
    std::map<std::pair<std::string, int>, size_t> heaps; // index in `maps`, by kind and level
    for (const auto& [id, ticket] : inventory.GetExpeditionTickets()) {
        if (!ticket->StaticData) continue;
        // maps.size() is the index the next model will get, so a new stack must be pushed before
        // the index is used. Tickets A, A and B of one level give the indices 0, 0 and 1, with
        // counts 2 and 1.
        auto [heap, isNew] = heaps.try_emplace({ticket->BlueprintId, ticket->CurrentLevel}, maps.size());
        if (isNew) {
            const ExpeditionRoute route = RouteOf(*ticket);
            maps.push_back({.Id = id,
                            .Icon = ticket->StaticData->Icon,
                            .Level = ticket->CurrentLevel,
                            .Rarity = route ? route.Level->StartTicketRarity : Rarity::Common,
                            .OnClicked = [this](const std::string& ticketId) { OnMapTicketClicked(ticketId); }});
        }
        ++maps[heap->second].Count;
        // Or-ed, so one selected ticket marks the whole stack, whichever of them it is.
        maps[heap->second].IsSelected |= id == selectedTicketId;
    }
    View->mapGridAdapter->InitItemAdapter(std::move(maps));
}

// A second tap deselects the ticket, and all modifiers with it.
void ExpeditionScreenPresenter::OnMapTicketClicked(const std::string& ticketId) {
    if (ticketId == selectedTicketId) {
        selectedTicketId.clear();
        selectedModifierIds.clear();
    } else {
        selectedTicketId = ticketId;
    }
    // A switch to another ticket keeps the modifiers that still fit in its slots, as ShowMap only
    // trims the list.
    ShowMap();
    ShowBonus();
    ShowSlots();
    FillMaps();
}

// ---- Modifiers

void ExpeditionScreenPresenter::ChooseModifiers() {
    FillModifiers();
    View->chooseMapArea->SetActive(false);
    View->chooseModifierArea->SetActive(true);
}

void ExpeditionScreenPresenter::FillModifiers() {
    std::vector<ExpeditionModifierItemModel> promises;
    for (const auto& [id, modifier] : modifiers) {
        const auto* tier = FindTier(&modifier, modifierTier);
        if (!tier) continue;
        promises.push_back({.Id = id,
                            .Name = modifier.Name,
                            .Icon = modifier.Icon,
                            .Value = PercentText(tier->Value),
                            .IsSelected = std::ranges::count(selectedModifierIds, id) > 0,
                            .OnClicked = [this](const std::string& promise) { OnModifierItemClicked(promise); }});
    }
    View->modifierGridAdapter->InitItemAdapter(std::move(promises));
}

void ExpeditionScreenPresenter::OnModifierItemClicked(const std::string& modifierId) {
    // std::erase returns how many it removed, so 0 means the modifier was not selected and is to
    // be added. With two of two slots taken, a third tap changes nothing until one is deselected.
    if (std::erase(selectedModifierIds, modifierId) == 0) {
        if (selectedModifierIds.size() >= modifierSlots) return;
        selectedModifierIds.push_back(modifierId);
    }
    ShowBonus();
    ShowSlots();
    FillModifiers();
}

void InstallExpedition(Container& project) {
    RegisterComponents<ExpeditionMapTicketGridAdapter, ExpeditionMapTicketView, ExpeditionModifierGridAdapter,
                       ExpeditionModifierItemView, ExpeditionScreenView, ModifierSlotView>();
    RegisterGameModeScreen<ExpeditionScreenPresenter>();
    // The signal is declared before the systems are added, one of which subscribes to it.
    project.DeclareSignal<ConfirmExpeditionSignal>();
    SystemList& systems = project.Resolve<SystemList>();
    RegisterEnemyModifiers(systems);
    RegisterExpeditionEntry(systems);
    RegisterExpeditionLock(systems);
}

} // namespace Game
