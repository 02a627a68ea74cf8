/*
 * Turns elapsed time into production for the town's buildings. Generators count whole cycles since
 * their last end, pay the input and leave the output waiting in the building. Crafters work
 * through a queue of jobs whose input is paid when they are queued, and with workers and automatic
 * crafting they pay out directly and queue the next cycle themselves. For both, LastEndCycleTime
 * is the clock: it advances by the time used, so the rest of a started cycle can count later.
 * Costs is the common basis for checks, payments and refunds.
 */
#include "Game/Rules/TownModel/ResourceGenerateService.h"

#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/TownModel/Signals.h"

namespace Game {

namespace {

// Zero ticks mark a date that was never set.
bool IsNoDate(DateTime date) { return date.Ticks == 0; }

// Whole cycles between two times. 0 if the clock was set back, or without a period.
int CyclesBetween(DateTime from, DateTime to, float period) {
    if (period <= 0 || to < from) return 0;
    // 95 seconds with a period of 30 give 3 cycles. The limit applies before the cast, since a
    // very long time or a tiny period could exceed the range of int.
    return static_cast<int>(std::min((to - from).TotalSeconds() / period, 1e9));
}

// Quests count the basic output, without bonuses.
void TellProduction(SignalBus& signals, int cycles, const ResourceCrafterData& crafter) {
    for (const PayoutRecord& output : crafter.StaticData->Output)
        signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::ProduceResource,
                                         {output.PayoutAssetId},
                                         cycles * output.PayoutAmount});
}

} // namespace

void TellPayouts(SignalBus& signals, const std::vector<PayoutRecord>& payouts) {
    for (const PayoutRecord& payout : payouts) {
        // Gold and empty payouts don't count as claimed items.
        if (payout.PayoutAmount > 0 && payout.PayoutAssetId != StaticValue::CurrencyType::Gold)
            signals.Fire(TrackingQuestSignal{
                StaticValue::RequirementQuestStaticValue::ClaimItemShard, {payout.PayoutAssetId}, payout.PayoutAmount});
    }
}

std::string BuildingLocation(ResourceBuildingType type) {
    return StaticValue::Location::BuildingPrefix + EnumText(type);
}

// ---- Input and output of a cycle

int ResourceGenerateService::GetInputAmount(int input, const ResourceGenerator& generator) {
    // May fall to 0 for a generator: an input of 20 costs 15 at a rate of 0.25 and nothing at a
    // rate of 1.
    return ToInt(static_cast<float>(input) * (1 - generator.DecreaseInputRate));
}
int ResourceGenerateService::GetInputAmount(int input, const ResourceCrafterData& crafter) {
    // A crafter always needs at least 1 of each input, however high its reduction is.
    return std::max(1, ToInt(static_cast<float>(input) * (1 - crafter.DecreaseInputRate)));
}

int ResourceGenerateService::PreviewOutputAmountWithRemainder(int output, const std::string& assetId,
                                                              const GeneratorRates& rates,
                                                              const ResourceCrafterData& remainders) {
    // Works on a throwaway copy, so that showing a preview doesn't use up the saved remainder. The
    // remainders are the only field the calculation touches.
    ResourceCrafterData copy;
    copy.OutputRemainders = remainders.OutputRemainders;
    return GetOutputAmountWithRemainder(output, assetId, rates, copy);
}
int ResourceGenerateService::GetOutputAmountWithRemainder(int output, const std::string& assetId,
                                                          const GeneratorRates& rates,
                                                          ResourceCrafterData& remainders) {
    const float rate = rates.IncreaseOutputRate, amount = static_cast<float>(output);
    // Without a bonus, or with a penalty, the remainder is neither used nor changed: 10 at a rate
    // of -0.5 gives 5.
    if (rate <= 0) return ToInt((1 + rate) * amount);
    float& remainder = remainders.OutputRemainders[assetId];
    // Carries the fraction of the bonus over to the next call, so small outputs don't lose it. An
    // output of 5 at a rate of 0.25 has 1.25 extra: 1 is added, giving 6, and 0.25 is kept; the
    // next call starts from 1.5.
    const float extra = rate * amount + remainder;
    const int whole = ToInt(extra);
    remainder = extra - static_cast<float>(whole);
    return output + whole;
}

// Rounds the amount for one cycle first and multiplies afterwards, so three cycles at once cost
// the same as three single ones: 20 at a reduction of 0.25 is 15, times 3 is 45. StaticData must
// not be null here.
template<class Producer> std::vector<CostRecord> ResourceGenerateService::Costs(int cycles, const Producer& producer) {
    std::vector<CostRecord> costs;
    for (const CostRecord& input : producer.StaticData->Input) {
        const float amount = static_cast<float>(GetInputAmount(ToInt(input.CostAmount), producer));
        costs.push_back({input.CostAssetId, static_cast<float>(cycles) * amount, input.PaymentType});
    }
    return costs;
}

