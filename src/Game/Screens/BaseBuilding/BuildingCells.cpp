/*
 * Turns requirement and bonus records into row models and binds each row to a cell.
 * RequirementRows and BonusRows fill one shared model type, whose IsRequirement flag later sends
 * BindData down the requirement or the bonus path. A requirement shows progress and, while unmet,
 * a button that fires a deep link or else shows a toast; a bonus shows its amount and a tooltip.
 * Materials and conditions in text form have smaller presenters of their own.
 */
#include "Game/Screens/BaseBuilding/BuildingCells.h"

#include "Engine/Base/Log.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/Services/FormatStatService.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"

namespace Game {

// ---- Requirements and bonuses

std::vector<BuildingRequirementOrBonusItemModel> RequirementRows(const std::vector<RequirementsRecord>& wanted,
                                                                 const RequirementService& requirements) {
    std::vector<BuildingRequirementOrBonusItemModel> rows;
    for (const RequirementsRecord& one : wanted) {
        const auto info = requirements.GenerateRequirementInfo(one);
        // A requirement without info still gets its row, unmet and with a current amount of 0: one
        // that needs 5 reads 0/5.
        rows.push_back({.IsRequirement = true,
                        .ItemId = one.RequirementId,
                        .ItemType = one.RequirementType,
                        .CurrentAmount = info ? info->CurrentValue : 0,
                        .RequireAmount = one.RequirementValue,
                        .IsMet = info && info->IsMet});
    }
    return rows;
}

std::vector<BuildingRequirementOrBonusItemModel> BonusRows(const AssetList& bonuses) {
    std::vector<BuildingRequirementOrBonusItemModel> rows;
    // IsRequirement keeps its default of false, which is what sends these rows to BindBonus.
    // Entries are dereferenced unchecked, so the list must hold no null.
    for (const auto& bonus : bonuses)
        rows.push_back({.ItemId = bonus->AssetId, .ItemType = bonus->AssetType, .BonusAmount = bonus->Amount});
    return rows;
}

void BuildingRequirementOrBonusItemPresenter::BindData(const BuildingRequirementOrBonusItemModel& model) {
    // Both halves are set on every call, so a cell bound first to a requirement and then to a
    // bonus does not keep showing the old half.
    View->requirementObject->SetActive(model.IsRequirement);
    View->bonusObject->SetActive(!model.IsRequirement);
    model.IsRequirement ? BindRequirement(model) : BindBonus(model);
}

void BuildingRequirementOrBonusItemPresenter::BindRequirement(const BuildingRequirementOrBonusItemModel& model) {
    // A requirement has no tooltip; the empty model replaces the one a bonus may have left in this
    // cell.
    View->SetUpModel({});
    View->requirementIcon->Sprite =
        assets.GetBuildingRequirementIcon(model.ItemId, model.ItemType, static_cast<float>(model.RequireAmount));
    // Only the current amount goes through NumberFormat; the required one is printed as it is.
    View->requirementAmount->Value =
        Format("{0}/{1}", CurrenciesHelper::NumberFormat(model.CurrentAmount), model.RequireAmount);
    View->requirementAmount->Color = model.IsMet ? EnoughColor : TooLittleColor;
    if (View->go) View->go->SetActive(!model.IsMet);
    View->btnOpenDeeplink->Interactable = !model.IsMet;
    // Type and id are copied because the click comes after this call, when the model may be gone.
    // The presenter itself is captured by pointer and must outlive the subscription.
    subscriptions += View->btnOpenDeeplink->OnClick.Subscribe(
        [this, type = model.ItemType, id = model.ItemId] { HandleDeeplinkClick(type, id); });
}

void BuildingRequirementOrBonusItemPresenter::BindBonus(const BuildingRequirementOrBonusItemModel& model) {
    using namespace FormatStatService;
    namespace Bonus = StaticValue::PaymentPayoutType;
    const float amount = model.BonusAmount;
    std::string text;
    // For a player stat, the stat's id decides the number format, while the kind of bonus decides
    // whether a percent sign is added.
    if (model.ItemType == Bonus::PlayerPercentStat || model.ItemType == Bonus::PlayerFlatStat) {
        text = NormalizationString(amount, CharacterStatIsPercentage(model.ItemId), false);
        if (model.ItemType == Bonus::PlayerPercentStat) text += '%';
    } else if (IsBuildingBonusPercentage(model.ItemType)) {
        text = Format("{0}%", Normalization(amount, amount < 1, true)); // the table holds fractions of 1
    } else {
        text = Format("{0}", amount);
    }
    View->bonusAmount->Value = '+' + text;
    View->bonusIcon->Sprite = AssetService::GetBuildingBonusIcon(model.ItemId, model.ItemType);

    // The two texts have different keys: the title belongs to the concrete item, the description
    // to the whole type of bonus.
    const CommonToolTipRecord* title = tooltips.TryGetValue(model.ItemId);
    const CommonToolTipRecord* description = tooltips.TryGetValue(model.ItemType);
    // Room for workers belongs to one building; the Town Hall gives it to several.
    const bool isForHouse = title && model.ItemType == Bonus::WorkerCap;
    View->bonusHouse->Owner().SetActive(isForHouse);
    if (isForHouse) View->bonusHouse->Sprite = title->IconPath;
    // With either text missing the tooltip is disallowed, and its keys stay unset because the null
    // record must not be read.
    IItemToolTipModel tip{.AllowShowToolTip = title && description, .Icon = View->bonusIcon->Sprite};
    if (tip.AllowShowToolTip) {
        tip.TitleKey = title->Title;
        tip.DesKey = description->Description;
        tip.DesArgs = {model.ItemId, amount};
    }
    View->SetUpModel(std::move(tip));
}

void BuildingRequirementOrBonusItemPresenter::HandleDeeplinkClick(const std::string& type,
                                                                  const std::string& id) const {
    // A null link means that the table has no target for this type and id. Then the toast names
    // what is needed: the resource if the id is one, else the building, else the bare id.
    if (const std::string* link = links.GetDeeplinkId(type, id)) return signals.Fire(DeepLinkSignal{*link});
    const ResourceRecord* resource = resources.TryGetValue(id);
    const BuildingRecord* building = buildings.TryGetValue(id);
    toasts.ShowText(Texts::ToastMesRequireResource, Localized(resource   ? resource->Name
                                                              : building ? building->Name
                                                                         : id));
    Log::Info("DeeplinkId not found for {0} - {1}", type, id);
}

// ---- Materials and conditions

void BuildingMaterialItemPresenter::BindData(const BuildingMaterialItemModel& model) {
    // The id must be in the table: unlike the lookups above, this one returns a reference, and
    // there is no fallback.
    const ResourceRecord& resource = resources.GetDataById(model.resourceId);
    View->SetUpModel({.AllowShowToolTip = true,
                      .TitleKey = resource.Name,
                      .DesKey = resource.ShortDescription,
                      .Icon = resource.Icon});
}

void RequireItemPresenter::BindData(const RequireItemModel& model) {
    // Gives, for example, "Town Hall level (2/3)" for that description with amounts 2 and 3. The
    // icon follows isMet, not a comparison of the two amounts.
    View->requireText->Value =
        Format("{0} ({1}/{2})", model.requireDescription, model.currentAmount, model.requireAmount);
    View->requireIcon->Sprite = model.isMet ? View->metIcon : View->notMetIcon;
}

} // namespace Game
