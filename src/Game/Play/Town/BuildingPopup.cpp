/*
 * Builds the popup of one building slot as a list of rows with up to two buttons each. Show looks
 * up the slot and makes all rows anew: offers for an open slot, the countdown and speed-ups for a
 * site, or producers, salvage and upgrade for a finished building. It runs on opening, once a
 * second, and after most taps, so rows hold no state of their own. A button is described by a Deed
 * with label, permission and action, which BuildingRowPresenter connects. Actions keep ids and
 * look things up again, since the town may change between drawing and tap.
 */
#include "Game/Play/Town/BuildingPopup.h"

#include "Engine/Async/Loop.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {

// The key is also the fallback, so a missing text shows up as its key.
template<class... Args> std::string Say(std::string_view key, const Args&... args) {
    return LocalizationHelper::GetLocalizedStringWithFallback(StaticValue::DefaultTable, key, key, args...);
}
// A time that has just run out reads as zero until the next state arrives.
std::string Span(double seconds) { return FormatNumberHelper::ToTimeString(TimeSpan::Seconds(std::max(0.0, seconds))); }

} // namespace

// ---- A row

void BuildingRowPresenter::BindData(const BuildingRowModel& model) {
    View->Owner().Name = model.Id;
    View->imgIcon->Sprite = model.Icon;
    View->txtTitle->Value = model.Title;
    View->txtDetail->Value = model.Detail;
    // The words have the room of a worker whom nobody can send.
    for (Text* words : {View->txtTitle.Get(), View->txtDetail.Get()}) {
        // The right edge lies 280 units inside without a worker button and 410 with one. Both
        // cases are set so that a reused row doesn't keep the other width. The upper offset is
        // left as it is.
        RectTransform& room = words->Transform();
        room.SetOffsets(room.OffsetMin(), {model.Worker.Label.empty() ? -280.f : -410.f, room.OffsetMax().y});
    }
    Bind(*View->btnMain, *View->txtMain, model.Main);
    Bind(*View->btnWorker, *View->txtWorker, model.Worker);
}

void BuildingRowPresenter::Bind(Button& button, Text& label, const BuildingRowModel::Deed& deed) {
    // An empty label means no button, so a Deed left at its defaults hides it.
    button.Owner().SetActive(!deed.Label.empty());
    button.Interactable = deed.IsPossible;
    label.Value = deed.Label;
    // The action is copied, so it doesn't depend on the model of the row. It receives the button's
    // object, which the claiming calls pass on.
    subscriptions += button.OnClick.Subscribe([&button, act = deed.Do] { act(button.Owner()); });
}

// ---- The popup

void BuildingPopupPresenter::OnViewReady() {
    subscriptions += View->btnClose->OnClick.Subscribe([this] { CloseView(); });
}

Task<> BuildingPopupPresenter::BindData(const BuildingPopupModel& model) {
    plot = model;
    // A new source for this opening; FollowTown takes its token from it, so this must come before
    // the call.
    open = {};
    Show();
    // Not awaited, because the loop ends by cancellation alone and binding would otherwise not
    // finish.
    FollowTown().Forget();
    return {};
}

Task<> BuildingPopupPresenter::FollowTown() {
    const CancelToken token = open.Token();
    while (true) {
        // Waits first, since BindData has just drawn the rows.
        co_await Delay(1, token);
        Show();
    }
}

void BuildingPopupPresenter::Show() {
    // Looked up by id at each drawing and not kept, as the slot may change or go away in between.
    BuildingSlot* slot = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex);
    if (!slot) return;
    const BuildingInfo& house = slot->BuildingInfo;
    Rows rows;
    if (slot->SlotState == SlotState::OpenSlot) {
        View->title->SetEntry("txt_build");
        rows = Offers();
    } else {
        const BuildingRecord& row = towns.GetBuildingRecord(house.BuildingBlueprintId);
        View->title->SetEntry(row.Name);
        if (slot->SlotState == SlotState::Building) {
            AddSite(rows, *slot);
        } else {
            // Must precede the rows below, which read finished goods and remaining times.
            production.RefreshResourceGeneratorSystem(row.BuildingType);
            AddProducers(rows, row.BuildingType);
            // Buildings of other types give null and get no salvage rows.
            if (auto* salvage = towns.GetBuildingType<ItemSalvageBuilding>(row.BuildingType))
                AddSalvage(rows, *salvage);
            AddUpgrade(rows, house);
        }
    }
    View->rows->InitItemAdapter(std::move(rows));
}

