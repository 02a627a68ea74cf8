/*
 * Keeps the fight's screen in step with the run: wave title, level bar, ability cards, skill
 * cooldowns and boss health. Signals drive it, and BindData fills in first values for what was
 * signalled before the screen opened. An offer of abilities pauses the game until a card is
 * picked; level-ups that arrive meanwhile are counted and offered one after another. `isChoosing`
 * tells whether an offer is open, and taps, rerolls and pauses depend on it. Cooldowns and bosses
 * are read from the world by timers.
 */
#include "Game/Play/Defender/DefenderModeScreen.h"

#include "Engine/Async/Timers.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/EntityCore/GameState.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Defender/AbilityRoll.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/Stages.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/World/CombatSystem/Activation/Activation.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/GameMode/ModeLevel.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// Subscribed for the screen's whole life, since the fight continues while a popup covers it.
void DefenderModeScreenPresenter::OnViewReady() {
    DungeonScreenPresenter::OnViewReady();
    SignalBus& signals = Signals();
    subscriptions += signals.Subscribe<DefenderStageClearedSignal>([this] {
        ResetFreeRerolls();
        ClearCooldownSlots();
    });
    // Bosses belong to the wave that brought them, so the next wave removes their bar and the
    // warning.
    subscriptions += signals.Subscribe<DefenderWaveChangedSignal>([this](const DefenderWaveChangedSignal& now) {
        Localize(View->TxtWaveTitle, DefaultTable, Texts::DefenderWaveFormat, now.CurrentWave, now.TotalWaves);
        HideBosses();
    });
    subscriptions += signals.Subscribe<DefenderBossWaveSignal>([this] { OnBossWave(); });
    subscriptions += signals.Subscribe<ModeExpChangedSignal>([this](auto& now) { OnModeExpChanged(now); });
    subscriptions += signals.Subscribe<DefenderAbilityChoicesSignal>(
        [this](const DefenderAbilityChoicesSignal& offer) { OnAbilityChoices(offer.Choices); });
    // The exit stays locked from the object's death until DefendObject sends false, after the
    // answer or when no question is needed.
    subscriptions += signals.Subscribe<DefendObjectDeathSignal>([this](const DefendObjectDeathSignal& signal) {
        isOutDungeonLockedByExternal = signal.IsDead;
        UpdateOutDungeonInteractable();
    });
    // The last hit on the object and a level-up can come together: after the revive the choice is still open.
    subscriptions += signals.Subscribe<DefendObjectSpawnedSignal>([this] {
        if (isChoosing) services.Worlds.PauseGame();
    });
    // Closing a popup resumes the game. An open choice behind it pauses the game again, unless the player has left the
    // run in that popup: exit requests are only processed while the game runs.
    subscriptions += Screens().CurrentActiveScreen.Subscribe([this](const ScreenManager::AnyScreen& front) {
        if (!isChoosing || front.get() != this) return;
        World* world = services.Worlds.WorldInstance();
        if (world && world->Any<Present<UnloadDungeonRequest>>())
            HideChoices();
        else
            services.Worlds.PauseGame();
    });
    // Shared by the end of the dungeon and a respawn that isn't a revive. The flag is read first,
    // because HideChoices clears it, and the game resumes only if an open choice had paused it.
    auto end = [this] {
        if (isChoosing) services.Worlds.ResumeGame();
        HideChoices();
        HideBosses();
    };
    subscriptions += signals.Subscribe<OnCompleteDungeonSignal>(end);
    subscriptions += signals.Subscribe<PlayerRespawnSingal>([end](const PlayerRespawnSingal& respawn) {
        // A revive continues the same fight, so an open choice and the boss bar stay.
        if (!respawn.isRevive) end();
    });
}

