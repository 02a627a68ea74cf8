/*
 * Runs the cells in which a crafter gets a worker, is told how much to make, is followed while it
 * works and hands over its output. ExcavationItemPresenter derives one of four pages from the
 * crafter's data, binds the presenter of that page, and binds itself again after a change of
 * CraftState. The amount page turns a number of cycles into a craft request; the progress page
 * refreshes production each second and shows the running job. Both sell time through the callback
 * made by Hurry, which shortens the jobs and then claims the payout. Crafter data is borrowed, so
 * it must outlive the subscriptions that refer to it.
 */
#include "Game/Screens/TownScreens/ExcavationCells.h"

#include "Engine/Async/Timers.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/IAssetInfo.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"
#include "Game/Screens/TownScreens/SpeedUp.h"
#include "Game/Screens/TownScreens/WorkerPanels.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

// What one cycle takes of this input, as the service computes it for this crafter. The limits and
// the displayed amounts both use it and so agree. CyclesFrom divides by the result, which
// therefore must not be 0.
int InputOf(const CostRecord& cost, const ResourceCrafterData& crafter) {
    return ResourceGenerateService::GetInputAmount(ToInt(cost.CostAmount), crafter);
}

// Packages are limited for each crafter, even if several share one row of the table.
SpeedUpPackage HurryOf(const ResourceCrafterData& crafter) {
    // A crafter with the Id "x1" gets the key "resource_crafter_speedup_x1", while the row comes
    // from its static data.
    return {"resource_crafter_speedup_" + crafter.Id, crafter.StaticData->SpeedUpExchangePackageId};
}
SpeedUpPackage FilmOf(const ResourceCrafterData& crafter) {
    // Has its own prefix and its own row, so watching films does not use up the limit of the paid
    // package.
    return {"resource_crafter_ad_speedup_" + crafter.Id, crafter.StaticData->SpeedUpAdsExchangePackageId};
}

// Callback for bought time: shortens the crafter's jobs, and grants what they have finished, from the tapped object.
TimeBought Hurry(const ResourceCrafterData& crafter, ResourceGeneratorManager& production,
                 ResourceGenerateService& service, TownManager& towns, Ref<Object> source) {
    // Keeps the id and not the crafter, because the purchase may complete later; the crafter is
    // then looked up again. The managers are held by reference and must outlive the callback.
    return [&production, &service, &towns, id = crafter.Id, source](float seconds) {
        ResourceCrafterData* producer = production.GetResourceCrafterData(id);
        if (!producer) return; // crafter of another player's town
        // The time has to be reduced before the claim, so that the cycles it completes are already
        // part of the payout.
        service.ReduceResourceCrafterTime(*producer, *towns.GetBuildingType(producer->StaticData->ResourceType),
                                          seconds);
        production.ClaimResourceCrafterPayout(id, source);
    };
}

} // namespace

// ---- Amount

int ExcavationSettingPresenter::CyclesFrom(const CostRecord& cost) const {
    // Whole cycles only: 25 owned at 10 per cycle give 2.
    return AmountOwned(wallet, cost.CostAssetId) / InputOf(cost, *crafter);
}

void ExcavationSettingPresenter::CountCycles() {
    const auto& inputs = crafter->StaticData->Input;
    // The slider's range follows the first input alone, while maxGeneratePossible is the lowest
    // limit of all inputs. If the first is enough for 5 cycles and the second for 3, the player
    // can choose 4 and see what is lacking, but cannot start. A crafter without inputs gets 1 for
    // both.
    maxGenerateShowPossible = inputs.empty() ? 1 : CyclesFrom(inputs.front());
    maxGeneratePossible = maxGenerateShowPossible;
    for (const CostRecord& cost : inputs) maxGeneratePossible = std::min(maxGeneratePossible, CyclesFrom(cost));
    View->amountSlider->Max = static_cast<float>(maxGenerateShowPossible);
}

