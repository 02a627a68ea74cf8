/*
 * Fills the small widgets that describe an item: prices, stars, stats, modifiers and its shape on
 * the grid. The presenters take a model, look up its record and write texts, sprites and colours
 * into their view. Stats and modifiers share one number format. The stat presenter goes on
 * listening after it is bound and counts up or down to a new value, so its tween has to be stopped
 * when it is disposed of.
 */
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/LayoutGroup.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Game/Screens/Widgets/Widgets.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

// The key is also the fallback, so a missing translation shows the key instead of an empty text.
std::string TextOf(std::string_view key) {
    return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, key, key);
}

} // namespace

// Sprite and text colour change together: the dark label is meant for the gold button, the light
// one for slate.
void MakeGolden(Button& button, Text& label, bool isGolden) {
    button.Owner().Get<Image>()->Sprite = isGolden ? "button_gold" : "button_slate";
    label.Color = isGolden ? Color{0.29f, 0.14f, 0.06f, 1} : Color{0.96f, 0.95f, 0.91f, 1};
}

// ---- Price

void UpgradeCostItemPresenter::BindData(const UpgradeCostItemModel& model) {
    View->Icon->Sprite = assets.GetIcon(model.CostRecord.CostAssetId, model.CostRecord.PaymentType);
    View->Value->Value = Format("{0}", model.CostRecord.CostAmount);
    View->Value->Color = model.IsAffordable ? Color{1, 1, 1, 1} : Color{1, 0.35f, 0.3f, 1};
}

void UpgradeCostAdapter::Show(const std::vector<CostRecord>& costs, const TransactionManager& transactions) {
    std::vector<UpgradeCostItemModel> rows;
    // Each price is checked by itself at the time of the call. The rows do not follow later
    // changes of the balance; call Show again for that.
    for (const CostRecord& cost : costs) rows.push_back({cost, transactions.VerifyCost(cost)});
    InitItemAdapter(std::move(rows));
}

// ---- Stars

StarMonoController::StarDisplay StarMonoController::GetStarDisplay(int level) {
    if (level < 1) return {};
    // Five levels make one star, rounded up: levels 1 to 5 give one star, level 12 gives (12 + 4)
    // / 5 = 3.
    const int stars = (level + 4) / 5;
    // Five stars fill a colour tier, then the count starts again. Level 25 is 5 stars in tier 0;
    // level 26 is the sixth star, shown as 1 star in tier 1.
    return {(stars - 1) % 5 + 1, (stars - 1) / 5};
}