Task<> DefenderModeScreenPresenter::BindData() {
    // On the return from another screen everything is kept: a reset would close an open choice and
    // drop the cooldown slots.
    if (!IsReturning()) {
        HideChoices();
        HideBosses();
        ResetFreeRerolls();
        ClearCooldownSlots();
        SeedWaveTitle();
        SeedExpBar();
    }
    return DungeonScreenPresenter::BindData();
}

void DefenderModeScreenPresenter::Dispose() {
    // The clean-up works on the view, so it is left out when the screen is already hidden. It
    // precedes the base class's Dispose for the same reason.
    if (ScreenStatus() != ScreenStatus::Hide) {
        expBarTween.Kill();
        ClearCooldownSlots();
        HideChoices();
        HideBosses();
    }
    DungeonScreenPresenter::Dispose();
}

// Shows wave 0 of the stage's total until the first DefenderWaveChangedSignal brings the real
// number. Without a run or a Defender record the title stays as it is.
void DefenderModeScreenPresenter::SeedWaveTitle() {
    World* world = services.Worlds.WorldInstance();
    const Entity run = world ? world->OnlyOne<Present<DefenderRunContext>>() : Entity();
    const DefenderStageRecord* stage = run ? world->Get<DefenderRunContext>(run).Stage() : nullptr;
    const DefenderRecord* defender = DefenderStageUtility::FirstDefender(defenders);
    if (!stage && defender) // the run isn't created yet
        stage = DefenderStageUtility::ResolveStage(*defender, progress.GetCurrentStage(defender->DefenderId));
    if (stage)
        Localize(View->TxtWaveTitle, DefaultTable, Texts::DefenderWaveFormat, 0,
                 DefenderStageUtility::CountStageWaves(*stage, waves));
}

// ---- Mode level

void DefenderModeScreenPresenter::SeedExpBar() {
    // 0 means that no level has been shown yet, so the first values don't play the level-up
    // animation.
    displayedExpLevel = 0;
    // Stands in while the world has no level data: level 1 with an empty bar. The required amount
    // is 1, since 0 would be read as the last level.
    ModeExpChangedSignal now{1, 0, 1};
    World* world = services.Worlds.WorldInstance();
    if (const Entity level = world ? world->OnlyOne<Present<ModeLevelData>>() : Entity()) {
        const auto& data = world->Get<ModeLevelData>(level);
        now = {data.Level, data.CurrentExp, RequiredExpOf(world->Get<ModeLevelThresholdElement>(level), data.Level)};
    }
    OnModeExpChanged(now);
}

// A required amount of 0 or less marks the last level: the bar is full and the text says so
// instead of giving a number.
void DefenderModeScreenPresenter::OnModeExpChanged(const ModeExpChangedSignal& now) {
    const bool isLast = now.RequiredExp <= 0;
    if (isLast)
        Localize(View->TxtExpProgress, DefaultTable, Texts::ModeLevelMax);
    else
        Localize(View->TxtExpProgress, DefaultTable, Texts::ProfileLevel, now.Level);

    // 30 of 120 fills a quarter. The last level takes the other branch, which also avoids a
    // division by 0.
    const float target = isLast ? 1 : std::clamp(now.CurrentExp / now.RequiredExp, 0.f, 1.f);
    auto fillTo = [bar = View->ExpFillBar](float share) {
        return Tween::To<float>([bar] { return bar->FillAmount; }, share, ExpBarFillDuration,
                                [bar](float amount) { bar->FillAmount = amount; })
            .SetOwner(bar);
    };
    // The previous animation has to stop first, or two of them would write the same fill amount.
    expBarTween.Kill();
    // From level 2 to level 3 with 30 of 120 the bar runs to 1, jumps to 0 and runs to 0.25.
    // Several levels at once still fill it only once. The animation is unscaled because a level-up
    // can open a choice, which pauses the game.
    if (displayedExpLevel > 0 && displayedExpLevel < now.Level && !isLast) { // fill up, then begin at 0 again
        expBarTween = Sequence::Create()
                          .Append(fillTo(1))
                          .AppendCallback([bar = View->ExpFillBar] { bar->FillAmount = 0; })
                          .Append(fillTo(target))
                          .SetUnscaled();
    } else {
        expBarTween = fillTo(target).SetUnscaled();
    }
    displayedExpLevel = now.Level;
}

