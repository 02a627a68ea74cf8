#pragma once
// NPCs that give side quests, one after the other. A sign above the NPC shows the quest's status.
//
//     Bram position=2.4,0,11  NpcAuthoring NpcId=npc_bram Quests=side_oven
//
// The object's name is also that of the template with the NPC's figure: `Bram < NpcView`.

#include "Game/Rules/QuestModule/Manager/QuestJournal.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"

namespace Game {

class ProvideAssetsQuestContext;
class QuestManager;
class ToastMessageService;

struct NPCComponent {
    Name NpcId, Portrait;
    REFLECT(NPCComponent, NpcId, Portrait)
};
struct QuestInfoBuffer { // the NPC's side quests, in this order
    using Kind = BufferElement;
    Name QuestId;
};

struct NpcAuthoring : Component {
    std::string NpcId;
    std::vector<std::string> Quests; // rows of the table "SideQuest"
    REFLECT(NpcAuthoring, NpcId, Quests)
};

class NPC final : public InteractHandler {
public:
    void OnConstructed(QuestManager& quests, const SideQuestBlueprint& table, ProvideAssetsQuestContext& demands,
                       SignalBus& signals, ToastMessageService& toasts);
    REFLECT(NPC)

    bool CanShowButton() const override { return !IsEnemyAround && !Sign().empty(); }
    void OnEnterFocus() override;
    void OnStayFocus() override { OnEnterFocus(); }
    void OnInteract() override;

protected:
    bool BindEntityInternal(World& world, Entity entity) override { return world.Has<NPCComponent>(entity); }

private:
    std::string_view Sign() const; // a sprite; empty: hidden

    QuestManager* quests = nullptr;
    const SideQuestBlueprint* table = nullptr;
    ProvideAssetsQuestContext* demands = nullptr;
    SignalBus* signals = nullptr;
    ToastMessageService* toasts = nullptr;
};

void RegisterNpcs();

} // namespace Game
