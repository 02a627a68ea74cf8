/*
 * Splits a cell into an outer view and two nested ones, for the amount and for the progress, each
 * with its own presenter. ExcavationItemPresenter receives an ExcavationItemModel, chooses the
 * page and passes the crafter on in an ExcavationPanelModel. The models hold plain pointers to
 * crafter data that is owned elsewhere and changed through the shared managers. The outer
 * presenter holds the nested ones and disposes them together with itself.
 */
#pragma once
// Cell of one produced resource. States: no worker, choose amount, in progress, collect. It follows its crafter's
// state.

#include "Engine/UI/InputField.h"
#include "Engine/UI/Slider.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Screens/BaseBuilding/BuildingCells.h"

namespace Game {

// Not stored anywhere: StateOf derives it at each bind from the worker count, the queue and the
// waiting payout.
enum class UIResourceGenerateState { NoWorker, Generating, ReadyToCollect, Setting };

struct ExcavationPanelModel {
    // Written with Game:: because the field has the same name as its type. It must be set before
    // binding, as the presenters use it without a null check.
    Game::ResourceCrafterData* ResourceCrafterData = nullptr;
};

// ---- Amount

class ExcavationSettingView final : public TViewMono {
public:
    Ref<Button> startButton, addButton, minusButton;
    // Starts the chosen amount and finishes it at once, for a price that depends on its duration.
    Ref<PurchaseButton> finishButton;
    Ref<InputField> amountInputField;
    // Holds the chosen number of cycles; the presenter has no copy of it.
    Ref<Slider> amountSlider;
    Ref<ExcavationMaterialListAdapter> storageItemAdapter;
    Ref<Text> outputText; // what the chosen amount yields, and when
    REFLECT(ExcavationSettingView, startButton, addButton, minusButton, finishButton, amountInputField, amountSlider,
            storageItemAdapter, outputText)
};
class ExcavationSettingPresenter final : public BaseUIItemPresenter<ExcavationSettingView, ExcavationPanelModel> {
public:
    ExcavationSettingPresenter(const WalletManager& wallet, ResourceGeneratorManager& production,
                               ResourceGenerateService& service, TownManager& towns, ShopManager& shop,
                               ToastMessageService& toasts, IAssetInfo* info)
        : wallet(wallet), production(production), service(service), towns(towns), shop(shop), toasts(toasts),
          info(info) {}
    void BindData(const ExcavationPanelModel& model) override;

private:
    void CountCycles();
    // Writes the amount into slider and text field and then calls ShowInputs, which leaves both
    // alone. Use ShowInputs when a balance changes, so that a number being typed is not
    // overwritten.
    void BindRequirements(int amount);
    void ShowInputs(int amount);
    void ShowOutput(int amount);
    void BindFinishButton(int amount);
    int CyclesFrom(const CostRecord& cost) const; // cycles for which there is enough of this input

    const WalletManager& wallet;
    ResourceGeneratorManager& production;
    ResourceGenerateService& service;
    TownManager& towns;
    ShopManager& shop;
    ToastMessageService& toasts;
    // Handed to each input row for its info tap.
    IAssetInfo* info;
    // Null until BindData; the private methods rely on it being set.
    ResourceCrafterData* crafter = nullptr;
    // The first is never above the second, since it starts from that value and is then only
    // lowered.
    int maxGeneratePossible = 0, maxGenerateShowPossible = 0; // limit by all inputs, limit by the first input
};

// ---- Progress

class ExcavationGeneratingView final : public TViewMono {
public:
    Ref<PurchaseButton> speedUpButton, watchAdsButton;
    Ref<Button> cancelButton;
    Ref<Text> currentAmountText, timeLeft;
    Ref<Image> processBar;
    REFLECT(ExcavationGeneratingView, speedUpButton, watchAdsButton, cancelButton, currentAmountText, timeLeft,
            processBar)
};
// Works from a timer and not from events: each tick reads the queue again, so no job is kept
// between two ticks.
class ExcavationGeneratingPresenter final : public BaseUIItemPresenter<ExcavationGeneratingView, ExcavationPanelModel> {
public:
    ExcavationGeneratingPresenter(ResourceGeneratorManager& production, ResourceGenerateService& service,
                                  TownManager& towns, ShopManager& shop)
        : production(production), service(service), towns(towns), shop(shop) {}
    void BindData(const ExcavationPanelModel& model) override;

private:
    void ShowProgress(ResourceCrafterData& crafter);
    // Takes the seconds left for the whole queue, not just for the running job.
    void SellTimeOf(ResourceCrafterData& crafter, double left);

    ResourceGeneratorManager& production;
    ResourceGenerateService& service;
    TownManager& towns;
    ShopManager& shop;
    // Empty while no job runs. It lets the per-frame check notice the end without refreshing
    // production in every frame.
    std::optional<DateTime> end; // of the running job
};

// ---- Cell

struct ExcavationItemModel {
    Game::ResourceCrafterData* ResourceCrafterData = nullptr;
    bool IsLocked = false; // the building's level is too low
};
class ExcavationItemView final : public TViewMono {
public:
    Ref<Image> icon, face;
    Ref<Text> title, titleText;
    // These two pages are plain objects without presenters; their buttons belong to this view.
    Ref<Object> noWorkerView, readyToClaimView;
    Ref<ExcavationSettingView> settingView;
    Ref<ExcavationGeneratingView> generatingView;
    Ref<Button> claimButton, sendButton; // the second one sends a worker
    REFLECT(ExcavationItemView, icon, face, title, titleText, noWorkerView, readyToClaimView, settingView,
            generatingView, claimButton, sendButton)
};
class ExcavationItemPresenter final : public BaseUIItemPresenter<ExcavationItemView, ExcavationItemModel> {
public:
    ExcavationItemPresenter(Container& services, const ResourceBlueprint& resources, TownManager& towns,
                            ResourceGeneratorManager& production, ScreenManager& screens)
        : services(services), resources(resources), towns(towns), production(production), screens(screens) {}
    void BindData(const ExcavationItemModel& model) override;
    void Dispose() override;

private:
    UIResourceGenerateState StateOf(const ResourceCrafterData& crafter) const;

    // Passed to ShowPart together with the nested presenters below.
    Container& services;
    const ResourceBlueprint& resources;
    TownManager& towns;
    ResourceGeneratorManager& production;
    ScreenManager& screens;
    // Both stay empty until their page is first shown, so check them before use.
    std::shared_ptr<ExcavationSettingPresenter> settingPresenter;
    std::shared_ptr<ExcavationGeneratingPresenter> generatingPresenter;
};
class ExcavationAdapter final
    : public BasicListAdapter<ExcavationItemModel, ExcavationItemView, ExcavationItemPresenter> {};

void RegisterExcavationCells();

} // namespace Game