// ---- Building

std::string BuildingPopupPresenter::Costs(const std::vector<RequirementsRecord>& wanted) const {
    std::string text;
    for (const RequirementsRecord& one : wanted) {
        const auto info = requirements.GenerateRequirementInfo(one);
        if (!text.empty()) text += "   ";
        // A requirement can name another building instead of an asset. Then the name comes from
        // the building's row.
        const BuildingRecord* house = buildings.TryGetValue(one.RequirementId);
        // What the player has is capped at what is wanted: 250 of 100 reads "100/100". Without
        // information it counts as 0.
        text += Format("{0} {1}/{2}",
                       house ? Say(house->Name) : assets.GetLocalizedName(one.RequirementId, one.RequirementType),
                       info ? std::min(info->CurrentValue, one.RequirementValue) : 0, one.RequirementValue);
    }
    return text;
}

// Serves both the offer of a new building, at level 1, and an upgrade, at a higher level. The
// level changes the title and the label; costs, time and action are made the same way.
BuildingRowModel BuildingPopupPresenter::NextLevel(const BuildingRecord& building, int level) {
    const BuildingLevelRecord& row = building.GetLevelRecord(level);
    BuildingRowModel offer;
    offer.Id = building.Id;
    offer.Icon = row.IconPath;
    offer.Title = level == 1 ? Say(building.Name) : Say("txt_Building_TitleFormat", Say(building.Name), level);
    offer.Detail = Costs(row.Requirements) + "   " + Span(row.TimeToBuild);
    offer.Main.Label = Say(level == 1 ? "txt_build" : "txt_Upgrade");
    offer.Main.IsPossible = requirements.ValidateRequirements(row.Requirements);
    // Id and level are captured by value, so the tap builds what the row showed even if the
    // table's loop has moved on.
    offer.Main.Do = [this, id = building.Id, level](Object&) {
        towns.StartBuildBuilding(plot.townId, plot.buildingSlotIndex, id, level).Forget();
        CloseView();
    };
    return offer;
}

BuildingPopupPresenter::Rows BuildingPopupPresenter::Offers() {
    Rows rows;
    for (const auto& [id, building] : buildings) {
        // Left out are buildings not allowed on this slot, those whose feature is still locked,
        // and those that have reached their maximum number.
        if (townRows.IsThisBuildingSlotRestricted(plot.townId, id, plot.buildingSlotIndex) ||
            (!building.FeatureId.empty() && !user.IsFeatureUnlocked(building.FeatureId)) ||
            towns.GetBuildingCount(id, building.IsGlobalCount) >= building.MaxAmount)
            continue;
        rows.push_back(NextLevel(building, 1));
    }
    // An empty list would look broken, so one row without a button explains it.
    if (rows.empty()) rows.push_back({"nothing", "Sign/wait", Say("txt_NoAvailableBuilding")});
    return rows;
}

