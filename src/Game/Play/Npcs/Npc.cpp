/*
 * Chooses the sign of an NPC and what happens when the player talks to it. Sign and OnInteract
 * apply the same priorities: a demand for assets first, then the first quest that can be accepted
 * or collected, and last a quest in progress. A change to one of them needs the same change in the
 * other, or the sign promises something else than the talk does.
 */
#include "Game/Play/Npcs/Npc.h"

#include "Engine/Inject/SignalBus.h"
#include "Engine/Scene/EntityScene.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Game/Play/Npcs/QuestContexts.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/World/View/VisualController.h"

namespace Game {

void NPC::OnConstructed(QuestManager& quests, const SideQuestBlueprint& table, ProvideAssetsQuestContext& demands,
                        SignalBus& signals, ToastMessageService& toasts) {
    this->quests = &quests;
    this->table = &table;
    this->demands = &demands;
    this->signals = &signals;
    this->toasts = &toasts;
}

// The results are views of string literals, so they stay valid after the local strings are gone.
std::string_view NPC::Sign() const {
    const std::string id = world->Get<NPCComponent>(entity).NpcId.ToString();
    if (demands->IsWaiting(id)) return "Sign/talk";
    std::string_view sign;
    for (const QuestInfoBuffer& one : world->Get<QuestInfoBuffer>(entity)) {
        const std::string quest = one.QuestId.ToString();
        if (quests->IsQuestRewarded(quest)) continue;
        if (quests->CheckCompleteNotReceivingRewardQuest(quest)) return "Sign/collect";
        if (!quests->CheckQuestAccepted(quest)) return "Sign/talk";
        // Doesn't end the search: if the first quest is in progress and the second not yet
        // accepted, the sign is "Sign/talk".
        sign = "Sign/wait";
    }
    // Still empty if the NPC has no quests or all are rewarded; CanShowButton then hides the
    // button.
    return sign;
}

void NPC::OnEnterFocus() {
    // OnStayFocus comes through here as well, so the sign follows the quest's status while the
    // hero stands there.
    buttonView->UpdateButtonImage(Sign());
    InteractHandler::OnEnterFocus();
}

void NPC::OnInteract() {
    const NPCComponent person = world->Get<NPCComponent>(entity);
    if (auto* figure = FindView<VisualController>(*world, entity)) figure->SetState("Talk");
    if (demands->IsWaiting(person.NpcId.ToString())) return demands->Ask(person.NpcId.ToString());
    QuestManager::Quest accepted; // the first one that isn't done yet
    for (const QuestInfoBuffer& one : Buffer<QuestInfoBuffer>(world->Get<QuestInfoBuffer>(entity))) {
        const std::string quest = one.QuestId.ToString();
        if (quests->IsQuestRewarded(quest)) continue;
        if (!quests->CheckQuestAccepted(quest)) {
            const SideQuestRecord& record = table->GetDataById(quest);
            return signals->Fire(
                ShowQuestInfoPopupSignal{&record, person.NpcId.ToString(), person.Portrait.ToString()});
        }
        if (quests->CheckCompleteNotReceivingRewardQuest(quest)) return quests->CheckToCompleteQuest(quest);
        // Only remembered, since a later quest may still be offered or completed. Its hint is
        // shown if the loop finds neither.
        if (!accepted) accepted = quests->GetQuest(quest);
    }
    if (!accepted) return;
    // The hint is the description of the first task in progress; without such a task no toast
    // appears.
    const auto task = std::ranges::find(accepted->TaskProgress, QuestStatus::InProgress, &TaskLog::TaskStatus);
    if (task != accepted->TaskProgress.end()) toasts->ShowText(task->TaskRecord->Description);
}

void RegisterNpcs() {
    RegisterComponents<NPC>();
    AddConverter<NpcAuthoring>([](const NpcAuthoring& person, Conversion& to) {
        // The object's name gives the portrait as well: Bram becomes "Avatar/Bram".
        to.Add(NPCComponent{person.NpcId, Format("Avatar/{0}", to.Source.Name)});
        Buffer<QuestInfoBuffer> quests;
        for (const std::string& quest : person.Quests) quests.push_back({quest});
        // Added even when empty, because Sign and OnInteract read the buffer without checking that
        // it exists.
        to.Add(std::move(quests));
        to.Add(AddressablePathComponent{to.Source.Name});
    });
}

} // namespace Game
