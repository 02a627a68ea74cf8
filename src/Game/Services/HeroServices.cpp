// What makes heroes stronger: experience, and bonus stats of the table "ItemModifier".
#include "Engine/Base/Log.h"
#include "Game/Blueprints/Items.h"
#include "Game/Services/AssetKinds.h"
#include "Game/Services/OneCallServices.h"

namespace Game {

namespace {

// Gives the player a permanent-style bonus record made from a row of the modifier table. The
// asset's id names the row and its amount is the level, not a quantity. The derived class below
// reuses MakeBonus and changes only where the record goes.
class BonusModifierService : public IPayoutService {
public:
    BonusModifierService(IHeroProgress& heroes, const ItemModifierBlueprint& modifiers, const StatBlueprint& stats,
                         IEconomyTexts* texts)
        : heroes(heroes), modifiers(modifiers), stats(stats), texts(texts) {}

    std::string_view AssetType() const override { return "bonus_modifier"; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        heroes.AppendBonusStat(MakeBonus(*asset));
        co_return;
    }
    std::string GetPayoutDescription(const Asset& asset) const override {
        // The texts are optional; without them there is no description, but the payout itself
        // still works.
        if (!texts) return {};
        const ItemModifierRecord& record = modifiers.GetDataById(asset.AssetId);
        // The value is that of the level in the amount; a multiplying modifier shows it with a
        // percent sign, so 15 becomes "15%".
        std::string value = Format("{0}", record.GetLevelValue(ToInt(asset.Amount))) + (record.IsMultiply ? "%" : "");
        return texts->Localize("txt_Modifier_Increase_Unknown",
                               {texts->Localize(stats.GetDataById(record.StatName).ShortName, {}), value});
    }

protected:
    BonusStatRecord MakeBonus(const Asset& asset) const {
        const ItemModifierRecord& record = modifiers.GetDataById(asset.AssetId);
        BonusStatRecord bonus;
        bonus.Id = record.Id;
        // The level is clamped here, so an amount outside the table's levels does not get into the
        // record as it is.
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
    IEconomyTexts* texts;
};

// The same bonus, but for the one hero named by the asset. This needs an AscendAsset, since a
// plain asset carries no HeroId.
class AscendBonusModifierService : public BonusModifierService {
public:
    AscendBonusModifierService(IHeroProgress& heroes, const ItemModifierBlueprint& modifiers,
                               const StatBlueprint& stats, IEconomyTexts* texts)
        : BonusModifierService(heroes, modifiers, stats, texts) {}

    std::string_view AssetType() const override { return "ascend_bonus_modifier"; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        if (auto* ascension = dynamic_cast<AscendAsset*>(asset.get())) {
            heroes.CheckApplyHeroBonuses(ascension->HeroId, MakeBonus(*asset));
        } else {
            // An asset of another class is logged and grants nothing; the task still ends
            // normally, so the caller sees no failure.
            Log::Error("[AscendBonusModifierService] Asset is not AscendAsset");
        }
        co_return;
    }
};

} // namespace

void InstallHeroEconomy(Container& container) {
    InjectionUtils::BindAll<IPayoutService, BonusModifierService, AscendBonusModifierService>(container);
    // Experience needs no class of its own: one function grants the amount as a whole number, the
    // other names the text to show.
    BindPayout<IHeroProgress>(
        container, "Exp", [](auto& heroes, auto& asset) { heroes.ReceiveExp(ToInt(asset.Amount)); },
        [](auto&) { return PayoutLine{"txt_Payout_Exp"}; });
}

} // namespace Game
