/*
 * Offers a cell for an amount of some asset and a page built from such cells. StorageItemModel
 * carries what a cell shows plus its tap action, so another list can reuse view, presenter and
 * adapter by filling models of its own. The page presenter takes its data from wallet and
 * inventory and only reads them.
 */
#pragma once
// Page with currencies and tickets. Its cells are also used by other lists.

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/Services/IAssetInfo.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class IconLoadService;
class InventoryManager;
class MiscParam;

struct StorageItemModel {
    std::string Id, AssetType = "Currency";
    // A level of 0 means none: neither the icon nor the amount mentions it.
    int Value = 0, Level = 0;
    std::optional<bool> Enough; // colours the amount; empty: neutral
    // Gets the cell's own model on a tap; when empty, a tap does nothing.
    std::function<void(const StorageItemModel&)> OnShowInfo;
};
// For OnShowInfo: opens the asset's info. Does nothing when `info` is null.
std::function<void(const StorageItemModel&)> TellWith(IAssetInfo* info);

class StorageItemView final : public TViewMono {
public:
    Ref<Image> icon;
    Ref<Object> iconContainer;
    Ref<Text> value;
    REFLECT(StorageItemView, icon, iconContainer, value)
};
class StorageItemPresenter final : public BaseUIItemPresenter<StorageItemView, StorageItemModel> {
public:
    explicit StorageItemPresenter(const IconLoadService& icons) : icons(icons) {}
    void BindData(const StorageItemModel& model) override;

private:
    const IconLoadService& icons;
};
class StorageItemAdapter final : public BasicGridAdapter<StorageItemModel, StorageItemView, StorageItemPresenter> {};

// ---- Page

class StorageTabScreenView final : public TViewMono {
public:
    Ref<StorageItemAdapter> storageItemAdapter;
    REFLECT(StorageTabScreenView, storageItemAdapter)
};
class StorageTabScreenPresenter final : public BaseUIItemPresenter<StorageTabScreenView> {
public:
    StorageTabScreenPresenter(const WalletManager& wallet, const InventoryManager& inventory, const MiscParam& params,
                              IAssetInfo* info)
        : wallet(wallet), inventory(inventory), params(params), info(info) {}
    void BindData() override;

private:
    const WalletManager& wallet;
    const InventoryManager& inventory;
    const MiscParam& params;
    // May be null; the cells are then listed as usual, but taps on them open nothing.
    IAssetInfo* info;
};

void RegisterStorageTab();

} // namespace Game