template<class Producer> bool ResourceGenerateService::IsEnoughInput(int cycles, const Producer& producer) const {
    // Also protects Costs, which reads StaticData without a check.
    if (!producer.StaticData) return false;
    std::vector<RequirementsRecord> wanted;
    for (const CostRecord& cost : Costs(cycles, producer))
        wanted.push_back({cost.CostAssetId, ToInt(cost.CostAmount), cost.PaymentType});
    return requirements.ValidateRequirements(wanted);
}
// The bodies of these templates are in this file, so each type used elsewhere needs an explicit
// instantiation.
template bool ResourceGenerateService::IsEnoughInput(int, const ResourceGenerator&) const;
template bool ResourceGenerateService::IsEnoughInput(int, const ResourceCrafterData&) const;

// Finds the largest number of cycles, up to most, that can be paid, or 0. This relies on fewer
// cycles never costing more. With 10 possible and 6 affordable it tries 5, 8, 6 and 7, then
// returns 6.
template<class Producer> int ResourceGenerateService::BinarySearchCycle(int most, const Producer& producer) const {
    int low = 0, high = most;
    while (low < high) {
        // Rounds up: with low 3 and high 4 it tries 4. Rounding down would try 3 again and again
        // and never end.
        const int middle = high - (high - low) / 2;
        if (IsEnoughInput(middle, producer))
            low = middle;
        else
            high = middle - 1;
    }
    return low;
}

template int ResourceGenerateService::BinarySearchCycle(int, const ResourceCrafterData&) const;

void ResourceGenerateService::Pay(std::vector<CostRecord> costs, ResourceBuildingType type) {
    // Costs below one unit are dropped, and if none are left no transaction is made.
    std::erase_if(costs, [](const CostRecord& cost) { return cost.CostAmount < 1; });
    if (!costs.empty()) transactions.MakePayments(std::move(costs), BuildingLocation(type)).Forget();
}

// Merges payouts of the same type and asset, so repeated cycles raise an amount instead of
// lengthening the list.
void ResourceGenerateService::Store(std::vector<PayoutRecord>& waiting, const PayoutRecord& payout) {
    auto same = std::ranges::find_if(waiting, [&](const PayoutRecord& one) {
        return one.AssetType == payout.AssetType && one.PayoutAssetId == payout.PayoutAssetId;
    });
    if (same == waiting.end())
        waiting.push_back(payout);
    else
        same->PayoutAmount += payout.PayoutAmount;
}

void ResourceGenerateService::AnimateBuilding(ResourceBuildingType type) const {
    signals.Fire(AnimateBuildingSignal{type});
}

// ---- Generators

void ResourceGenerateService::RefreshGenerate(DateTime now, ResourceGenerator& generator, BuildingType& building,
                                              bool isLimitOneCycle, bool isRequireWorker) {
    if (IsNoDate(now) || (isRequireWorker && (generator.WorkerCount == 0 || generator.IsSequenceWaiting))) return;
    if (!IsEnoughInput(1, generator)) return; // the elapsed time still counts
    // A generator without a start date, or one whose date lies in the future, begins its first
    // cycle now.
    if (IsNoDate(generator.LastEndCycleTime) || now < generator.LastEndCycleTime) generator.LastEndCycleTime = now;
    int cycles = CyclesBetween(generator.LastEndCycleTime, now, generator.Period());
    // The rest of the elapsed time isn't lost, since the date below moves by one period only;
    // later calls catch up.
    if (isLimitOneCycle) cycles = std::min(cycles, 1);
    // Lowers the count to what the player can pay for now.
    cycles = BinarySearchCycle(cycles, generator);
    if (cycles < 1) return;
    // Moves by the cycles produced and not to the current time. With a period of 60 and 150
    // seconds elapsed, two cycles leave 30 seconds for the next one; if only one could be paid, 90
    // remain.
    generator.LastEndCycleTime =
        generator.LastEndCycleTime + TimeSpan::Seconds(generator.Period() * static_cast<float>(cycles));
    MakeResourceGeneratorPayment(generator, cycles, building);
}

void ResourceGenerateService::MakeResourceGeneratorPayment(const ResourceGenerator& generator, int cycles,
                                                           BuildingType& building) {
    auto& waiting = building.WaitingGeneratePayouts[generator.Id];
    for (PayoutRecord output : generator.StaticData->Output) {
        // Rounds for each cycle and then multiplies: 4 at a rate of 0.25 is 5, so three cycles
        // give 15. Unlike crafters, generators carry no remainder.
        output.PayoutAmount =
            cycles * ToInt((1 + generator.IncreaseOutputRate) * static_cast<float>(output.PayoutAmount));
        Store(waiting, output);
    }
    // Has to come last, since the reference to the generator may be invalid afterwards. The costs
    // are calculated before the payment begins.
    Pay(Costs(cycles, generator), building.Type); // may remove the generator
}

