/*
 * Fills three popups that share a frame: one shows a building's level, upgrade time and bonuses,
 * one lists the heroes, and one judges an amount while it's typed. Each binds its frame first and
 * then adds its content and subscriptions. The hero list and the amount check put their drawing
 * into a private method, so that a subscription can repeat it.
 */
#include "Game/Screens/TownScreens/HallPopups.h"

#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

Task<> CentralCommandPresenter::BindData(const BuildingPlotModel& plot) {
    BindFrame(plot);
    const BuildingInfo& house = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex)->BuildingInfo;
    const BuildingRecord& building = towns.GetBuildingRecord(house.BuildingBlueprintId);
    subscriptions += BindUpgradeButton(*View->upgradeButton, towns, Screens(), plot, [this] { CloseView(); });
    // Guards the lookup of the next level's record. At level 3 of 10 the time comes from record 4;
    // at level 10 no record 11 is requested.
    const bool canGrow = house.Level < building.GetMaxLevel();
    if (canGrow) {
        const float seconds = building.GetLevelRecord(house.Level + 1).TimeToBuild;
        View->upgradeTimeText->Value = FormatNumberHelper::ToTimeString(TimeSpan::Seconds(seconds));
    }
    // The mark is optional in the view, so it's checked before use.
    if (View->most) View->most->SetActive(!canGrow);
    View->currentLevelBonus->InitItemAdapter(BonusRows(towns.GetAllBonusBuildingId(building.Id, house.Level)));
    ShowPart(headerBuildingPresenter, *View->headerBuildingView, HeaderBuildingModel{building.Id, house.Level});
    return {};
}

Task<> BastionBuildingPresenter::BindData(const BuildingPlotModel& plot) {
    BindFrame(plot);
    // Also when it is in front again: a hero may have been promoted, unlocked or selected in the popup above.
    subscriptions += Screens().CurrentActiveScreen.Subscribe([this](const auto& front) {
        // The list isn't filled anywhere else, so its first display depends on this subscription
        // too.
        if (front.get() == this) ShowHeroes();
    });
    return {};
}

void BastionBuildingPresenter::ShowHeroes() {
    std::vector<HeroItemModel> cards;
    for (const std::string& id : heroes.GetAllHeroIds()) cards.push_back({id});
    View->heroItemListAdapter->InitItemAdapter(std::move(cards));
}

Task<> AddFundPresenter::BindData(const AddFundModel& model) {
    BindFrame(model);
    // The field is cleared before the subscription exists, so the first state is set by the direct
    // call of `Check` below.
    View->inputField->Set("", false);
    Check("");
    subscriptions += View->inputField->OnChanged.Subscribe([this](const std::string& amount) { Check(amount); });
    subscriptions += View->confirmButton->OnClick.Subscribe([this] { CloseView(); });
    return {};
}

void AddFundPresenter::Check(const std::string& text) {
    const std::optional<int> amount = ParseInt(text);
    // The order of the tests matters: the amount is read only if the text was a number, and a
    // negative one is refused before the wallet is asked. An input of -5 therefore never reaches
    // `VerifyCosts`, while 0 does.
    const bool canPay =
        amount && *amount >= 0 &&
        pay.VerifyCosts({{params.DefaultCurrency, static_cast<float>(*amount), PaymentTypes::Currency}});
    View->confirmButton->Interactable = canPay;
    // An empty field gets the same text as a payable amount, so the player sees no complaint
    // before typing.
    Localize(View->descriptionText, DefaultTable,
             canPay || text.empty() ? "town_fund_no_worker" : "town_fund_too_much");
}

void RegisterHallPopups() { RegisterScreens<AddFundPresenter, BastionBuildingPresenter, CentralCommandPresenter>(); }

} // namespace Game