// ---- Choice of an ability

void DefenderModeScreenPresenter::OnAbilityChoices(const std::vector<DefenderAbilityChoice>& choices) {
    if (isChoosing) { // several levels at once: rolled after this choice, since it depends on it
        ++owedChoices;
        return;
    }
    // Cards are copied from the prefab only when there are too few, and are kept for later offers.
    // With three cards and two choices the third is just deactivated below.
    while (cards.size() < choices.size())
        cards.push_back(View->AbilityChoiceItemPrefab->Owner()
                            .Copy(&View->AbilityChoiceItemsRoot->Owner())
                            .Get<DefenderAbilityChoiceItemView>());
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Owner().SetActive(i < choices.size());
        if (i < choices.size()) BindChoiceItem(*cards[i], choices[i]);
    }
    View->AbilityChoicePanel->SetActive(true);
    EventSystem::Current().IgnoreSteering();
    EventSystem::Current().IgnoreDoubleTap(); // new cards can follow a tap on an old one or on the reroll button
    // Set before the pause: from here on another offer is counted as owed, and a screen closing in
    // front of this one pauses the game again.
    isChoosing = true;
    UpdateRerollUI();
    services.Worlds.PauseGame();
}

void DefenderModeScreenPresenter::BindChoiceItem(DefenderAbilityChoiceItemView& card,
                                                 const DefenderAbilityChoice& choice) {
    // Pairs each rarity with its colour and with the member of the view that names its card
    // sprite. A rarity without an entry gets white and the common sprite.
    static const std::map<Rarity, std::pair<Color, Name DefenderModeScreenView::*>> looks{
        {Rarity::Common, {{0.75f, 0.75f, 0.75f, 1}, &DefenderModeScreenView::CommonCardSprite}},
        {Rarity::Rare, {{0.3f, 0.55f, 1, 1}, &DefenderModeScreenView::RareCardSprite}},
        {Rarity::Epic, {{0.65f, 0.35f, 1, 1}, &DefenderModeScreenView::EpicCardSprite}}};
    auto found = looks.find(choice.Rarity);
    const Color color = found == looks.end() ? Color{1, 1, 1, 1} : found->second.first;
    const Name sprite =
        (*View).*(found == looks.end() ? &DefenderModeScreenView::CommonCardSprite : found->second.second);

    Localize(card.txtName, DefaultTable, choice.Name);
    Localize(card.txtDesc, DefaultTable, choice.Description, choice.LevelDescription);
    Localize(card.txtRarity, DefaultTable, Format("rarity_name_{0}", EnumText(choice.Rarity)));
    card.txtRarity->Color = color;
    if (!sprite.Empty()) card.RarityFrame->Sprite = sprite;
    // A card sprite brings its own colours and is drawn untinted. Without one the frame stays and
    // is tinted with the rarity's colour.
    card.RarityFrame->Color = sprite.Empty() ? color : Color{1, 1, 1, 1};
    icons.Show(choice.Icon, {}, *card.SkillIcon, nullptr);
    // Replaces the handler instead of adding one, because cards are reused: a tap would otherwise
    // also pick the card's earlier choice.
    card.ChoiceButton->OnClick.Replace([this, choice] { OnChoicePicked(choice); });
}