void BuildingPopupPresenter::AddSite(Rows& rows, const BuildingSlot& slot) {
    const BuildingRecord& building = towns.GetBuildingRecord(slot.BuildingInfo.BuildingBlueprintId);
    const double left = TimeSpan{slot.buildFinishTime - Clock::Now().Ticks}.TotalSeconds();
    BuildingRowModel row;
    row.Id = building.Id;
    // Icon and title show the level under construction: an upgrade from 2 to 3 already appears as
    // level 3.
    row.Icon = building.GetLevelRecord(slot.buildFinishLevel).IconPath;
    row.Title = Say("txt_Building_TitleFormat", Say(building.Name), slot.buildFinishLevel);
    row.Detail = Say("txt_finish_in", Span(left));
    row.Main = SpeedUp(params.SpeedUpBuildingPackageId, left);
    rows.push_back(row);
    // A label proves that SpeedUp found the package and at least one payout, so the record and its
    // first payout can be read below without further checks.
    if (auto film = SpeedUp(params.SpeedUpBuildingAdsPackageId, left); !film.Label.empty()) {
        const ExchangePackageRecord& package = *shop.QueryExchangePackage(params.SpeedUpBuildingAdsPackageId)->Record;
        rows.push_back({package.PackageId, package.PackageIcon, Say(package.PackageName),
                        "-" + Span(package.Payouts.front().GetAmount()), std::move(film)});
    }
}

// Makes the button that shortens a construction for a package. An unknown, locked, expired or
// empty package gives a Deed without label, and so no button.
BuildingRowModel::Deed BuildingPopupPresenter::SpeedUp(const std::string& packageId, double left) {
    BuildingRowModel::Deed deed;
    const ShopManager::Package package = shop.QueryExchangePackage(packageId);
    if (!package || !package->IsUnlocked || package->IsExpired() || package->Record->Payouts.empty()) return deed;
    const double each = package->Record->Payouts.front().GetAmount();
    const bool isFilm = packageId == params.SpeedUpBuildingAdsPackageId;
    // Enough packages to cover the remaining time, at least one: 3700 seconds at 3600 each need 2.
    // The ads package is taken once, whatever is left, and an amount of zero or less is kept out
    // of the division.
    const int count = isFilm || each <= 0 ? 1 : std::max(1, static_cast<int>(std::ceil(left / each)));
    PurchaseOptionData* option = nullptr;
    deed.IsPossible = shop.TryGetPossiblePurchaseOptions(package, count, option);
    deed.Label = shop.GenerateCostText(option->Record->Costs, deed.IsPossible, count);
    deed.Label.pop_back(); // the end of its line
    // He may have left the popup, and the town, when it is paid.
    auto finish = [&towns = towns, &toasts = toasts, plot = plot, seconds = each * count,
                   popup = weak_from_this()](const TransactionResult&) {
        // The payment may take a while, so the slot is looked up again. If the construction has
        // ended by then, there is nothing to shorten.
        const BuildingSlot* slot = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex);
        if (!slot || slot->SlotState != SlotState::Building) return;
        // Read before the building is finished, because the choice of toast needs the level from
        // before. Level 0 means a first construction.
        const bool isUpgrade = slot->BuildingInfo.Level > 0;
        // With 1000 seconds left and 600 bought the finish moves closer and the popup stays open.
        // With 500 left the building is finished at once.
        if (TimeSpan{slot->buildFinishTime - Clock::Now().Ticks}.TotalSeconds() > seconds) {
            towns.ReduceBuildTime(plot.townId, plot.buildingSlotIndex, static_cast<float>(seconds));
            return;
        }
        InjectionUtils::GetCurrentContainer().Signals().Fire(
            TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::FastForward, {plot.townId}, 1});
        towns.FinishBuildBuilding(plot.townId, plot.buildingSlotIndex);
        toasts.ShowText(isUpgrade ? "toast_mes_upgrade_success" : "toast_mes_build_success");
        // The weak pointer neither keeps a closed popup alive nor touches one that is gone.
        if (auto screen = popup.lock(); screen && screen->IsOpened()) screen->CloseView();
    };
    // The callback is copied into the action, so it can outlive this call and the row.
    deed.Do = [this, package, count, finish](Object&) { shop.PurchaseExchangePackage(package, count, finish); };
    return deed;
}

