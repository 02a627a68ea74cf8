/*
 * Shows the hero's status effects, and lets the player switch auto-play on and off. Signals with
 * effect changes update a list of buffs and one of debuffs, with the latest gain in front; the
 * lists then go to the adapters, and a cell turns the time left into a running cooldown. The
 * auto-play button changes the player's setting first and then carries it over to tags on the
 * hero. TransitToIdleModeSignal shows or hides the ribbon, while the spinning arrows follow the
 * setting.
 */
#include "Game/Play/Main/CombatPanel.h"

#include "Engine/Base/Clock.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroFactory.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

// ---- Status effects

void StatusEffectUIItemPresenter::BindData(const StatusEffectUIItemModel& model) {
    const auto& icons = View->icons;
    // The icon under the empty key serves effects without one of their own. If that is missing
    // too, the image is hidden.
    auto icon = icons.find(model.statusEffectName.ToString());
    if (icon == icons.end()) icon = icons.find("");
    View->visualImage->Owner().SetActive(icon != icons.end());
    if (icon != icons.end()) View->visualImage->Sprite = icon->second;
    View->countText->Value = model.stackCount > 1 ? std::to_string(model.stackCount) : "";

    // The cooldown continues from the elapsed time: the effect may have moved to another cell of the list.
    const float left = model.currentStackDuration - static_cast<float>(Clock::GameTime() - model.since);
    View->cooldownImage->FillAmount = 0;
    // An effect that has run out, or has no duration, shows no cooldown. This also keeps a zero
    // out of the division below.
    if (left <= 0 || model.stackDuration <= 0) return;
    // Example: both durations are 10 and `since` is 4 seconds ago. Then `left` is 6 and `gone` is
    // 0.4, and the tween fills the image from 0.4 to 1 in 6 seconds.
    const float gone = std::clamp(1 - left / model.stackDuration, 0.f, 1.f);
    auto show = [image = View->cooldownImage](float share) { image->FillAmount = share; };
    cooldownTweener = Tween::Float(gone, 1, left, show).SetEase(Ease::Linear).SetOwner(View->cooldownImage);
}

void StatusEffectUIItemPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    cooldownTweener.Kill();
}

void UICombatPresenter::OnViewReady() {
    subscriptions += signals.Subscribe<StatusEffectPresentationSignal>([this](const auto& signal) {
        for (const StatusEffectChangeElement& change : signal.Value)
            Apply(change, change.IsNegativeEffect ? debuffList : buffList);
        // Once for the whole signal, after its changes have been applied.
        BindData();
    });
    subscriptions += signals.Subscribe<PlayerRespawnSingal>([this] {
        buffList.clear();
        debuffList.clear();
        BindData();
    });
}

void UICombatPresenter::BindData() {
    View->BuffListAdapter->InitItemAdapter(buffList, container);
    View->DebuffListAdapter->InitItemAdapter(debuffList, container);
}

// StackCount is the new total, not a difference. A gain restarts the cooldown and brings the
// effect to the front; a loss leaves it in its place, or removes it at zero.
void UICombatPresenter::Apply(const StatusEffectChangeElement& change, List& list) {
    auto shown = std::ranges::find(list, change.Value.StatusEffectName, &StatusEffectUIItemModel::statusEffectName);
    const double now = Clock::GameTime();
    if (shown == list.end()) {
        if (change.IsReduce) return; // the list was cleared when the hero respawned
        list.insert(list.begin(),
                    {change.Value.StatusEffectName, change.Value.StackCount, change.IsSingleInstance,
                     change.IsNegativeEffect, change.StackDuration, change.StackDuration, change.StackDuration, now});
        return;
    }
    shown->stackCount = change.Value.StackCount;
    if (!change.IsReduce) {
        shown->currentStackDuration = change.StackDuration;
        shown->since = now;
        // The others keep their order: with A B C, a gain of C gives C A B. The fields are set
        // before this, since afterwards `shown` points to another effect.
        std::rotate(list.begin(), shown, shown + 1);
    } else if (shown->stackCount <= 0) {
        list.erase(shown);
    } else if (shown->isSingleInstance) {
        // With stacks left, a single-instance effect starts its full time again. For other effects
        // a loss leaves the running cooldown as it is.
        shown->currentStackDuration = shown->stackDuration;
        shown->since = now;
    }
}