// Takes the choice by value, since the next offer replaces the click handler that holds the
// original while this call is still running.
void DefenderModeScreenPresenter::OnChoicePicked(DefenderAbilityChoice choice) {
    if (!isChoosing) return;
    // Saved first, because HideChoices sets the count to 0.
    const int owed = owedChoices;
    HideChoices();
    if (World* world = services.Worlds.WorldInstance()) RequestGameState(*world, GameStates::InGame);
    if (choice.Record->Type == DefenderAbilityType::ActiveSkill) EnsureCooldownSlot(choice);
    // Fired before the next roll, which depends on the abilities that the hero has by then.
    Signals().Fire(DefenderAbilityPickedSignal{choice});
    if (owed < 1) return;
    const auto next = ideas.RollChoices(DefenderAbilityRollService::ChoiceCount);
    if (!next.empty()) OnAbilityChoices(next);
    // Three levels at once open one offer and leave two owed. The first pick opens the second
    // offer with one owed, the second pick opens the last with none.
    owedChoices = owed - 1;
}

// Leaves the game paused; resuming it is up to the caller. It also drops all owed choices, so
// whoever still needs the count has to read it before.
void DefenderModeScreenPresenter::HideChoices() {
    isChoosing = false;
    owedChoices = 0;
    View->AbilityChoicePanel->SetActive(false);
}

void DefenderModeScreenPresenter::UpdateRerollUI() {
    if (params.DefenderRerollPackageId.empty()) return View->BtnReroll->Owner().SetActive(false);
    const std::weak_ptr self = weak_from_this(); // an advertisement may end after the screen was destroyed
    // The button is not bound again after a failure: until the next advertisement has loaded, it would ask for gems,
    // and a second attempt would pay them.
    View->BtnReroll->BindData(params.DefenderRerollPackageId,
                              {.OnComplete =
                                   [this, self](const TransactionResult&) {
                                       // The choice may also have been closed while the
                                       // transaction ran, for example by the end of the dungeon.
                                       // New cards would then pause a game that has moved on.
                                       if (self.expired() || !isChoosing) return;
                                       const auto others = ideas.RollChoices(DefenderAbilityRollService::ChoiceCount);
                                       // Lowered so that OnAbilityChoices takes the new cards as
                                       // an offer instead of counting them as owed. If the roll
                                       // gives nothing, the flag stays up and the old cards remain
                                       // to be picked.
                                       isChoosing = others.empty();
                                       if (!isChoosing) OnAbilityChoices(others);
                                   },
                               .OpenRewardPopup = false});
}

// Free rerolls are counted per stage. Reads the purchase data directly, because the shop doesn't return packages that are
// used up.
void DefenderModeScreenPresenter::ResetFreeRerolls() {
    auto used = shop.Data->PurchasedPackages.find(params.DefenderRerollPackageId);
    if (used == shop.Data->PurchasedPackages.end()) return;
    for (PurchaseOptionData& option : used->second->PurchaseOptions) {
        // Only the first cost decides whether an option is free. Paid options keep their count,
        // and so do free ones with a RefreshLimitTime of 1 or more.
        const bool isFree = option.Record && !option.Record->Costs.empty() &&
                            option.Record->Costs.front().PaymentType == PaymentTypes::Free;
        if (isFree && option.Record->RefreshLimitTime < 1) option.PurchasedAmount = 0;
    }
}

// ---- Cooldowns of active skills

void DefenderModeScreenPresenter::EnsureCooldownSlot(const DefenderAbilityChoice& choice) {
    // One slot per ability id: the lookup creates an empty entry, which is filled at the first
    // pick. Picking the same ability again only refreshes the icon.
    auto& slot = cooldownSlots[choice.Record->Id];
    if (!slot) {
        Object& copy = View->SkillCooldownItemTemplate->Owner().Copy(&View->SkillCooldownRoot->Owner());
        copy.SetActive(true);
        slot = copy.Get<DefenderSkillCooldownItemView>();
        slot->CooldownOverlay->FillAmount = 0;
    }
    icons.Show(choice.Icon, {}, *slot->SkillIcon, nullptr);
    // One timer serves all slots. It starts with the first active skill, so a stage without one
    // polls nothing.
    if (!cooldownPoll) cooldownPoll = Timer::Every(0.1, [this] { UpdateCooldownOverlays(); });
}

