/*
 * Declares the cards, view and presenter of the upgrade popup, and the models passed between them.
 * A caller gives the popup a mode and an item id; the presenter turns inventory items into card
 * models, and the callbacks in those models bring clicks back to it. The presenter holds all the
 * state and the view only references to its parts. A card can show changed values while the real
 * item stays as it is.
 */
#pragma once
// Developers' popup for star and rarity upgrades, with a preview of the result. Players use
// `Game/Screens/ItemUpgrades`.
//
//     screens.OpenScreen<ItemUpgradePreviewPopupPresenter>(
//         ItemUpgradePreviewPopupModel{ItemUpgradePreviewMode::Rarity, item->Id}).Forget();

#include "Engine/UI/Slider.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Game/Screens/InventoryScreens/ItemCard.h"
#include "Game/Screens/Widgets/Tabs.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

// ---- Cards: an item as it is, or as it would be after the upgrade

struct ItemUpgradePreviewCardModel : BaseCardItemModel {
    // CanUpgrade starts as true so that a card used only for display is not greyed out. False
    // makes it grey but does not block clicks.
    bool IsSelected = false, CanUpgrade = true;
    std::string BadgeText; // empty: "selected" or "upgradable", depending on the item
    // Wins over BadgeText: a hidden badge stays hidden even if a text is given.
    bool HideBadge = false;
    std::shared_ptr<Item> DisplayItem; // shown instead of the real item
    // These overrides apply to a clone of the item and only if DisplayItem is null. An empty
    // optional keeps the real value.
    std::optional<Rarity> DisplayRarity;
    std::optional<int> DisplayInitialLevel, DisplayLevel;
    // Empty keeps the power text written by SetupData, so this field cannot be used to blank it.
    std::string PowerTextOverride;
};
class ItemUpgradePreviewCardPresenter final
    : public BaseItemCardItemPresenter<BaseItemCardView, ItemUpgradePreviewCardModel> {
public:
    using BaseItemCardItemPresenter::BaseItemCardItemPresenter;
    void BindData(const ItemUpgradePreviewCardModel& model) override;

private:
    static std::shared_ptr<Item> ResolveDisplayItem(const ItemUpgradePreviewCardModel& model);
    // Const only for the presenter: it still creates or changes the badge object below the view.
    void ShowBadge(const ItemUpgradePreviewCardModel& model) const;
};
// Serves both grids of the popup, the item list and the star materials.
class ItemUpgradePreviewCardAdapter final
    : public BasicGridAdapter<ItemUpgradePreviewCardModel, BaseItemCardView, ItemUpgradePreviewCardPresenter> {};

// ---- Popup

enum class ItemUpgradePreviewMode { Star, Rarity };
// The values follow the order of the filter tabs, because OnViewReady casts a tab's sibling index
// to this type.
enum class StarMaterialFilter { Eligible, Selected, All };
// The mode is cast both ways, from a tab index in OnViewReady and to one in Render. A new mode
// therefore needs a tab at the same position.
REFLECT_ENUM(ItemUpgradePreviewMode, Star, Rarity)

struct ItemUpgradePreviewPopupModel {
    ItemUpgradePreviewMode Mode = ItemUpgradePreviewMode::Star;
    // Empty opens the popup without a selection. An id that is not a candidate is replaced by the
    // first candidate, if there is one.
    std::string SelectedItemId;
    REFLECT(ItemUpgradePreviewPopupModel, Mode, SelectedItemId)
};

class AmountSliderRow final : public TViewMono {
public:
    Ref<Image> icon;
    Ref<Text> Label, Amount;
    // The type is qualified because the member has the same name, which would otherwise hide it
    // inside this class.
    Ref<Engine::Slider> Slider;
    REFLECT(AmountSliderRow, icon, Label, Amount, Slider)
};

class ItemUpgradePreviewPopupView final : public BaseView {
public:
    Ref<Text> Title, ItemListTitle, LastResult;
    Ref<Button> CloseButton, UpgradeActionButton;
    Ref<TabGroup> modes, filters; // tabs of the popup, and filters of the star materials
    Ref<ItemUpgradePreviewCardAdapter> ItemCardGridAdapter;
    // Render shows at most one of StarPreview and RarityPreview, and NoItemText when there is no
    // item for either.
    Ref<Object> EmptyInventoryText, NoItemText, StarPreview, RarityPreview;
    // Star upgrade
    Ref<Text> StarTreeTitle, StarTreeAvailable, EmptyMaterialNeed, StarTreeMaterialCount, StarUpgradeDetailsText;
    // Plain card views without logic of their own; OnViewReady attaches a card presenter to each.
    Ref<BaseItemCardView> SourceItem, ResultItem, SelectedMaterialItem;
    Ref<Object> StarMergeTree, EmptyStarTreeMaterial, StarMaterialPicker, NoStarMaterials;
    Ref<Button> AutoStarMaterialButton, ClearStarMaterialButton;
    Ref<ItemUpgradePreviewCardAdapter> StarMaterialCardGridAdapter;
    // Rarity upgrade
    Ref<Text> RarityUpgradeDetailsText;
    Ref<BaseItemCardView> CurrentInventoryItemCard, AfterSuccessInventoryItemCard;
    Ref<AmountSliderRow> firstSliderRow, secondSliderRow;
    // Repeats each Ref declared above; a new one has to be added here too, or reflection does not
    // know it.
    REFLECT_DERIVED(ItemUpgradePreviewPopupView, BaseView, Title, ItemListTitle, LastResult, CloseButton,
                    UpgradeActionButton, modes, filters, ItemCardGridAdapter, EmptyInventoryText, NoItemText,
                    StarPreview, RarityPreview, StarTreeTitle, StarTreeAvailable, EmptyMaterialNeed,
                    StarTreeMaterialCount, StarUpgradeDetailsText, SourceItem, ResultItem, SelectedMaterialItem,
                    StarMergeTree, EmptyStarTreeMaterial, StarMaterialPicker, NoStarMaterials, AutoStarMaterialButton,
                    ClearStarMaterialButton, StarMaterialCardGridAdapter, RarityUpgradeDetailsText,
                    CurrentInventoryItemCard, AfterSuccessInventoryItemCard, firstSliderRow, secondSliderRow)
};

