#pragma once
// What happens in the world while the player does somebody a favour, as its row says in the table "SideQuest": somebody
// speaks, leaves, or waits for goods. Links work there too (Game/Rules/Services/DeepLinks.h).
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
    std::string PoiId; // who waits for it
    REFLECT(ProvideAssetsQuestActionData, Description, DemandRecords, RewardMultiplier, PoiId)
};

// Asks as soon as he has spoken, and again whenever the player talks to him, until he has it.
class ProvideAssetsQuestContext final : public ActionHandler<ProvideAssetsQuestActionData>,
                                        public IDataManagerLifecycle {
public:
    explicit ProvideAssetsQuestContext(ScreenManager& screens) : screens(screens) {}
    std::string_view Type() const override { return "ProvideAssets"; }
    Task<> ProcessInternal(ProvideAssetsQuestActionData data) override;
    void OnDataInitialized() override { demands.clear(); } // favours are forgotten, too

    bool IsWaiting(const std::string& npcId) const { return demands.contains(npcId); }
    void Ask(const std::string& npcId);

private:
    ScreenManager& screens;
    std::unordered_map<std::string, ProvideAssetsQuestActionData> demands; // by who waits
};

void InstallNpcs(Container& project);

} // namespace Game