// Completes the whole salvage queue at once, paying one cycle for each item from front to back
// without looking at the elapsed time.
void ResourceGenerateService::FinishItemSalvage(ItemSalvageBuilding& building) {
    while (!building.Queue().empty()) {
        // A copy, because the payment may remove this entry from the queue while its id is still
        // needed.
        const ResourceGenerator generator = building.Queue().front().Item2;
        if (generator.StaticData) MakeResourceGeneratorPayment(generator, 1, building);
        auto& queue = building.Queue();
        // The payment may already have removed the item; without comparing ids, the next one would
        // be dropped unpaid.
        if (!queue.empty() && queue.front().Item2.Id == generator.Id) queue.erase(queue.begin());
        building.MappedResourceGeneratorRecords.erase(generator.Id);
        building.LinkRows();
        // The next item moves to the front and no longer waits for its turn.
        if (!queue.empty()) queue.front().Item2.IsSequenceWaiting = false;
    }
    building.CraftState.SetAndNotify(CraftState::Idle);
}

// ---- Crafters

void ResourceGenerateService::RefreshCrafter(ResourceCrafterData& crafter, BuildingType& building) {
    if (!crafter.StaticData) return;
    auto& jobs = building.ResourceCrafters[crafter.Id].queue;
    const DateTime now = Clock::UtcNow();
    if (now < crafter.LastEndCycleTime) crafter.LastEndCycleTime = now; // the clock was set back
    const bool wasBusy = !jobs.empty();
    std::vector<PayoutRecord> payouts;
    bool isDone = false;
    // Several jobs may end in one call. With jobs of 30 and 40 seconds and 80 elapsed, both end,
    // the date moves by 70 and 10 seconds remain.
    while (!jobs.empty() && (now - crafter.LastEndCycleTime).TotalSeconds() >= jobs.front().Seconds()) {
        // Moved out first, because the erase below destroys the element.
        const ResourceCrafterJob job = std::move(jobs.front());
        jobs.erase(jobs.begin());
        crafter.LastEndCycleTime = crafter.LastEndCycleTime + TimeSpan::Seconds(job.Seconds());
        // The next job starts exactly when this one ended, and its snapshot has to show the same
        // start.
        if (!jobs.empty()) jobs.front().SnapCrafterData.LastEndCycleTime = crafter.LastEndCycleTime;
        for (PayoutRecord output : crafter.StaticData->Output) {
            // The rates come from the snapshot taken when the job was queued, so later upgrades
            // don't change it, while the remainder belongs to the living crafter.
            output.PayoutAmount = GetOutputAmountWithRemainder(output.PayoutAmount * job.CycleAmount,
                                                               output.PayoutAssetId, job.SnapCrafterData, crafter);
            payouts.push_back(output);
        }
        isDone = true;
    }

    if (jobs.empty() && crafter.WorkerCount > 0 && crafter.IsAutoCrafting) {
        // Idle time produces nothing; the time after the end of a previous job counts.
        if (!wasBusy || IsNoDate(crafter.LastEndCycleTime)) crafter.LastEndCycleTime = now;
        // Counts cycles that would have run since the last job ended, limited by the input that
        // can be paid.
        const int cycles = BinarySearchCycle(CyclesBetween(crafter.LastEndCycleTime, now, crafter.Period()), crafter);
        if (cycles >= 1) {
            // These cycles never become jobs, so their production is reported here;
            // CreateNewCraftRequest reports its own.
            TellProduction(signals, cycles, crafter);
            Pay(Costs(cycles, crafter), building.Type);
            for (PayoutRecord output : crafter.StaticData->Output) {
                // The crafter appears twice: once for its current rates and once as the owner of
                // the remainders.
                output.PayoutAmount =
                    GetOutputAmountWithRemainder(output.PayoutAmount * cycles, output.PayoutAssetId, crafter, crafter);
                payouts.push_back(output);
            }
        }
        // With workers on automatic crafting, the output goes straight to the player, including
        // that of jobs finished above.
        if (!payouts.empty()) {
            TellPayouts(signals, payouts);
            TransactionResult result(BuildingLocation(building.Type), transactions.GetPayoutAssets(payouts));
            transactions.ReceivePayouts(std::move(result)).Forget();
        }
        const bool goesOn = IsEnoughInput(1, crafter);
        if (cycles >= 1) {
            // Includes the cycle that is about to start: after 3 finished cycles the signal
            // carries the costs of 4 if the work goes on.
            WorkersPaidSignal work{Costs(goesOn ? cycles + 1 : cycles, crafter), {}};
            for (const PayoutRecord& payout : payouts) Store(work.Payouts, payout);
            signals.Fire(work);
        }
        // The new request sets the state and plays the animation itself, so the steps at the end
        // are skipped.
        if (goesOn) return CreateNewCraftRequest(1, crafter, building);
    } else {
        // Without automatic crafting the output is added to what already waits in the building.
        auto& waiting = building.WaitingCraftPayouts[crafter.Id];
        for (const PayoutRecord& payout : payouts) Store(waiting, payout);
    }
    // After all changes, since listeners read the data.
    if (isDone) crafter.CraftState.SetAndNotify(jobs.empty() ? CraftState::Idle : CraftState::Crafting);
    if (wasBusy) AnimateBuilding(building.Type);
}