void BuildingPopupPresenter::AddUpgrade(Rows& rows, const BuildingInfo& house) {
    const BuildingRecord& building = towns.GetBuildingRecord(house.BuildingBlueprintId);
    // At the highest level there is no next record to read, so a row without a button says so.
    if (house.Level < building.GetMaxLevel())
        rows.push_back(NextLevel(building, house.Level + 1));
    else
        rows.push_back(
            {building.Id, building.GetLevelRecord(house.Level).IconPath, Say(building.Name), Say("txt_MaxLevel")});
}

// ---- Working

BuildingRowModel::Deed BuildingPopupPresenter::WorkerDeed(const ResourceCrafterData& crafter,
                                                          ResourceBuildingType type) {
    BuildingRowModel::Deed deed;
    // A player without workers gets no worker button, and BindData gives its room to the words.
    if (workers.GetTotalWorkersCount() == 0) return deed;
    deed.Label = Format("{0}", crafter.WorkerCount);
    const auto here = workers.GetWorkersByResourceCrafter(crafter.Id), idle = workers.GetInactiveWorkers();
    const bool hasRoom = workers.GetTotalActiveWorkersCount(type) < workers.GetMaxWorkerCount(type);
    // Withdrawing is possible whenever someone works here. Sending needs both a free place in this
    // kind of building and an idle worker.
    deed.IsPossible = !here.empty() || (hasRoom && !idle.empty());
    // One button toggles: it sends the first idle worker to an empty producer, otherwise it
    // withdraws the last one. Direction and worker are fixed at drawing, so the tap does what the
    // row offered.
    deed.Do = [this, type, id = crafter.Id, isSent = here.empty(),
               who = here.empty() ? (idle.empty() ? "" : idle.front()->Id) : here.back()->Id](Object&) {
        if (isSent)
            production.AssignWorkerToTask(who, id, type);
        else
            production.RemoveWorkerFromTask(who, id, type);
        // Automatic production follows the worker: on while at least one is left, off after the
        // last is withdrawn. It is read after the change, when the count is up to date.
        if (auto* producer = production.GetResourceCrafterData(id))
            producer->IsAutoCrafting = producer->WorkerCount > 0;
        Show();
    };
    return deed;
}

void BuildingPopupPresenter::AddProducers(Rows& rows, ResourceBuildingType type) {
    BuildingType* building = towns.GetBuildingType(type);
    // Salvage gets rows of its own from AddSalvage.
    if (!building || type == ResourceBuildingType::Salvage) return;
    constexpr int most = 10; // cycles that one tap asks for
    for (ResourceCrafterData* crafter : production.GetResourceCrafterDatas(type)) {
        const ResourceGeneratorRecord& of = *crafter->StaticData;
        const PayoutRecord& output = of.Output.front();
        const auto& jobs = building->ResourceCrafters[crafter->Id].queue;
        BuildingRowModel row;
        row.Id = crafter->Id;
        row.Icon = assets.GetIcon(output.PayoutAssetId, output.AssetType);
        row.Title =
            Format("{0} {1}", output.PayoutAmount, assets.GetLocalizedName(output.PayoutAssetId, output.AssetType));
        // The inputs are joined with a plus sign, and the duration of one cycle follows them.
        // GetInputAmount takes the producer into account, so the amount can differ from the
        // table's.
        for (const CostRecord& cost : of.Input) {
            row.Detail += Format("{0}{1} {2}", row.Detail.empty() ? "" : " + ",
                                 ResourceGenerateService::GetInputAmount(ToInt(cost.CostAmount), *crafter),
                                 assets.GetLocalizedName(cost.CostAssetId, cost.PaymentType));
        }
        row.Detail += "   " + Span(crafter->Period());
        // While jobs are queued, the time left for the queue replaces costs and duration.
        if (!jobs.empty()) {
            row.Detail =
                Say("txt_finish_in",
                    Span(ResourceGenerateService::GetResourceCrafterQueueTimeLeft(*crafter, jobs, Clock::Now())));
        }
        // Automatic production is claimed at each drawing without a tap. This comes before the
        // payout is read, so the button below reflects what is left.
        if (crafter->IsAutoCrafting) production.ClaimResourceCrafterPayout(crafter->Id, View->Owner());
        const auto waiting = production.GetResourceCrafterPayout(crafter->Id);
        if (!waiting.empty()) {
            row.Main.Label = Say("txt_town_collect", waiting.front().PayoutAmount);
            row.Main.Do = [this, id = crafter->Id](Object& button) {
                production.ClaimResourceCrafterPayout(id, button);
                Show();
            };
        } else {
            // As many cycles as the player can afford, up to 10. With none the label still says 1,
            // but the button is locked; it is also locked while three jobs are queued.
            const int cycles = production.GetAffordableCycles(*crafter, most);
            row.Main.Label = Say("txt_town_make", std::max(cycles, 1));
            row.Main.IsPossible = cycles > 0 && jobs.size() < 3;
            // The number of cycles is captured, so a tap orders what the label promised.
            row.Main.Do = [this, id = crafter->Id, cycles, type](Object&) {
                production.CreateNewCraftRequest(cycles, id, type);
                Show();
            };
        }
        row.Worker = WorkerDeed(*crafter, type);
        rows.push_back(std::move(row));
    }
}

