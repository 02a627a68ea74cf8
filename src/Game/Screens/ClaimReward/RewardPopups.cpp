#include "Game/Screens/ClaimReward/RewardPopups.h"

#include "Game/Data/Blueprints/MiscParam.h"

namespace Game {

AssetList ShownRewards(AssetList assets, const MiscParam& params) {
    std::erase_if(assets, [&](const auto& asset) {
        return std::ranges::count(params.IgnorePayoutIdsInRewardPopup, asset->AssetType) > 0;
    });
    return assets;
}

void FlyFromCells(RewardVfxCollectServices& flights, AssetList assets, ClaimRewardAdapter& grid) {
    OrderedMap<std::string, Ref<Object>> sources;
    for (size_t i = 0; i < grid.Models().size(); ++i) {
        const ListCell* cell = grid.CellAt(static_cast<int>(i));
        sources[grid.Models()[i]->AssetId] = cell && cell->Root ? cell->Root : Ref<Object>(&grid.Owner());
    }
    flights.PlayRewardAnimation(std::move(assets), std::move(sources)).Forget();
}

} // namespace Game