// ---- Auto-play

namespace {
// True while a dungeon room has enemies left, also between two waves.
bool HasRoomEnemies(World& world) {
    bool hasEnemies = false;
    world.ForEach<IncludeDisabled, With<DungeonEntitySpawner>>([&](Entity spawner) {
        const auto* state = world.Find<SpawnerStateComponent>(spawner);
        // A spawner that has no state counts as not cleared.
        hasEnemies |= !state || !state->IsCleared;
    });
    return hasEnemies;
}

// Without an enemy in range the hero stands still, and the ribbon tells the player why.
void TellWhetherHeIsAlone(World* world, Object& ribbon) {
    const auto* idle = world ? world->Find<PlayerInIdleModeTag>(world->SingleOrNone<With<CharacterTag>>()) : nullptr;
    const bool isAlone = idle && !world->Exists(idle->TrackingEnemy) && !HasRoomEnemies(*world);
    const std::string_view entry = isAlone ? "main_auto_alone" : "main_auto_on";
    Text* text = ribbon.GetInChildren<Text>();
    // The watch in BindData leads here again and again, so the text is set only when the entry
    // changes.
    if (text && text->Owner().Require<TextLocalizer>().Entry != entry) Localize(text, DefaultTable, entry);
}
} // namespace

void AfkPresenter::OnViewReady() {
    subscriptions += View->afkButton->OnClick.Subscribe([this] {
        user.ToggleAfkMode();
        Apply(user.IsEnableAfkMode());
        World* world = worlds.WorldInstance();
        if (user.IsEnableAfkMode() && world && world->Any<With<CharacterTag, PlayerInTownTag>>())
            toasts.ShowText(Texts::ToastMesAfkInTown);
    });
}

void AfkPresenter::BindData() {
    subscriptions += signals.Subscribe<TransitToIdleModeSignal>([this](const TransitToIdleModeSignal& signal) {
        View->afkPanel->SetActive(signal.IsIdle);
        Spin(user.IsEnableAfkMode());
    });
    View->afkPanel->SetActive(false);
    auto look = [this](float) {
        if (View->afkPanel->IsActive()) TellWhetherHeIsAlone(worlds.WorldInstance(), *View->afkPanel);
    };
    // An endless tween serves as the update loop, and its value is not used. It is killed together
    // with the subscriptions.
    Tween watch = Tween::Float(0, 1, 1, look).SetLoops(-1).SetOwner(View);
    subscriptions += Subscription([watch]() mutable { watch.Kill(); });
    const bool isUnlocked = unlocks.IsFeatureUnlocked(params.IdleFeatureId);
    SetActiveView(isUnlocked);
    if (isUnlocked) Apply(user.IsEnableAfkMode());
}

void AfkPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    if (View) Spin(false);
}

void AfkPresenter::Apply(bool isOn) {
    World* world = worlds.WorldInstance();
    const Entity hero = world ? world->SingleOrNone<With<CharacterTag>>() : Entity();
    // Without a hero nothing changes, not even the arrows.
    if (!hero) return;
    if (!world->Has<PlayerInIdleModeTag>(hero)) LetFightByHimself(*world, hero, params); // just unlocked
    world->Switch<DisableIdleModeTag>(hero, !isOn);
    if (!isOn) {
        // The hero leaves idle mode at once instead of waiting for another system to see the tag.
        // The signal is fired only if he was in it.
        if (world->IsOn<PlayerInIdleModeTag>(hero)) {
            world->Switch<PlayerInIdleModeTag>(hero, false);
            signals.Fire(TransitToIdleModeSignal{false});
        }
        View->afkPanel->SetActive(false);
    }
    Spin(isOn);
}

void AfkPresenter::Spin(bool isOn) {
    // The tween itself is the state: a repeated call ends here, so a second rotation is not
    // started on top of the first.
    if (isOn == afkButtonRotateTween.IsActive()) return;
    Object& arrows = View->afkButton->Owner();
    if (isOn) {
        afkButtonRotateTween = Tween::Rotate(arrows, {0, 0, -360}, 1, ETurn::Full).SetEase(Ease::Linear).SetLoops(-1);
    } else {
        afkButtonRotateTween.Kill();
        // A killed tween leaves the arrows at the angle they had reached, so they are turned back.
        arrows.SetLocalRotation({});
    }
}

} // namespace Game