void ExcavationSettingPresenter::BindData(const ExcavationPanelModel& model) {
    crafter = model.ResourceCrafterData;
    // Comes before the first BindRequirements, which needs the slider's maximum and the limits.
    CountCycles();
    BindRequirements(0);

    // Reads the slider at each call. The slider is the one place where the chosen amount is
    // stored, so the handlers below share it without a field.
    auto amount = [this] { return static_cast<int>(View->amountSlider->Value); };
    // The output of one crafter can be the input of another.
    std::vector<std::string> inputs;
    for (const CostRecord& cost : crafter->StaticData->Input) inputs.push_back(cost.CostAssetId);
    auto recount = [this, amount] {
        CountCycles();
        // A value above the new maximum is brought down to it: 5 becomes 3 when the first input is
        // now enough for 3 cycles.
        if (amount() > maxGenerateShowPossible) return BindRequirements(maxGenerateShowPossible);
        ShowInputs(amount()); // the player may be typing another number
    };
    FollowBalances(wallet, inputs, recount, subscriptions);
    subscriptions += View->amountSlider->OnChanged.Subscribe([this, amount](float) { BindRequirements(amount()); });
    subscriptions += View->amountInputField->OnEndEdit.Subscribe([this, amount](const std::string& text) {
        // Text that is not a number leaves the amount as it was. With a maximum of 5, "9" becomes
        // 5 and "-2" becomes 0.
        BindRequirements(std::clamp(ParseInt(text).value_or(amount()), 0, maxGenerateShowPossible));
    });
    subscriptions += View->addButton->OnClick.Subscribe([this, amount] {
        // The result is 0 only when the maximum is 0, which means that the first input is not
        // enough for even one cycle; the toast tells the player why nothing happens.
        const int more = std::min(amount() + 1, maxGenerateShowPossible);
        BindRequirements(more);
        if (more == 0) toasts.ShowText(Texts::ToastMesNotEnoughCraft);
    });
    subscriptions +=
        View->minusButton->OnClick.Subscribe([this, amount] { BindRequirements(std::max(0, amount() - 1)); });
    subscriptions += View->startButton->OnClick.Subscribe([this, amount] {
        // ShowInputs keeps the button inactive unless the amount is between 1 and
        // maxGeneratePossible, so the amount is not checked again here.
        production.CreateNewCraftRequest(amount(), crafter->Id, crafter->StaticData->ResourceType);
        EventSystem::Current().IgnoreDoubleTap(); // the button that takes gems appears in its place
    });
}

void ExcavationSettingPresenter::BindRequirements(int amount) {
    // Set without notifying: OnChanged of the slider leads back to this method.
    View->amountSlider->Set(static_cast<float>(amount), false);
    View->amountInputField->Set(std::to_string(amount), false);
    ShowInputs(amount);
}

void ExcavationSettingPresenter::ShowInputs(int amount) {
    std::vector<StorageItemModel> inputs;
    for (const CostRecord& cost : crafter->StaticData->Input) {
        const int each = InputOf(cost, *crafter);
        // At amount 0 the row shows 0 but is still tested against one cycle. With 7 owned and 10
        // needed per cycle, Enough is false, so the shortage is visible before an amount is
        // chosen.
        inputs.push_back({.Id = cost.CostAssetId,
                          .Value = each * amount,
                          .Enough = AmountOwned(wallet, cost.CostAssetId) >= each * std::max(1, amount),
                          .OnShowInfo = TellWith(info)});
    }
    View->storageItemAdapter->InitItemAdapter(std::move(inputs));
    ShowOutput(amount);
    BindFinishButton(amount);
    // Uses the limit by all inputs, not the slider's limit, so an amount that one of the later
    // inputs cannot cover stays visible but cannot be started or bought.
    const bool canMake = amount > 0 && amount <= maxGeneratePossible;
    View->startButton->Interactable = canMake;
    View->finishButton->Button().Interactable = canMake;
}

void ExcavationSettingPresenter::ShowOutput(int amount) {
    View->outputText->Owner().SetActive(amount > 0);
    // Needs at least one output; the first one is the one displayed.
    const PayoutRecord& output = crafter->StaticData->Output.front();
    // The crafter is passed twice because there is no job yet; the progress page passes the job's
    // snapshot as the first of the two.
    const int yield = ResourceGenerateService::PreviewOutputAmountWithRemainder(
        amount * output.PayoutAmount, output.PayoutAssetId, *crafter, *crafter);
    // Period is the length of one cycle in seconds: 30 seconds and 4 cycles make 2 minutes.
    const TimeSpan duration = TimeSpan::Seconds(crafter->Period() * static_cast<float>(amount));
    Localize(View->outputText, DefaultTable, "town_yield", yield, FormatNumberHelper::ToTimeString(duration));
}

