// Payout services for experience and hero bonuses ("ItemModifier").
#include "Engine/Base/Log.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/FormatStatService.h"
#include "Game/Rules/UserData/OneCallServices.h"
#include "Game/Rules/UserData/UserData.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {

// Pays out a modifier as an active bonus of the current run. It enters the active list of the
// profile but not the hero's own `Modifiers`, so `InitializeBonuses`, which refills that list,
// doesn't bring it back.
class BonusModifierService : public IPayoutService {
public:
    BonusModifierService(UserDataManager& user, const ItemModifierBlueprint& modifiers, const StatBlueprint& stats)
        : user(user), modifiers(modifiers), stats(stats) {}

    std::string_view AssetType() const override { return StaticValue::PaymentPayoutType::BonusModifier; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        // The flags mean add, keep in the active list, and recalculate the entities at once.
        user.AppendBonusStat({MakeBonus(*asset)}, true, true, true);
        co_return;
    }
    // Builds a line from the short name of the stat and the value at the paid level.
    std::string GetPayoutDescription(const Asset& asset) const override {
        const ItemModifierRecord& record = modifiers.GetDataById(asset.AssetId);
        std::string stat = PayoutLine{stats.GetDataById(record.StatName).ShortName}.Text();
        // A value is shown as a percentage if it multiplies the stat or if the stat itself is
        // measured in percent.
        const bool isShare = record.IsMultiply || FormatStatService::CharacterStatIsPercentage(record.StatName);
        std::string value =
            FormatStatService::NormalizationString(record.GetLevelValue(ToInt(asset.Amount)), isShare, isShare);
        return PayoutLine{Texts::ModifierIncreaseUnknown, {stat, value}}.Text();
    }

protected:
    // Target and id come from the modifier's row, so the asset needs just an id and an amount.
    BonusStatRecord MakeBonus(const Asset& asset) const {
        const ItemModifierRecord& record = modifiers.GetDataById(asset.AssetId);
        BonusStatRecord bonus;
        bonus.Id = record.Id;
        // The amount of the asset is the level of the bonus, not a number of copies: an amount of
        // 3 asks for one bonus of level 3, within the limits of `ClampLevel`.
        bonus.Level = ItemModifierRecord::ClampLevel(ToInt(asset.Amount));
        bonus.PoolLevel = 1;
        bonus.TargetType = record.TargetType;
        bonus.TargetId = record.TargetId;
        return bonus;
    }

    // Protected because the derived service gives its bonus to a hero through the same manager.
    UserDataManager& user;

private:
    const ItemModifierBlueprint& modifiers;
    const StatBlueprint& stats;
};

// Shares the description and `MakeBonus` with the base, but stores the bonus with a particular
// hero, so it lasts beyond the current list of active bonuses.
class AscendBonusModifierService : public BonusModifierService {
public:
    AscendBonusModifierService(UserDataManager& user, const ItemModifierBlueprint& modifiers,
                               const StatBlueprint& stats)
        : BonusModifierService(user, modifiers, stats) {}

    std::string_view AssetType() const override { return StaticValue::PaymentPayoutType::AscendBonusModifier; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        // A plain `Asset` has no hero id. `HeroManager::UpgradeCharacter` creates the derived kind
        // and fills in `HeroId`.
        if (auto* ascension = dynamic_cast<AscendAsset*>(asset.get())) {
            user.CheckApplyHeroBonuses(ascension->HeroId, {MakeBonus(*asset)});
        } else {
            // Without a hero there is no receiver, so the bonus is dropped and the payout still
            // completes.
            Log::Error("[AscendBonusModifierService] Asset is not AscendAsset");
        }
        co_return;
    }
};

} // namespace

// Registers both modifier services under the common payout interface and adds experience as a
// small service made of two functions: one gives the amount to the user as a whole number, the
// other makes the text.
void InstallHeroPayouts(Container& container) {
    InjectionUtils::BindAll<IPayoutService, BonusModifierService, AscendBonusModifierService>(container);
    BindPayout<UserDataManager>(
        container, StaticValue::AssetDefaultType::Exp,
        [](auto& user, auto& asset) { user.ReceiveExp(ToInt(asset.Amount)); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutExp, {asset.Amount}};
        });
}

} // namespace Game
