/*
 * Works out the drop rates of the gachas in a shop package and shows them in blocks. The presenter
 * walks the payouts, sums the rate of each item within its group, sorts items and groups, and then
 * copies a hidden template for each group and sizes it to its rows. The copies are destroyed
 * before every new bind and on closing. Each cell prints its rate as a percentage, or a fixed text
 * for a guaranteed item.
 */
#include "Game/Screens/ShopScreens/GachaRateInfoPopup.h"

#include "Engine/UI/LayoutGroup.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/Services/PoolSampler.h"

namespace Game {

// Up to two decimals, without trailing zeros: 0.125 gives "12.5%" and 0.5 gives "50%". A tiny rate
// such as 0.00004 is shown as "0%".
std::string GachaRateItemPresenter::FormatRate(float rate) { return Format("{0:0.##}%", rate * 100); }

void GachaRateItemPresenter::BindData(const std::shared_ptr<GachaRateAsset>& asset) {
    if (!cell) cell = services.Create<CommonAssetItemPresenter>();
    cell->SetView(*View);
    cell->Show(asset);
    View->assetValue->Value =
        asset->IsGuaranteedUnique ? Localized(Texts::ShopGachaRateGuaranteedUnique) : FormatRate(asset->DropRate);
}

// ---- Drop rates

std::vector<GachaRateGroupModel>
GachaRateInfoPopupPresenter::BuildRateGroups(const ExchangePackageData* package) const {
    std::map<RateGroupKey, OrderedMap<std::string, std::shared_ptr<GachaRateAsset>>> groups;
    auto add = [&](const GachaRecord& gacha, const GachaRarityRecord& row, float share) {
        const bool isUnique = gacha.IsUniqueRecord(&row);
        // Unique rows share one group whatever their rarity, as their key carries None; the item
        // still keeps the rarity of its row.
        auto& group = groups[{isUnique ? Rarity::None : row.Rarity, isUnique}];
        for (const PoolDropRatePreview& line : pools.PreviewDropRates(row.DropPoolId)) {
            // The share of skipped assets is not spread over the others, so the rates shown may
            // add up to less than 100%.
            if (line.Asset->AssetType != AssetDefaultType::Item) continue;
            auto item = std::make_shared<GachaRateAsset>(line.Asset->AssetId, 1.f, line.Asset->AssetType);
            item->Rarity = row.Rarity;
            auto& known = group[item->GetGroupableKey()];
            if (!known) known = item;
            // Chance of the row times chance within its pool. A share of 0.25 and a pool rate of
            // 0.2 add 0.05; if the same item turns up again in this group with 0.1 and 0.5, it
            // ends at 0.10.
            known->DropRate += share * line.DropRate;
        }
    };
    for (const PayoutRecord& payout : package ? package->GetPayouts() : std::vector<PayoutRecord>()) {
        const GachaRecord* gacha = payout.AssetType == StaticValue::AssetDefaultType::Gacha
                                       ? shop.TryGetGachaRecord(payout.PayoutAssetId)
                                       : nullptr;
        if (!gacha) continue;
        int total = 0;
        // Rows without a pool count in the total although they are not listed. Weights 70, 25 and
        // 5 give 0.7, 0.25 and 0.05, whether or not the last row has a pool. A row that passes the
        // test below has a weight of at least 1, so the total cannot be zero there.
        for (const GachaRarityRecord& row : gacha->RarityRecords) total += std::max(row.Weight, 0);
        for (const GachaRarityRecord& row : gacha->RarityRecords) {
            if (row.Weight >= 1 && !row.DropPoolId.empty())
                add(*gacha, row, static_cast<float>(row.Weight) / static_cast<float>(total));
        }
    }

    // Exclusive items first, then by rarity, highest first.
    std::vector<GachaRateGroupModel> models;
    for (auto& [key, items] : groups) {
        GachaRateGroupModel group{key, GetGroupTitle(key), {}};
        std::vector<std::pair<std::string, std::shared_ptr<GachaRateAsset>>> named;
        for (auto& [id, item] : items)
            named.emplace_back(assets.GetLocalizedName(item->AssetId, item->AssetType), item);
        // Higher rates come first and equal rates go by name. The names are the localized ones, so
        // ties can fall differently in another language.
        std::ranges::stable_sort(named, [](const auto& a, const auto& b) {
            return a.second->DropRate != b.second->DropRate ? a.second->DropRate > b.second->DropRate
                                                            : a.first < b.first;
        });
        for (auto& [name, item] : named) group.Items.push_back(item);
        models.push_back(std::move(group));
    }
    std::ranges::sort(models, [](const GachaRateGroupModel& a, const GachaRateGroupModel& b) {
        return std::pair(a.Key.IsUnique, a.Key.Rarity) > std::pair(b.Key.IsUnique, b.Key.Rarity);
    });
    return models;
}

std::string GachaRateInfoPopupPresenter::GetGroupTitle(const RateGroupKey& key) {
    return key.IsUnique ? Localized(Texts::ShopGachaRateGroupUnique)
                        : Localized(Texts::ShopGachaRateGroupFormat, ExtensionServices::RarityName(key.Rarity));
}

// ---- Popup

void GachaRateInfoPopupPresenter::OnViewReady() { View->groupTemplate->Owner().SetActive(false); }

// Each group is as high as its rows.
Task<> GachaRateInfoPopupPresenter::BindData(const GachaRateInfoPopupModel& model) {
    // A popup bound again would otherwise pile new blocks on top of the old ones.
    ClearGroups();
    Localize(View->txtTitle, DefaultTable, Texts::ShopGachaRatePopupTitle);
    Localize(View->txtSubtitle, DefaultTable, Texts::ShopGachaRatePopupSubtitle);
    for (GachaRateGroupModel& group : BuildRateGroups(model.ExchangePackageData.get())) {
        Object& copy = View->groupTemplate->Owner().Copy(View->groupRoot);
        copy.SetActive(true);
        spawnedGroups.emplace_back(&copy);
        auto& view = *copy.Get<GachaRateInfoGroupView>();
        SetLocalizedText(view.txtTitle, group.Title);
        GachaRateItemAdapter& list = *view.rewardAdapter;
        // Division rounded up: 7 items at 3 per row give (7 + 2) / 3 = 3 rows. A group without
        // items gets 0 rows and only the fixed part of the height.
        const int rows = (static_cast<int>(group.Items.size()) + list.CellsPerRow - 1) / std::max(list.CellsPerRow, 1);
        RectTransform& rect = copy.Require<RectTransform>();
        rect.SetSize({rect.Size().x, 74 + rows * (list.ItemSize + list.Spacing)});
        // Moves the items away, so this has to follow the row count.
        list.InitItemAdapter(std::move(group.Items));
    }
    return {};
}

void GachaRateInfoPopupPresenter::CloseView() {
    ClearGroups();
    BasePopupPresenter::CloseView();
}

void GachaRateInfoPopupPresenter::ClearGroups() {
    // The member is emptied before the loop, so a second call finds nothing to destroy. A copy may
    // already be gone, hence the test.
    for (const Ref<Object>& group : std::exchange(spawnedGroups, {})) {
        if (group) group->Destroy();
    }
}

void RegisterGachaRateInfo() {
    RegisterComponents<GachaRateInfoGroupView, GachaRateInfoPopupView, GachaRateItemAdapter>();
    RegisterScreens<GachaRateInfoPopupPresenter>();
}

} // namespace Game
