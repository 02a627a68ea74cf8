#pragma once
// Badges of the active synergies. A tap shows the requirements and bonuses of all levels.

#include "Foundation/ToolsCollection/Requirements.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Rules/Services/TooltipControllerView.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class SynergyManager;
class SynergyPayoutManager;

class SynergyItemView final : public BaseItemToolTipView {
public:
    Ref<Text> synergyText;
    Ref<Image> synergyIcon, uiEffect;
    REFLECT_DERIVED(SynergyItemView, BaseItemToolTipView, synergyText, synergyIcon, uiEffect)
};
class SynergyBarView final : public TViewMono {
public:
    REFLECT(SynergyBarView)
};
class SynergyBarPresenter final : public BaseUIItemPresenter<SynergyBarView> {
public:
    SynergyBarPresenter(SynergyManager& manager, const SynergyPayoutManager& payouts,
                        const RequirementService& requirements, const SynergyBlueprint& synergies,
                        const RarityToAttributeBlueprint& rarities)
        : manager(manager), payouts(payouts), requirements(requirements), synergies(synergies), rarities(rarities) {}
    void BindData() override;

private:
    IItemToolTipModel ToolTipOf(const SynergyRecord& synergy, int level) const;

    SynergyManager& manager;
    const SynergyPayoutManager& payouts;
    const RequirementService& requirements;
    const SynergyBlueprint& synergies;
    const RarityToAttributeBlueprint& rarities;
    std::vector<Ref<SynergyItemView>> badges;
    int reached = -1; // sum of all synergy levels when last shown; -1: never shown
};

// Icon with a tooltip for a game term: counter type, enemy type, synergy.
struct CounterIconModel {
    std::string type; // a row of the table "CommonToolTip"
};
class CounterIconView final : public BaseItemToolTipView {
public:
    Ref<Image> icon;
    std::string tooltipKey; // the fixed term of this icon
    bool getFromModel = false;
    REFLECT_DERIVED(CounterIconView, BaseItemToolTipView, icon, tooltipKey, getFromModel)
};
class CounterIconPresenter final : public BaseUIItemPresenter<CounterIconView, CounterIconModel> {
public:
    explicit CounterIconPresenter(const CommonToolTipBlueprint& terms) : terms(terms) {}
    void BindData(const CounterIconModel& model) override;

private:
    const CommonToolTipBlueprint& terms;
};
class CounterIconAdapter final : public BasicListAdapter<CounterIconModel, CounterIconView, CounterIconPresenter> {};

void RegisterSynergyBar();

} // namespace Game
