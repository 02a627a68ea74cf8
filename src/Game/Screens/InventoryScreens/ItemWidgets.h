#pragma once
// Widgets of the item screens: prices, stars, stats, modifiers, item shapes.

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Observable.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Blueprints/Items.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class AssetService;
struct Item;

// Creates the presenter for a part of a screen.
template<class P> void MakePart(Container& container, std::shared_ptr<P>& part, auto& view) {
    part = container.Create<P>();
    part->SetView(view);
}

// Gold marks the recommended button, slate all others.
void MakeGolden(Button& button, Text& label, bool isGolden);

// ---- Price; red if the player can't pay it

struct UpgradeCostItemModel {
    Foundation::CostRecord CostRecord;
    bool IsAffordable = true;
};
class UpgradeCostItemView final : public TViewMono {
public:
    Ref<Image> Icon;
    Ref<Text> Value;
    REFLECT(UpgradeCostItemView, Icon, Value)
};
class UpgradeCostItemPresenter final : public BaseUIItemPresenter<UpgradeCostItemView, UpgradeCostItemModel> {
public:
    explicit UpgradeCostItemPresenter(const AssetService& assets) : assets(assets) {}
    void BindData(const UpgradeCostItemModel& model) override;

private:
    const AssetService& assets;
};
class UpgradeCostAdapter final
    : public BasicGridAdapter<UpgradeCostItemModel, UpgradeCostItemView, UpgradeCostItemPresenter> {
public:
    void Show(const std::vector<CostRecord>& costs, const TransactionManager& transactions);
};

// ---- Stars: up to five of one colour, then the next colour begins

class StarMonoController final : public Component {
public:
    std::vector<Color> Colors{{1, 0.8f, 0.25f, 1}, {1, 0.45f, 0.3f, 1}, {0.75f, 0.45f, 1, 1}, {0.35f, 0.85f, 1, 1}};
    REFLECT(StarMonoController, Colors)

    struct StarDisplay {
        int Count = 0, Tier = 0;
        bool operator==(const StarDisplay&) const = default;
    };
    static StarDisplay GetStarDisplay(int level); // for an item's initial level
    void SetupStar(int level);
};

// ---- Stat of a hero or an item; counted up when it changes

struct StatsItemModel {
    int Priority = 0;
    Name StatName;
    bool IsPercentage = false;
    float StatBonus = 0;
    std::shared_ptr<Observable<float>> StatValue = std::make_shared<Observable<float>>(0.f);
};
class StatsItemView final : public TViewMono {
public:
    Ref<Text> txtStatsName, txtStatsValue;
    Ref<Image> imgIconStats;
    float numberTweenDuration = 0.4f;
    REFLECT(StatsItemView, txtStatsName, txtStatsValue, imgIconStats, numberTweenDuration)
};
class StatsItemPresenter final : public BaseUIItemPresenter<StatsItemView, StatsItemModel> {
public:
    explicit StatsItemPresenter(const StatBlueprint& stats) : stats(stats) {}
    void BindData(const StatsItemModel& model) override;
    void Dispose() override;

private:
    void ShowValue(const StatsItemModel& model, float value);

    const StatBlueprint& stats;
    float displayedValue = 0;
    Tween counting;
};
class ItemStatAdapter final : public BasicGridAdapter<StatsItemModel, StatsItemView, StatsItemPresenter> {};

// At most two decimals; a percentage of 0.125 is "12.5%".
std::string NormalizationString(float value, bool isPercentage);

// ---- A modifier of an item

struct ModifierStatItemModel {
    int Index = 0, Level = 0; // displayed as a Roman number
    const ItemModifierRecord* Record = nullptr;
    float StateValue = 0;
    bool ShowLockIcon = true, IsLock = false;
    std::function<void(int index)> OnLockModifier;
};
class ModifierStatItemView final : public TViewMono {
public:
    Ref<Image> Icon, overLayMask, lockIcon;
    Ref<Text> Value, Level;
    Ref<Button> lockButton;
    Name spLock = "sign_lock_on", spUnlock = "sign_lock_off";
    REFLECT(ModifierStatItemView, Icon, overLayMask, lockIcon, Value, Level, lockButton, spLock, spUnlock)
};
class ModifierStatItemPresenter final : public BaseUIItemPresenter<ModifierStatItemView, ModifierStatItemModel> {
public:
    ModifierStatItemPresenter(const AssetService& assets, const WeaponBlueprint& weapons, const StatBlueprint& stats)
        : assets(assets), weapons(weapons), stats(stats) {}
    void BindData(const ModifierStatItemModel& model) override;

private:
    const AssetService& assets;
    const WeaponBlueprint& weapons;
    const StatBlueprint& stats;
};
class ModifierStatAdapter final
    : public BasicListAdapter<ModifierStatItemModel, ModifierStatItemView, ModifierStatItemPresenter> {};

// ---- Shape of an item in the backpack: a block for each of its cells, centred in the parent
void ShowItemShape(Object& parent, const Object& block, const ItemRecord& record);

void RegisterItemWidgets();

} // namespace Game