void ResourceGenerateService::CreateNewCraftRequest(int cycles, ResourceCrafterData& crafter, BuildingType& building) {
    auto& jobs = building.ResourceCrafters[crafter.Id].queue;
    // Only the first job starts the clock. A job added behind others must not reset the progress
    // of the one in front.
    if (jobs.empty()) crafter.LastEndCycleTime = Clock::UtcNow();
    // The clone fixes today's rates for the job, and it is taken after the date was set so that it
    // holds the right start.
    ResourceCrafterJob job{NewGuid(), cycles, crafter.Clone()};
    TellProduction(signals, cycles, crafter);
    // The input is paid when the job is queued, not when its turn comes, which is why cancelling
    // gives it back.
    Pay(Costs(cycles, crafter), building.Type);
    jobs.push_back(std::move(job));
    crafter.CraftState.SetAndNotify(CraftState::Crafting);
    AnimateBuilding(building.Type);
}

void ResourceGenerateService::CancelCraftRequests(ResourceCrafterData& crafter, BuildingType& building) {
    AssetList back;
    // Empties the queue before anything is paid back, so code that reacts to the refund no longer
    // finds these jobs.
    for (const ResourceCrafterJob& job : std::exchange(building.ResourceCrafters[crafter.Id].queue, {})) {
        // Uses the snapshot with the same calculation as the payment, so the refund matches it
        // even if the reductions changed since. A partly finished job is refunded in full.
        for (const CostRecord& cost : Costs(job.CycleAmount, job.SnapCrafterData))
            back.push_back(std::make_shared<Asset>(cost.CostAssetId, cost.CostAmount, cost.PaymentType));
    }
    if (back.empty()) return;
    transactions.ReceivePayouts(TransactionResult(BuildingLocation(building.Type), std::move(back))).Forget();
    crafter.CraftState.SetAndNotify(CraftState::Idle);
    AnimateBuilding(building.Type);
}

double ResourceGenerateService::GetResourceCrafterQueueTimeLeft(const ResourceCrafterData& crafter,
                                                                const std::vector<ResourceCrafterJob>& jobs,
                                                                DateTime now) {
    double seconds = 0;
    for (const ResourceCrafterJob& job : jobs) seconds += job.Seconds();
    if (jobs.empty()) return 0;
    const double first = jobs.front().Seconds();
    // Only the first job has used up time. Jobs of 30 and 40 seconds with 10 elapsed leave 70 - 30
    // + 20 = 60. An overdue first job counts as 0, not as negative time.
    return seconds - first + std::max(0.0, first - (now - crafter.LastEndCycleTime).TotalSeconds());
}

// Skips time by moving the start of the current job into the past. Returns false if there was
// nothing to shorten, so a caller can tell whether the reduction took effect.
bool ResourceGenerateService::ReduceResourceCrafterTime(ResourceCrafterData& crafter, BuildingType& building,
                                                        float seconds) {
    auto& jobs = building.ResourceCrafters[crafter.Id].queue;
    if (seconds <= 0 || jobs.empty()) return false;
    const DateTime now = Clock::UtcNow();
    if (IsNoDate(crafter.LastEndCycleTime) || now < crafter.LastEndCycleTime) crafter.LastEndCycleTime = now;
    const double left = GetResourceCrafterQueueTimeLeft(crafter, jobs, now);
    // The jobs are already due and only need a refresh, so no reduction is spent on them.
    if (left <= 0) return false;
    // Dates have a resolution of 100 ns, which would leave the last job unfinished.
    const double earlier = std::min<double>(seconds, left + 1e-6);
    // The reduction is limited to the time left, so a surplus doesn't turn into additional
    // automatic cycles: 500 seconds with 60 left move the date by just over 60.
    crafter.LastEndCycleTime = crafter.LastEndCycleTime - TimeSpan::Seconds(earlier);
    jobs.front().SnapCrafterData.LastEndCycleTime = crafter.LastEndCycleTime;
    // Finishes the jobs that are now due at once, instead of at the next regular refresh.
    RefreshCrafter(crafter, building);
    return true;
}

} // namespace Game
