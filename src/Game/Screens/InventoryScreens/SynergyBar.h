#pragma once
// Sets of the backpack: one badge for each that has begun. A tap tells what its levels need and give.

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
    int reached = -1; // levels of all sets together, as they were shown; below 0 nobody has looked yet
};

// A term of the game with its picture: a kind of damage, a kind of enemy, a set. A tap explains it.
struct CounterIconModel {
    std::string type; // of the table "CommonToolTip"
};
class CounterIconView final : public BaseItemToolTipView {
public:
    Ref<Image> icon;
    std::string tooltipKey; // what it always stands for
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
