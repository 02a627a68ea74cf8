#pragma once
// Exchange packages (prices, payouts, purchase limits) and the layout of the shop. Every purchase button of the game
// sells an exchange package.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct PurchaseOptionRecord {
    int PurchaseOptionIndex = 0;
    int LimitAmount = 0;      // in one period; below 1: unlimited
    int RefreshLimitTime = 0; // seconds of a period; below 1: the limit never resets
    std::vector<CostRecord> Costs;
    bool AutoGeneratePayout = false; // random payouts are rolled in advance and shown
    REFLECT(PurchaseOptionRecord, PurchaseOptionIndex, LimitAmount, RefreshLimitTime, Costs, AutoGeneratePayout)
};
struct ExchangePackageRecord {
    std::string PackageId, PackageName, PackageDescription, PackageIcon;
    float AvailableTime = 0; // seconds on sale; 0: unlimited
    bool DefaultUnlock = false;
    std::vector<PayoutRecord> Payouts;
    std::vector<PurchaseOptionRecord> PurchaseOptions; // the first one that can be bought is offered
    REFLECT(ExchangePackageRecord, PackageId, PackageName, PackageDescription, PackageIcon, AvailableTime,
            DefaultUnlock, Payouts, PurchaseOptions)
};
BLUEPRINT(ExchangePackageBlueprint, "ExchangePackage", std::string, ExchangePackageRecord)

struct ShopPackageRecord {
    std::string PackageId;
    int ItemDisplayOrder = 0;
    std::string OverrideIcon, OverridePrefabView;
    std::vector<std::string> OverrideColorPalette;
    std::string TagDescription, TagIconAssetPath;
    REFLECT(ShopPackageRecord, PackageId, ItemDisplayOrder, OverrideIcon, OverridePrefabView, OverrideColorPalette,
            TagDescription, TagIconAssetPath)
};
struct ShopSectionRecord {
    std::string SectionId, SectionName;
    int SectionDisplayOrder = 0;
    std::pair<std::string, std::string>
        SectionTypeToPrefabView; // "GridView", "PageView" or "FlexBoxView", and its view
    std::vector<std::string> SectionColorPalette;
    std::string SectionCommonPackagePrefabView;
    std::vector<std::string> SectionCommonPackageColorPalette;
    std::vector<ShopPackageRecord> PackageRecords;
    REFLECT(ShopSectionRecord, SectionId, SectionName, SectionDisplayOrder, SectionTypeToPrefabView,
            SectionColorPalette, SectionCommonPackagePrefabView, SectionCommonPackageColorPalette, PackageRecords)
};
struct ShopLayoutRecord {
    std::string LayoutId;
    std::vector<ShopSectionRecord> Sections;
    REFLECT(ShopLayoutRecord, LayoutId, Sections)
};
BLUEPRINT(ShopLayoutBlueprint, "ShopLayout", std::string, ShopLayoutRecord)

// Interstitial offer: packages that are sold together in a popup.
struct InterstitialRecord {
    std::string Id, Name;
    std::vector<std::string> ExchangePackageName; // the first one is the main package
    std::string PrefabAddressablePath, PresenterType, IconAddressablePath;
    bool ShowDiscount = false;
    float DiscountValue = 0; // 0.3: 30 % off
    bool ShowDiscountTag = false;
    REFLECT(InterstitialRecord, Id, Name, ExchangePackageName, PrefabAddressablePath, PresenterType,
            IconAddressablePath, ShowDiscount, DiscountValue, ShowDiscountTag)
};
BLUEPRINT(InterstitialBlueprint, "Interstitial", std::string, InterstitialRecord)

} // namespace Game
