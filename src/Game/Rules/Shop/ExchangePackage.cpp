#include "Game/Rules/Shop/ExchangePackage.h"

#include "Game/Rules/Services/DateTimeExtension.h"

namespace Game {

namespace {
constexpr DateTime NeverRefreshes(3'155'378'975'999'999'999, DateKind::Unspecified); // the last of all dates
constexpr TimeSpan Endless{std::numeric_limits<int64_t>::max()};
} // namespace

// ---- An option

PurchaseOptionData::PurchaseOptionData(const PurchaseOptionRecord& record)
    : OptionIndex(record.PurchaseOptionIndex), Record(&record) {
    if (!IsLimited()) return;
    LastRefreshTime =
        IsOneTimePurchase() ? NeverRefreshes : GetNearestTimeFromPeriod(Clock::UtcNow(), record.RefreshLimitTime);
}

bool PurchaseOptionData::IsExist() const {
    return Record && (Record->LimitAmount < 1 || PurchasedAmount < Record->LimitAmount || Record->RefreshLimitTime > 0);
}

TimeSpan PurchaseOptionData::RefreshIn() const {
    if (!Record || Record->RefreshLimitTime < 1) return Endless;
    return LastRefreshTime + TimeSpan::Seconds(Record->RefreshLimitTime) - Clock::UtcNow();
}

bool PurchaseOptionData::IsAvailableToPurchase(bool& isJustRefresh) {
    isJustRefresh = false;
    if (!IsLimited()) return true;
    if (Record->RefreshLimitTime > 0) {
        NormalizeRefreshTime();
        isJustRefresh = CheckRefresh();
    }
    return PurchasedAmount < Record->LimitAmount;
}

// Tables may have changed a limit for ever into one that refreshes. A period that begins later than now comes from a
// clock that was wrong then; what was bought in it counts for the present one.
void PurchaseOptionData::NormalizeRefreshTime() {
    if (LastRefreshTime.Kind == DateKind::Local) LastRefreshTime = LastRefreshTime.ToUtc();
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

// ---- A package

ExchangePackageData::ExchangePackageData(const ExchangePackageRecord& record, const std::string& instanceId)
    : InstancePackageId(instanceId.empty() ? record.PackageId : instanceId), BlueprintId(record.PackageId),
      Record(&record) {
    InitializePurchaseOptions();
    if (record.DefaultUnlock) Unlock();
}

void ExchangePackageData::InitializePurchaseOptions() {
    PurchaseOptions.clear();
    for (const auto& option : Record->PurchaseOptions) PurchaseOptions.emplace_back(option);
}

void ExchangePackageData::UpdateRecord(const ExchangePackageRecord& record) {
    Record = &record;
    if (PurchaseOptions.size() != record.PurchaseOptions.size()) return InitializePurchaseOptions();
    for (size_t i = 0; i < PurchaseOptions.size(); ++i) PurchaseOptions[i].Record = &record.PurchaseOptions[i];
}

void ExchangePackageData::Unlock() {
    IsUnlocked = true;
    EndTime = Record->AvailableTime > 0 ? Clock::Now() + TimeSpan::Seconds(Record->AvailableTime) : DateTime();
}

bool ExchangePackageData::IsExistPurchaseOption() const {
    return std::ranges::any_of(PurchaseOptions, &PurchaseOptionData::IsExist);
}

std::vector<PayoutRecord> ExchangePackageData::GetPayouts() const {
    if (CachedGeneratedPayoutAssets.empty()) return Record->Payouts;
    std::vector<PayoutRecord> payouts;
    for (const auto& asset : CachedGeneratedPayoutAssets)
        payouts.emplace_back(asset->AssetId, ToInt(asset->Amount), asset->AssetType);
    return payouts;
}

TimeSpan ExchangePackageData::RemainingTime() const { return EndTime.Ticks == 0 ? Endless : EndTime - Clock::Now(); }

} // namespace Game
