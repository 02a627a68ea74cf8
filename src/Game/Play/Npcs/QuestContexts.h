#pragma once
// Actions in the world when a side quest's task changes its status (column in "SideQuest"): an NPC speaks, leaves, or asks
// for assets. Deep-link actions work there, too (Game/Rules/Services/DeepLinks.h).
//
//     InProgress, ProvideAssets, {"DemandRecords": [{"CostAssetId": "stone", "CostAmount": 10, …}], "PoiId": "npc_bram"}

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

struct ProvideAssetsQuestActionData {
    std::string Description;
    std::vector<CostRecord> DemandRecords;
    float RewardMultiplier = 1;
    std::string PoiId; // the NPC that asks for them
    REFLECT(ProvideAssetsQuestActionData, Description, DemandRecords, RewardMultiplier, PoiId)
};

// Opens the popup in which the player hands over the assets: after the NPC's dialog, and again whenever the player talks to
// the NPC, until he has them.
class ProvideAssetsQuestContext final : public ActionHandler<ProvideAssetsQuestActionData>,
                                        public IDataManagerLifecycle {
public:
    explicit ProvideAssetsQuestContext(ScreenManager& screens) : screens(screens) {}
    std::string_view Type() const override { return "ProvideAssets"; }
    Task<> ProcessInternal(ProvideAssetsQuestActionData data) override;
    void OnDataInitialized() override { demands.clear(); } // side quests in progress are forgotten, too

    bool IsWaiting(const std::string& npcId) const { return demands.contains(npcId); }
    void Ask(const std::string& npcId);

private:
    ScreenManager& screens;
    std::unordered_map<std::string, ProvideAssetsQuestActionData> demands; // by NpcId
};

void InstallNpcs(Container& project);

} // namespace Game
