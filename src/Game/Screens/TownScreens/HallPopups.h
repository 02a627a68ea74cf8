/*
 * Declares three popups, each as a view with reflected widgets and a presenter that fills it. The
 * presenters get what they read through their constructors and keep it as references, which have
 * to outlive them. Two are opened with a building plot and the third with an empty model, since
 * its input is typed by the player.
 */
#pragma once
// Popups of the Town Hall (`CentralCommandPresenter`), the hero list (`BastionBuildingPresenter`) and a check of an
// entered amount (`AddFundPresenter`). The last two have no building; deep links open them.

#include "Engine/UI/InputField.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Screens/BaseBuilding/BuildingCells.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"
#include "Game/Screens/HeroScreens/HeroCards.h"

namespace Game {

class MiscParam;
class PayServices;

class CentralCommandView final : public FunctionBuildingView {
public:
    Ref<BuildingRequirementOrBonusAdapter> currentLevelBonus;
    Ref<HeaderBuildingView> headerBuildingView;
    Ref<Button> upgradeButton;
    // Written only while there is a higher level to build.
    Ref<Text> upgradeTimeText;
    Ref<Object> most; // shown at the highest level
    REFLECT_DERIVED(CentralCommandView, FunctionBuildingView, currentLevelBonus, headerBuildingView, upgradeButton,
                    upgradeTimeText, most)
};
class CentralCommandPresenter final : public FunctionBuildingPresenter<CentralCommandView, BuildingPlotModel> {
public:
    explicit CentralCommandPresenter(TownManager& towns) : towns(towns) {}
    Task<> BindData(const BuildingPlotModel& plot) override;

private:
    TownManager& towns;
    // Kept as a member so that the nested header lives as long as the popup and a later binding
    // can use it again.
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
};

class BastionBuildingView final : public FunctionBuildingView {
public:
    Ref<HeroItemListAdapter> heroItemListAdapter;
    Ref<Button> btnClose;
    REFLECT_DERIVED(BastionBuildingView, FunctionBuildingView, heroItemListAdapter, btnClose)
};
class BastionBuildingPresenter final : public FunctionBuildingPresenter<BastionBuildingView, BuildingPlotModel> {
public:
    explicit BastionBuildingPresenter(const CharacterBlueprint& heroes) : heroes(heroes) {}
    Task<> BindData(const BuildingPlotModel& plot) override;

private:
    // Replaces the whole list with one card for each id in the blueprint, whichever hero has
    // changed.
    void ShowHeroes();

    const CharacterBlueprint& heroes;
};

// Tells whether the player can pay an entered amount. Nothing is paid.
struct AddFundModel {
    // Has no fields, but the presenter's base still needs a model type.
    REFLECT(AddFundModel)
};
class AddFundView final : public FunctionBuildingView {
public:
    // Can be pressed only while the entered amount is payable. A press closes the popup.
    Ref<Button> confirmButton;
    Ref<InputField> inputField;
    Ref<Text> descriptionText;
    REFLECT_DERIVED(AddFundView, FunctionBuildingView, confirmButton, inputField, descriptionText)
};
class AddFundPresenter final : public FunctionBuildingPresenter<AddFundView, AddFundModel> {
public:
    AddFundPresenter(const PayServices& pay, const MiscParam& params) : pay(pay), params(params) {}
    Task<> BindData(const AddFundModel& model) override;

private:
    // Takes the raw text, not a number, so that empty and unreadable input can be told apart from
    // an amount too high to pay.
    void Check(const std::string& amount);

    const PayServices& pay;
    // Supplies the currency in which the amount is checked.
    const MiscParam& params;
};

void RegisterHallPopups();

} // namespace Game