void BuildingPopupPresenter::AddSalvage(Rows& rows, ItemSalvageBuilding& salvage) {
    const auto waiting = production.GetPayouts(ResourceBuildingType::Salvage);
    for (const PayoutRecord& payout : waiting) {
        BuildingRowModel row{payout.PayoutAssetId, assets.GetIcon(payout.PayoutAssetId, payout.AssetType),
                             assets.GetLocalizedName(payout.PayoutAssetId, payout.AssetType)};
        row.Main.Label = Say("txt_town_collect", payout.PayoutAmount);
        // There is a row for each payout, but a tap on one of them claims them all.
        row.Main.Do = [this](Object& button) {
            production.ClaimAll(ResourceBuildingType::Salvage, button);
            Show();
        };
        rows.push_back(std::move(row));
    }
    // The returned reference points into the list and is valid until the next row is added, so
    // callers fill the row at once and don't keep it.
    auto add = [&](const Item& item) -> BuildingRowModel& {
        const std::string name = assets.GetLocalizedName(item.BlueprintId, StaticValue::AssetDefaultType::Item);
        rows.push_back({item.BlueprintId, assets.GetIcon(item.BlueprintId, StaticValue::AssetDefaultType::Item), name});
        return rows.back();
    };
    double left = 0;
    for (const auto& entry : salvage.Queue()) {
        if (!entry.Item1) continue;
        const bool isFirst = &entry == &salvage.Queue().front();
        // Items are worked off one after another, so the times add up, and for the first the part
        // already done is subtracted. Two items of 60 seconds with 20 gone show 40 and 100.
        left += entry.Item2.Period() -
                (isFirst ? std::max(0.0, (Clock::Now() - entry.Item2.LastEndCycleTime).TotalSeconds()) : 0);
        add(*entry.Item1).Detail = Say("txt_finish_in", Span(left));
    }
    // Compared once for all items; a full queue still lists them, with their buttons locked.
    const bool hasRoom = static_cast<int>(salvage.Queue().size()) < salvage.Cap;
    for (const auto& item : inventory.GetAllAvailableItems()) {
        BuildingRowModel& row = add(*item);
        row.Detail = Say("txt_LevelFormat", item->CurrentLevel);
        row.Main.Label = Say("txt_town_salvage");
        row.Main.IsPossible = hasRoom;
        row.Main.Do = [this, item](Object&) {
            // Checked again at the tap, since the item may have been lost or put to use after the
            // row was drawn.
            if (!inventory.HaveItem(item->Id) || item->IsBusy()) return;
            // Marked before it is handed over. The drawing that follows reads queue and inventory
            // anew.
            item->IsSalvaging = true;
            production.AppendItemSequenceResourceGenerator(item);
            Show();
        };
    }
}

} // namespace Game