void DefenderModeScreenPresenter::UpdateCooldownOverlays() {
    World* world = services.Worlds.WorldInstance();
    if (!world) return;
    // The cooldown sits on an activated state. From there the way leads to the ability that owns
    // it and on to the ability's id, which finds the slot. Skills without a slot, or with a link
    // missing, are passed over.
    world->ForEach([&](const TriggerAfterFixedCooldown& skill, const ActivatedStateEntityOwner& state) {
        const auto* ability = world->Find<AbilityOwner>(state.Value);
        const auto* id = ability ? world->Find<AbilityId>(ability->Value) : nullptr;
        auto slot = id ? cooldownSlots.find(id->Value) : cooldownSlots.end();
        if (slot != cooldownSlots.end() && slot->second) slot->second->UpdateCooldown(skill);
    });
}

void DefenderModeScreenPresenter::ClearCooldownSlots() {
    // The poll ends before the slots that it writes to are destroyed.
    cooldownPoll.End();
    for (auto& [id, slot] : std::exchange(cooldownSlots, {})) {
        if (slot) slot->Owner().Destroy();
    }
}

void DefenderSkillCooldownItemView::UpdateCooldown(const TriggerAfterFixedCooldown& skill) {
    // A skill counts as resting only after its first use and once the remaining time is within the
    // cooldown. With a cooldown of 10, 4 seconds left show a grey icon covered to 0.4, while 12
    // seconds left still show it as ready.
    const bool rests = skill.HasTriggeredOnce && skill.RemainingTime <= skill.CooldownSeconds;
    CooldownOverlay->FillAmount =
        rests && skill.CooldownSeconds > 0 ? std::clamp(skill.RemainingTime / skill.CooldownSeconds, 0.f, 1.f) : 0;
    SkillIcon->Color = rests ? Color{0.55f, 0.55f, 0.55f, 1} : Color{1, 1, 1, 1};
    ActiveEdgeEffect->SetEnabled(!rests);
}

// ---- Boss waves

void DefenderModeScreenPresenter::OnBossWave() {
    View->WarningBar->SetActive(true);
    // The signal can come before the bosses exist, so the search repeats every frame until
    // ShowBosses finds some or MostFramesToBoss tries are used up. The warning stays either way
    // until HideBosses.
    bossSearch = Timer::EveryFrame([this, left = MostFramesToBoss]() mutable { return !ShowBosses() && --left > 0; });
}

// All bosses found in the same frame share one bar. Success ends the search, so bosses that appear
// later are no longer looked for. False means that there are none yet.
bool DefenderModeScreenPresenter::ShowBosses() {
    World* world = services.Worlds.WorldInstance();
    std::vector<Entity> found;
    if (world) world->ForEach<With<BossTag, EnemyTag, StatHashMap>>([&](Entity boss) { found.push_back(boss); });
    if (found.empty()) return false;
    const auto all = bosses.Follow(*world, found, [this](const BossHealth::StatData& now) {
        // At 0 the bar goes away at once, without waiting for the next wave.
        if (now.Health <= 0) return HideBosses();
        View->BossHpBar->UpdateHealBar(now.Health, now.MaxHealth, now.Shield);
    });
    View->BossHpBar->Owner().SetActive(true);
    View->BossHpBar->Init(all.Health, all.MaxHealth, all.Shield);
    return true;
}

// Also stops a search that is still running. Since a wave change calls this, the signal of a boss
// wave has to come after the DefenderWaveChangedSignal of the same wave, or the warning and the
// search would be lost.
void DefenderModeScreenPresenter::HideBosses() {
    bossSearch.End();
    bosses.Forget();
    View->BossHpBar->Owner().SetActive(false);
    View->WarningBar->SetActive(false);
}

} // namespace Game