// Runs again for each change of the amount, since both the time for sale and the callback depend
// on it.
void ExcavationSettingPresenter::BindFinishButton(int amount) {
    auto hurry = Hurry(*crafter, production, service, towns, View->finishButton->Owner());
    auto make = [&production = production, id = crafter->Id, type = crafter->StaticData->ResourceType, amount,
                 hurry = std::move(hurry)](float seconds) {
        // The request comes first, because the bought time needs a job in the queue to shorten.
        // Nothing here refers to the presenter, so the purchase may complete after the cell has
        // changed its page.
        production.CreateNewCraftRequest(amount, id, type);
        hurry(seconds);
    };
    const double seconds = crafter->Period() * static_cast<float>(amount);
    SellTime(*View->finishButton, shop, HurryOf(*crafter), seconds, std::move(make));
}

// ---- Progress

void ExcavationGeneratingPresenter::BindData(const ExcavationPanelModel& model) {
    ResourceCrafterData& crafter = *model.ResourceCrafterData;
    View->cancelButton->Owner().SetActive(!crafter.IsAutoCrafting);
    subscriptions += View->cancelButton->OnClick.Subscribe([this, &crafter] {
        BuildingType& building = *towns.GetBuildingType(crafter.StaticData->ResourceType);
        service.RefreshCrafter(crafter, building); // finished cycles are kept
        service.CancelCraftRequests(crafter, building);
    });
    subscriptions += Timer::EveryFromNow(1, [this, &crafter] { ShowProgress(crafter); });
    // Also in the frame in which the job ends, so that nobody pays gems for a finished one.
    subscriptions += Timer::EveryFrame([this, &crafter] {
        // When end is empty no job is running and the check does nothing. After the end has
        // passed, ShowProgress refreshes production and sets end anew.
        if (end && Clock::UtcNow() >= *end) ShowProgress(crafter);
    });
}

void ExcavationGeneratingPresenter::ShowProgress(ResourceCrafterData& crafter) {
    const ResourceBuildingType type = crafter.StaticData->ResourceType;
    // Brings the queue up to date before it is read; otherwise a job that is already over would
    // still be shown and priced.
    production.RefreshResourceGeneratorSystem(type);
    const auto& jobs = towns.GetBuildingType(type)->ResourceCrafters[crafter.Id].queue;
    // Cleared before the early return, so that the per-frame check stops when the queue is empty.
    end.reset();
    if (jobs.empty()) return; // the cell switches to another page
    const ResourceCrafterJob& job = jobs.front();
    end = crafter.LastEndCycleTime + TimeSpan::Seconds(job.Seconds());
    const double total = job.Seconds(), period = job.SnapCrafterData.Period();
    // Limited to the job's length, so neither the bar nor the time left can leave its range when
    // the clock is before the start or past the end.
    const double done = std::clamp((Clock::UtcNow() - crafter.LastEndCycleTime).TotalSeconds(), 0.0, total);
    // With a period of 30 seconds, 95 seconds are 3 full cycles, and never more than the job has.
    // A period of 0 counts as no cycle instead of dividing by it.
    const int cycles = period > 0 ? std::min(static_cast<int>(done / period), job.CycleAmount) : 0;
    const PayoutRecord& output = crafter.StaticData->Output.front();
    auto outputOf = [&](int count) {
        return ResourceGenerateService::PreviewOutputAmountWithRemainder(
            count * output.PayoutAmount, output.PayoutAssetId, job.SnapCrafterData, crafter);
    };
    View->currentAmountText->Value = Format("{0}/{1}", outputOf(cycles), outputOf(job.CycleAmount));
    View->timeLeft->Value = FormatNumberHelper::ToTimeString(TimeSpan::Seconds(total - done));
    View->processBar->FillAmount = total > 0 ? static_cast<float>(done / total) : 0;
    // The bar and the texts above describe the first job, while the time for sale covers the whole
    // queue.
    SellTimeOf(crafter, ResourceGenerateService::GetResourceCrafterQueueTimeLeft(crafter, jobs, Clock::UtcNow()));
}

void ExcavationGeneratingPresenter::SellTimeOf(ResourceCrafterData& crafter, double left) {
    // A crafter that works by itself sells no time, so both buttons are hidden and stay unbound.
    if (crafter.IsAutoCrafting) {
        View->speedUpButton->Owner().SetActive(false);
        View->watchAdsButton->Owner().SetActive(false);
        return;
    }
    // Made separately for each button, because the payout starts from the object that was tapped.
    auto hurry = [&](PurchaseButton& button) { return Hurry(crafter, production, service, towns, button.Owner()); };
    SellTime(*View->speedUpButton, shop, HurryOf(crafter), left, hurry(*View->speedUpButton));
    SellFilm(*View->watchAdsButton, shop, FilmOf(crafter), left, hurry(*View->watchAdsButton));
}

