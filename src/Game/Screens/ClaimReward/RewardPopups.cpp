/*
 * Fills the grid of a claim popup, fits the popup's height to it and starts the flight of the
 * rewards. The base presenter calls ShowRewards with the filtered list while binding and
 * FlyFromCells on a claim, so the flight reads the models that the earlier call gave to the grid.
 */
#include "Game/Screens/ClaimReward/RewardPopups.h"

#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/Assets.h"

namespace Game {

AssetList ShownRewards(AssetList assets, const MiscParam& params) {
    std::erase_if(assets, [&](const auto& asset) {
        return std::ranges::count(params.IgnorePayoutIdsInRewardPopup, asset->AssetType) > 0;
    });
    return assets;
}

void ShowRewards(ClaimRewardAdapter& grid, AssetList assets) {
    constexpr size_t sideBySide = 4, mostRows = 3;
    if (grid.Horizontal && !grid.Vertical) {
        // Rounds up to whole rows: 5 rewards give (5 + 3) / 4 = 2, an empty list still gives 1,
        // and from 13 on it stays at 3.
        const int rows =
            static_cast<int>(std::clamp((assets.size() + sideBySide - 1) / sideBySide, size_t{1}, mostRows));
        // Only the difference from the previous row count is added, so binding the same popup
        // again with as many rows changes nothing.
        const float grown =
            static_cast<float>(rows - std::exchange(grid.CellsPerRow, rows)) * (grid.ItemSize + grid.Spacing);
        grid.CellSpacing = grid.Spacing;
        Object *row = grid.Content->Owner().Parent(), *box = grid.Owner().Parent()->Parent();
        for (Object* part : {&grid.Content->Owner(), row, box}) part->Require<RectTransform>().SizeDelta.y += grown;
    }
    grid.InitItemAdapter(std::move(assets));
}

void FlyFromCells(RewardVfxCollectServices& flights, AssetList assets, ClaimRewardAdapter& grid) {
    OrderedMap<std::string, Ref<Object>> sources;
    for (size_t i = 0; i < grid.Models().size(); ++i) {
        const ListCell* cell = grid.CellAt(static_cast<int>(i));
        // Rewards with the same AssetId share one entry, and the last cell wins.
        sources[grid.Models()[i]->AssetId] = cell && cell->Root ? cell->Root : Ref<Object>(&grid.Owner());
    }
    flights.PlayRewardAnimation(std::move(assets), std::move(sources)).Forget();
}

Task<> ClaimRewardPopupPresenter::BindData(const ClaimRewardPopupModel& model) {
    const bool isForBackpack = std::ranges::any_of(ShownRewards(model.Assets, params), [](const auto& asset) {
        return asset->AssetType != StaticValue::AssetDefaultType::Worker;
    });
    if (Object* label = View->btnClaim->Owner().Find("label"))
        Localize(label->Get<Text>(), DefaultTable, isForBackpack ? "reward_claim" : "notice_ok");
    return BaseClaimRewardPopupPresenter::BindData(model);
}

} // namespace Game