void StarMonoController::SetupStar(int level) {
    auto [count, tier] = GetStarDisplay(level);
    // Past the last colour the row stays full. With three colours, level 76 would be 1 star in
    // tier 3; it is shown as 5 stars in tier 2, so it does not look weaker than level 75.
    if (tier >= static_cast<int>(Colors.size())) {
        Log::Warning("Color tier {0} exceeds available sprites. Defaulting to last sprite.", tier);
        tier = static_cast<int>(Colors.size()) - 1;
        count = 5;
    }
    const float side = Owner().Get<RectTransform>()->Height();
    // Stars are created once and reused by later calls. The first five children are taken to be
    // stars, so no other object may stand among them.
    while (Owner().Children().size() < 5) {
        const auto place = static_cast<float>(Owner().Children().size());
        Object& star = Object::Create("star", &Owner());
        star.Require<RectTransform>().Pin({0.5f, 0.5f}, {(place - 2) * side, 0}, {side, side});
        auto& image = star.Add<Image>();
        image.Sprite = "star";
        image.PreserveAspect = true;
        image.Touchable = false;
    }
    // Centres the stars that are shown.
    for (int i = 0; i < 5; ++i) {
        Object& star = *Owner().Child(i);
        star.SetActive(i < count);
        star.Get<Image>()->Color = Colors[tier];
        // The offset depends on the number shown: 3 stars stand at -1, 0 and 1 sides from the
        // centre, 2 stars at -0.5 and 0.5.
        star.Get<RectTransform>()->AnchoredPosition = {
            (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * side, 0};
    }
}

// ---- Stat

std::string NormalizationString(float value, bool isPercentage) {
    // Percentages are stored as fractions, so 0.25 becomes "25%". Halves round to the even digit:
    // 0.125 as a plain number becomes 0.12.
    return isPercentage ? Format("{0}%", RoundHalfEven(value * 100.0, 2)) : Format("{0}", RoundHalfEven(value, 2));
}

void StatsItemPresenter::ShowValue(const StatsItemModel& model, float value) {
    std::string text = NormalizationString(value, model.IsPercentage);
    // The bonus is shown beside the value, not added to it; zero or a negative bonus is left out.
    if (model.StatBonus > 0)
        text += Format(" <color=#7BE08A>+{0}</color>", NormalizationString(model.StatBonus, model.IsPercentage));
    View->txtStatsValue->Value = std::move(text);
}

void StatsItemPresenter::BindData(const StatsItemModel& model) {
    const StatRecord& record = stats.GetDataById(model.StatName.ToString());
    // The first value appears at once; only later changes are animated.
    displayedValue = *model.StatValue;
    ShowValue(model, displayedValue);
    Localize(View->txtStatsName, DefaultTable, record.ShortName);
    View->imgIconStats->Sprite = record.Icon;
    subscriptions += model.StatValue->Subscribe([this, model](float value) {
        if (value == displayedValue) return;
        // Stops the former tween first, otherwise two of them would write to the same text.
        counting.Kill();
        counting = Tween::Float(displayedValue, value, View->numberTweenDuration,
                                [this, model](float now) { ShowValue(model, now); })
                       .SetOwner(View)
                       .SetUnscaled()
                       .OnComplete([this, value] { displayedValue = value; });
    });
}

void StatsItemPresenter::Dispose() {
    // The tween's callbacks use this presenter, so it has to stop before the rest is torn down.
    counting.Kill();
    BaseUIItemPresenter::Dispose();
}

// ---- Modifier

void ModifierStatItemPresenter::BindData(const ModifierStatItemModel& model) {
    // The empty first entry lets the level serve as the index; levels outside 1 to 4 show no
    // numeral.
    constexpr const char* levels[] = {"", "I", "II", "III", "IV"};
    const ItemModifierRecord& record = *model.Record;
    const StatRecord& stat = stats.GetDataById(record.StatName);
    const bool isHero = record.TargetType == Blueprints::TargetType::Character;

    // Stays empty for the other target types. A single weapon is shown by its localized name, a
    // group or subcategory by its raw id.
    std::string target;
    if (record.TargetType == Blueprints::TargetType::WeaponId) {
        target = TextOf(weapons.GetDataById(record.TargetId).Name);
    } else if (record.TargetType == Blueprints::TargetType::WeaponGroup ||
               record.TargetType == Blueprints::TargetType::SubCategory) {
        target = record.TargetId;
    }
    // A multiplier is always a percentage. Otherwise the stat decides, with separate flags for
    // characters and weapons.
    const bool isPercentage =
        record.IsMultiply || (isHero ? stat.IsPercentageStatCharacter : stat.IsPercentageStatWeapon);
    // The text key is built from the kind of change and the target type, so each combination in
    // use needs its own entry in the string table.
    Localize(View->Value, DefaultTable,
             Format("txt_Modifier_{0}_{1}", record.IsMultiply ? "Multiply" : "Increase", EnumText(record.TargetType)),
             TextOf(stat.ShortName), NormalizationString(model.StateValue, isPercentage), target);
    View->Level->Value = model.Level >= 1 && model.Level <= 4 ? levels[model.Level] : "";
    View->Icon->Sprite = assets.GetIcon(record.Id, "Modifier");
    View->overLayMask->Owner().SetActive(model.IsLock);
    // Two separate flags: ShowLockIcon decides whether the icon is seen, IsLock which sprite it
    // has.
    View->lockIcon->Owner().SetActive(model.ShowLockIcon);
    View->lockIcon->Sprite = model.IsLock ? View->spLock : View->spUnlock;
    subscriptions += View->lockButton->OnClick.Subscribe([model] {
        // Only reports the index; the lock display changes when the owner binds a new model.
        if (model.OnLockModifier) model.OnLockModifier(model.Index);
    });
}

// ---- Shape

void ShowItemShape(Object& parent, const Object& block, const ItemRecord& record) {
    // The block must not be a child of parent, or it would be destroyed here before it is copied.
    parent.DestroyChildren();
    const int columns = ToInt(record.Size.x);
    const float pitch = block.Get<RectTransform>()->Width();
    for (size_t i = 0; i < record.Shape.size(); ++i) {
        if (record.Shape[i] != 1) continue;
        Object& copy = block.Copy(&parent);
        copy.SetActive(true);
        // Shape lists the cells row by row. With 3 columns, index 4 is column 1, row 1.
        const Vector2 place{static_cast<float>(static_cast<int>(i) % columns),
                            static_cast<float>(static_cast<int>(i) / columns)};
        // Centres the shape on the parent. For a size of 3 by 2 the middle is (1, 0.5), so cell 0
        // lies at (-1, -0.5) and cell 5 at (1, 0.5), times the width of a block.
        copy.Get<RectTransform>()->AnchoredPosition = (place - (record.Size - Vector2{1, 1}) / 2) * pitch;
    }
}

void RegisterItemWidgets() {
    RegisterComponents<UpgradeCostItemView, UpgradeCostAdapter, StarMonoController, StatsItemView, ItemStatAdapter,
                       ModifierStatItemView, ModifierStatAdapter>();
    RegisterWidgets();
}

} // namespace Game