// Each handler changes the members first and calls Render afterwards, so the view never has to be
// patched piece by piece. Code that changes the selected item must also drop the chosen star
// materials, which belong to one item only.
class ItemUpgradePreviewPopupPresenter final
    : public BasePopupPresenter<ItemUpgradePreviewPopupView, ItemUpgradePreviewPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "ItemUpgradePreviewPopupView", .IsEnableBlur = false, .IsOverlay = true};

    ItemUpgradePreviewPopupPresenter(Container& container, InventoryManager& inventory, ItemService& items,
                                     ItemStarUpgradeService& stars, ItemRarityUpgradeService& rarities,
                                     TransactionManager& transactions, const AssetService& assets)
        : container(container), inventory(inventory), items(items), stars(stars), rarities(rarities),
          transactions(transactions), assets(assets) {}

    void OnViewReady() override;
    // Resets the selection, the materials and the result text, but keeps the material filter and
    // the rarity amounts.
    Task<> BindData(const ItemUpgradePreviewPopupModel& model) override;

private:
    using ItemPtr = std::shared_ptr<Item>;
    // Passed around as an optional: no value means that the star plan asks for no materials.
    struct MaterialRequirement {
        int Star = 0, Count = 0;
    };

    void Render(); // shows everything anew
    void SetMode(ItemUpgradePreviewMode newMode);

    // ---- Item selection
    struct Candidate {
        // Declared through the alias, because the member itself takes the name Item within this
        // struct.
        ItemPtr Item;
        // Holds for the mode and the rarity amounts at the time of the call. Candidates are not
        // cached, so ask again after either has changed.
        bool CanUpgrade = false;
    };
    std::vector<Candidate> GetCandidateItems() const; // upgradable items first
    bool CanCurrentModeUpgrade(const Item& item) const;
    // Keeps a selection that is still a candidate. Otherwise selects the first candidate, or
    // nothing if selectFallback is false or the list is empty.
    void EnsureSelectedItem(bool selectFallback);
    ItemPtr GetSelectedItem() const;
    void SelectItem(const std::string& id);
    void ShowCandidates();

    // ---- Upgrade
    Task<> OnUpgradeClicked();
    // The item is taken by value so that the coroutine shares its ownership; a reference could
    // dangle while it is suspended.
    Task<std::string> UpgradeStar(ItemPtr item); // returns the result as text
    Task<std::string> UpgradeRarity(ItemPtr item);
    // The label is a key of the string table, not finished text.
    void ShowAction(bool isPossible, std::string_view label);

    // ---- Star upgrade, and its materials
    void BuildStarPreview(const ItemPtr& item);
    void ShowMaterials(const ItemPtr& item, const MaterialRequirement& needed);
    static std::optional<MaterialRequirement> TryGetStarMaterialRequirement(const ItemStarUpgradePlan& plan);
    std::vector<std::string> EligibleIds(const Item& item, int star) const;
    void PruneSelectedStarMaterials(const Item& item, const MaterialRequirement& needed);
    void ToggleStarMaterial(const ItemPtr& material, const MaterialRequirement& needed);
    void AutoChooseStarMaterials();
    std::vector<ItemPtr> GetStarMaterialPickerItems(const Item& item, int star,
                                                    const std::vector<std::string>& eligible) const;
    std::string FormatCost(const CostRecord& cost) const;
    std::string FormatStarCost(const Item& item, const CostRecord& cost) const;

    // ---- Rarity upgrade, and its material
    void BuildRarityPreview(const ItemPtr& item);
    void ClampRarityAmounts(const Item& item);
    int GetMaxUsefulRarityAmount(const ItemRarityUpgradeRecord& record, const ItemRarityUpgradeCostRecord& cost) const;
    std::string DescribeRarity(Item& item, const ItemRarityUpgradePlan& plan) const;

    std::string NameOf(const Item& item) const; // with the beginning of its id

    // The presenter owns none of these services; they must outlive it.
    Container& container;
    InventoryManager& inventory;
    ItemService& items;
    ItemStarUpgradeService& stars;
    ItemRarityUpgradeService& rarities;
    TransactionManager& transactions;
    const AssetService& assets;

    ItemUpgradePreviewMode mode = ItemUpgradePreviewMode::Star;
    StarMaterialFilter starMaterialFilter = StarMaterialFilter::Eligible;
    // The selection is kept as an id, not a pointer, so each use looks the item up again and
    // notices if it is gone.
    std::string selectedItemId, lastResultText;
    // Being a set, it counts a material once, however often it is chosen.
    OrderedSet<std::string> selectedStarMaterialItemIds;
    // Used both to judge whether items are ready and to pay for the upgrade, so the two agree. The
    // amounts stay when another item is selected.
    ItemRarityUpgradeService::SelectedAmounts rarityAmounts{{"evolution_fragment", 1}};
    // True from the click until the service has answered; guards against a second upgrade and
    // disables the button.
    bool isUpgrading = false;
    // Null until OnViewReady has created them.
    std::shared_ptr<ItemUpgradePreviewCardPresenter> source, result, material, current, afterSuccess;
};

void RegisterItemUpgradePreview();

} // namespace Game
