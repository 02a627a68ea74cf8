// Payout services for experience and hero bonuses ("ItemModifier").
#include "Engine/Base/Log.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/FormatStatService.h"
#include "Game/Rules/Services/OneCallServices.h"

namespace Game {

namespace {

// Grants a hero bonus from a modifier row. The asset's id selects the row and its amount is the
// level, not a quantity: an amount of 3 gives one bonus of level 3, not three bonuses.
class BonusModifierService : public IPayoutService {
public:
    BonusModifierService(IHeroProgress& heroes, const ItemModifierBlueprint& modifiers, const StatBlueprint& stats)
        : heroes(heroes), modifiers(modifiers), stats(stats) {}

    std::string_view AssetType() const override { return StaticValue::PaymentPayoutType::BonusModifier; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        heroes.AppendBonusStat(MakeBonus(*asset));
        co_return;
    }
    std::string GetPayoutDescription(const Asset& asset) const override {
        const ItemModifierRecord& record = modifiers.GetDataById(asset.AssetId);
        // The stat's name is turned into text first because it becomes an argument of the line
        // built below.
        std::string stat = PayoutLine{stats.GetDataById(record.StatName).ShortName}.Text();
        // A multiplying modifier is shown as a share even if its stat normally is not one: 0.25
        // then reads 25% instead of 0.25.
        const bool isShare = record.IsMultiply || FormatStatService::CharacterStatIsPercentage(record.StatName);
        std::string value =
            FormatStatService::NormalizationString(record.GetLevelValue(ToInt(asset.Amount)), isShare, isShare);
        return PayoutLine{Texts::ModifierIncreaseUnknown, {stat, value}}.Text();
    }

protected:
    // Used by both services, so that a bonus looks the same whichever way it reaches a hero. It
    // refers to the row by id and level and does not copy the row's value.
    BonusStatRecord MakeBonus(const Asset& asset) const {
        const ItemModifierRecord& record = modifiers.GetDataById(asset.AssetId);
        BonusStatRecord bonus;
        bonus.Id = record.Id;
        // The amount comes from reward data, so the level is brought into the valid range before a
        // hero gets it.
        bonus.Level = ItemModifierRecord::ClampLevel(ToInt(asset.Amount));
        bonus.PoolLevel = 1;
        bonus.TargetType = record.TargetType;
        bonus.TargetId = record.TargetId;
        return bonus;
    }

    IHeroProgress& heroes;

private:
    const ItemModifierBlueprint& modifiers;
    const StatBlueprint& stats;
};

// Builds the same bonus and description, but gives it to the hero named in the asset instead of
// the selected one.
class AscendBonusModifierService : public BonusModifierService {
public:
    AscendBonusModifierService(IHeroProgress& heroes, const ItemModifierBlueprint& modifiers,
                               const StatBlueprint& stats)
        : BonusModifierService(heroes, modifiers, stats) {}

    std::string_view AssetType() const override { return StaticValue::PaymentPayoutType::AscendBonusModifier; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        // Only an AscendAsset carries a hero id. Any other asset is logged and grants nothing, yet
        // the task still ends normally.
        if (auto* ascension = dynamic_cast<AscendAsset*>(asset.get())) {
            heroes.CheckApplyHeroBonuses(ascension->HeroId, MakeBonus(*asset));
        } else {
            Log::Error("[AscendBonusModifierService] Asset is not AscendAsset");
        }
        co_return;
    }
};

} // namespace

// Experience needs no class of its own: two small functions grant it and describe it. The grant
// converts the amount to an integer, while the description receives it as it is.
void InstallHeroEconomy(Container& container) {
    InjectionUtils::BindAll<IPayoutService, BonusModifierService, AscendBonusModifierService>(container);
    BindPayout<IHeroProgress>(
        container, StaticValue::AssetDefaultType::Exp,
        [](auto& heroes, auto& asset) { heroes.ReceiveExp(ToInt(asset.Amount)); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutExp, {asset.Amount}};
        });
}

} // namespace Game
