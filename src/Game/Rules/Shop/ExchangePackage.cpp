/*
 * Tracks how often a package can still be bought and how long it stays available. Options and
 * packages point into the rows of the table, so UpdateRecord must link them again after loading.
 * No timer runs: a period that is over is noticed when IsAvailableToPurchase is called. Option
 * periods are counted in UTC, but the end of a package in local time.
 */
#include "Game/Rules/Shop/ExchangePackage.h"

#include "Game/Rules/Services/DateTimeExtension.h"

namespace Game {

namespace {
constexpr DateTime NeverRefreshes(3'155'378'975'999'999'999, DateKind::Unspecified); // the latest possible date
constexpr TimeSpan Endless{std::numeric_limits<int64_t>::max()};
} // namespace

// ---- PurchaseOptionData

PurchaseOptionData::PurchaseOptionData(const PurchaseOptionRecord& record)
    : OptionIndex(record.PurchaseOptionIndex), Record(&record) {
    // An option without a limit has no period, so its refresh time stays at the default.
    if (!IsLimited()) return;
    LastRefreshTime =
        IsOneTimePurchase() ? NeverRefreshes : GetNearestTimeFromPeriod(Clock::UtcNow(), record.RefreshLimitTime);
}

// A limit of 3 with 3 purchases still exists if it has a refresh period, and is gone for good if
// it has none. A limit below 1 means unlimited.
bool PurchaseOptionData::IsExist() const {
    return Record && (Record->LimitAmount < 1 || PurchasedAmount < Record->LimitAmount || Record->RefreshLimitTime > 0);
}

// Zero or negative once the period is over, which is what CheckRefresh tests.
TimeSpan PurchaseOptionData::RefreshIn() const {
    if (!Record || Record->RefreshLimitTime < 1) return Endless;
    return LastRefreshTime + TimeSpan::Seconds(Record->RefreshLimitTime) - Clock::UtcNow();
}

bool PurchaseOptionData::IsAvailableToPurchase(bool& isJustRefresh) {
    isJustRefresh = false;
    if (!IsLimited()) return true;
    if (Record->RefreshLimitTime > 0) {
        // Must come before CheckRefresh, which calculates with the start time that is repaired
        // here.
        NormalizeRefreshTime();
        isJustRefresh = CheckRefresh();
    }
    return PurchasedAmount < Record->LimitAmount;
}

// A newer table may have given a permanent limit a refresh period. If the period begins in the future, the device's
// clock was wrong: it begins now, and keeps its purchases.
void PurchaseOptionData::NormalizeRefreshTime() {
    if (LastRefreshTime.Kind == DateKind::Local) LastRefreshTime = LastRefreshTime.ToUtc();
    // A time that was not local is taken as UTC without shifting it.
    LastRefreshTime.Kind = DateKind::Utc;
    const DateTime now = Clock::UtcNow();
    if (LastRefreshTime.Ticks == 0 || LastRefreshTime > now)
        LastRefreshTime = GetNearestTimeFromPeriod(now, Record->RefreshLimitTime);
}

bool PurchaseOptionData::CheckRefresh() {
    if (RefreshIn().Ticks > 0) return false;
    PurchasedAmount = 0;
    LastRefreshTime = GetNearestTimeFromPeriod(LastRefreshTime, Record->RefreshLimitTime);
    return true;
}

// ---- ExchangePackageData

ExchangePackageData::ExchangePackageData(const ExchangePackageRecord& record, const std::string& instanceId)
    : InstancePackageId(instanceId.empty() ? record.PackageId : instanceId), BlueprintId(record.PackageId),
      Record(&record) {
    InitializePurchaseOptions();
    if (record.DefaultUnlock) Unlock();
}

// Starts from the table alone, so purchase counts are lost.
void ExchangePackageData::InitializePurchaseOptions() {
    PurchaseOptions.clear();
    for (const auto& option : Record->PurchaseOptions) PurchaseOptions.emplace_back(option);
}

void ExchangePackageData::UpdateRecord(const ExchangePackageRecord& record) {
    Record = &record;
    // Options are matched by position. With 3 saved and 2 in the table they cannot be paired, so
    // they are rebuilt; with equal numbers the purchases are kept.
    if (PurchaseOptions.size() != record.PurchaseOptions.size()) return InitializePurchaseOptions();
    for (size_t i = 0; i < PurchaseOptions.size(); ++i) PurchaseOptions[i].Record = &record.PurchaseOptions[i];
}

void ExchangePackageData::Unlock() {
    IsUnlocked = true;
    // Counts from this call, so unlocking again restarts the time. Without an AvailableTime the
    // default date means no end.
    EndTime = Record->AvailableTime > 0 ? Clock::Now() + TimeSpan::Seconds(Record->AvailableTime) : DateTime();
}

bool ExchangePackageData::IsExistPurchaseOption() const {
    return std::ranges::any_of(PurchaseOptions, &PurchaseOptionData::IsExist);
}

std::vector<PayoutRecord> ExchangePackageData::GetPayouts() const {
    // A payout rolled in advance takes precedence over the table's.
    if (CachedGeneratedPayoutAssets.empty()) return Record->Payouts;
    std::vector<PayoutRecord> payouts;
    for (const auto& asset : CachedGeneratedPayoutAssets)
        payouts.emplace_back(asset->AssetId, ToInt(asset->Amount), asset->AssetType);
    return payouts;
}

TimeSpan ExchangePackageData::RemainingTime() const { return EndTime.Ticks == 0 ? Endless : EndTime - Clock::Now(); }

} // namespace Game
