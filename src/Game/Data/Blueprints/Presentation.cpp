/*
 * Applies BLUEPRINT_READER to the screen tables and implements the search from an asset to its
 * deep link.
 */
#include "Game/Data/Blueprints/Presentation.h"

namespace Game {

BLUEPRINT_READER(CommunityBlueprint)
BLUEPRINT_READER(CurrencyHeaderBlueprint)
BLUEPRINT_READER(CommonToolTipBlueprint)
BLUEPRINT_READER(HapticPresetBlueprint)
BLUEPRINT_READER(SoundLifecycleBlueprint)
BLUEPRINT_READER(DeepLinkBlueprint)
BLUEPRINT_READER(AssetToDeeplinkBlueprint)

const std::string* AssetToDeeplinkBlueprint::GetDeeplinkId(std::string_view assetType, std::string_view assetId) const {
    for (const auto& [id, record] : *this) {
        // Both fields must match; the first such row wins, and the result points into that row.
        if (record.AssetType == assetType && record.AssetId == assetId) return &record.DeeplinkId;
    }
    return nullptr;
}

} // namespace Game