// ---- Cell

UIResourceGenerateState ExcavationItemPresenter::StateOf(const ResourceCrafterData& crafter) const {
    // The order of the tests is a priority. Without a worker neither jobs nor payout count, and a
    // payout that is waiting while a job runs does not bring up the collect page until the queue
    // is empty.
    if (crafter.WorkerCount == 0) return UIResourceGenerateState::NoWorker;
    if (!towns.GetBuildingType(crafter.StaticData->ResourceType)->ResourceCrafters[crafter.Id].queue.empty())
        return UIResourceGenerateState::Generating;
    return production.GetResourceCrafterPayout(crafter.Id).empty() ? UIResourceGenerateState::Setting
                                                                   : UIResourceGenerateState::ReadyToCollect;
}

void ExcavationItemPresenter::BindData(const ExcavationItemModel& model) {
    ResourceCrafterData& crafter = *model.ResourceCrafterData;
    const ResourceRecord& resource = resources.GetDataById(crafter.StaticData->ReferenceResourceId);
    View->Owner().Name = crafter.Id;
    View->icon->Sprite = resource.Icon;
    Localize(View->title, DefaultTable, resource.Name);

    const UIResourceGenerateState state = StateOf(crafter);
    // Each page is compared with the same state, so exactly one of the four is active.
    View->noWorkerView->SetActive(state == UIResourceGenerateState::NoWorker);
    View->settingView->Owner().SetActive(state == UIResourceGenerateState::Setting);
    View->generatingView->Owner().SetActive(state == UIResourceGenerateState::Generating);
    View->readyToClaimView->SetActive(state == UIResourceGenerateState::ReadyToCollect);
    // Binds the visible page only, so a hidden one gets no new timers or balance subscriptions
    // from this call.
    if (state == UIResourceGenerateState::Setting)
        ShowPart(services, settingPresenter, *View->settingView, ExcavationPanelModel{&crafter});
    if (state == UIResourceGenerateState::Generating)
        ShowPart(services, generatingPresenter, *View->generatingView, ExcavationPanelModel{&crafter});

    View->face->Sprite = model.IsLocked ? "lock" : "worker_face";
    // The lock keeps its colours; the face is gray as a sign that nobody works here yet.
    View->face->GrayScale = !model.IsLocked;
    if (model.IsLocked)
        Localize(View->titleText, DefaultTable, Texts::TakeOverMineFirst, Localized(resource.Name));
    else
        Localize(View->titleText, DefaultTable, Texts::NoWorkerAssigned);
    View->sendButton->SetEnabled(!model.IsLocked);
    // The model is captured by value, since the arrangement screen calls back after this method
    // has returned. The callback then shows the cell again with the new worker count.
    subscriptions += View->sendButton->OnClick.Subscribe([this, model, &crafter] {
        screens
            .OpenScreen<WorkerArrangePresenter>(
                WorkerArrangeModel{crafter.StaticData->ResourceType, crafter.Id, [this, model] { Show(model); }})
            .Forget();
    });

    subscriptions += View->claimButton->OnClick.Subscribe(
        [this, &crafter] { production.ClaimResourceCrafterPayout(crafter.Id, View->claimButton->Owner()); });
    // Deferred: the state changes in the middle of the crafter's update.
    subscriptions += crafter.CraftState.SubscribeSkipFirst(
        [this, model](CraftState) { subscriptions += Timer::NextFrame([this, model] { Show(model); }); });
}

// The base class does not know the nested presenters, whose timers and balance subscriptions would
// otherwise go on. Each is null if its page was never shown.
void ExcavationItemPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    if (settingPresenter) settingPresenter->Dispose();
    if (generatingPresenter) generatingPresenter->Dispose();
}

void RegisterExcavationCells() {
    // Registers the adapter and the three views, which are the types that layouts refer to;
    // presenters are not components.
    RegisterComponents<ExcavationAdapter, ExcavationGeneratingView, ExcavationItemView, ExcavationSettingView>();
}

} // namespace Game
