/*
 * Keeps the screen of a dungeon run in step with the run: enemy counter, minimap, exit button and
 * auto-play. Wire stores the view and connects its buttons, Show subscribes to the signals and
 * draws the current room, and Hide resets what the screen remembers. The room is read from
 * CachedRequestRoom of the dungeon state each time, so the screen holds no copy that could go
 * stale. Several locks guard the exit button; a handler changes its own flag and lets
 * UpdateOutDungeonInteractable combine them.
 */
#include "Game/Play/Dungeon/DungeonScreen.h"

#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Screens/CombatScreens/Signals.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/GameModeBlueprint.h"
#include "Game/World/View/HealthViews.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

// ---- Enemy counter

void EnemyCounter::Show(Text& label, int newCount, int newTotal) {
    // Reads the members when it is called, not when it is created, so the tweens below can store a
    // value and then redraw.
    auto write = [this, text = Ref<Text>(label)] { text->Value = Format("{0}/{1}", count, total); };
    if (count == newCount && total == newTotal) return write();
    running.Kill();
    if (count < 0 || total != newTotal) { // another room, or more enemies
        // The count jumps and the total runs up to its value: a first call with 3 and 12 writes
        // "3/3" and climbs to "3/12".
        count = newCount;
        total = std::max(newCount, 0);
        write();
        auto show = [this, write](int value) { total = value, write(); };
        running = Tween::Int(total, newTotal, 0.2f, show).SetOwner(Ref<Text>(label));
    } else {
        // One more kill takes 0.08 s and four take 0.32 s; from five on the limit of 0.35 s holds.
        const float seconds = std::min(0.08f * static_cast<float>(std::abs(newCount - count)), 0.35f);
        auto show = [this, write](int value) { count = value, write(); };
        running = Tween::Int(count, newCount, seconds, show).SetOwner(Ref<Text>(label));
    }
    Pulse(label);
}

void EnemyCounter::Pulse(Text& label) {
    // The OnKill handler of the previous pulse restores scale and color. Reading them before this
    // would take a swollen, reddish label for the normal one, and it would grow with each quick
    // kill.
    pulse.Kill();
    Object& object = label.Owner();
    const Vector3 scale = object.LocalScale();
    const Color color = label.Color;
    auto paint = [text = Ref<Text>(label)](Color value) { text->Color = value; };
    // Each Join runs beside the Append before it: the label grows and reddens together, then
    // shrinks and regains its color together.
    pulse = Sequence::Create()
                .Append(Tween::Scale(object, scale * 1.08f, 0.12f))
                .Join(Tween::Value(color, Color{1, 0, 0, 1}, 0.08f, paint))
                .Append(Tween::Scale(object, scale, 0.18f).SetEase(Ease::InOutSine))
                .Join(Tween::Value(Color{1, 0, 0, 1}, color, 0.18f, paint))
                .SetOwner(Ref<Text>(label))
                .OnKill([text = Ref<Text>(label), scale, color] {
                    // The label may be destroyed before its pulse ends.
                    if (!text) return;
                    text->Owner().SetLocalScale(scale);
                    text->Color = color;
                });
}

// The running tween captures this counter, which is why the destructor comes here too. With the
// count back at -1, the next Show begins like the first.
void EnemyCounter::Forget() {
    running.Kill();
    pulse.Kill();
    count = -1;
    total = 0;
}

// ---- Screen

void DungeonScreenBase::Wire(DungeonScreenView& view, Subscriptions& wiring) {
    screen = view;
    if (view.btnOutDungeon) wiring += view.btnOutDungeon->OnClick.Subscribe([this] { OnOutDungeonClicked(); });
    if (view.btnPreviewReward) {
        wiring += view.btnPreviewReward->OnClick.Subscribe(
            [this] { services.Rewards.ShowPreviewPopup(services.Dungeon.GetListRewardAssets(true)).Forget(); });
    }
}

// Needs Wire before it, since the view is used here without a check.
void DungeonScreenBase::Show(Subscriptions& subscriptions) {
    SignalBus& signals = services.Signals;
    subscriptions += signals.Subscribe<DungeonMapLayoutChange>([this] { OnChangeMapLayout(); });
    subscriptions += signals.Subscribe<DungeonEnemyCountChangedSignal>(
        [this](const DungeonEnemyCountChangedSignal& signal) { OnEnemyCountChanged(signal.RoomId); });
    subscriptions += signals.Subscribe<BossHpBarReadySignal>([this] { OnBossHpBarReady(); });
    // Death locks the exit until the player's input is enabled again, which the next handler takes
    // as the sign of revival.
    subscriptions += signals.Subscribe<CharacterHealthChangedSignal>([this](const auto& signal) {
        if (!services.Dungeon.IsOnDungeon || signal.NewHealth > 0) return;
        isOutDungeonLockedByDeath = true;
        UpdateOutDungeonInteractable();
    });
    subscriptions += signals.Subscribe<PlayerInputStateSignal>([this](const PlayerInputStateSignal& signal) {
        if (!signal.Enable) return;
        isOutDungeonLockedByDeath = false;
        UpdateOutDungeonInteractable();
        if (!IsAfkEnabled()) ForceDisableAfk(); // the revived hero is a new entity
    });

    if (screen->txtMiniMap) Localize(screen->txtMiniMap, DefaultTable, Texts::DungeonScreenMinimap);
    if (World* world = services.Worlds.WorldInstance())
        world->FindSystem<GetInputSystem>()->SetJoystick(*screen->Joystick);
    // Locks left from an earlier showing must not carry over. The external one is not touched, as
    // it belongs to the derived screen.
    isOutDungeonLockedByBossIntro = isOutDungeonLockedByDeath = false;
    UpdateOutDungeonInteractable();
    InitAfkView();
    ShowRoom(); // the screen may reappear in the middle of a run
}

void DungeonScreenBase::Hide(bool isCovered) {
    if (afkPresenter) afkPresenter->Dispose();
    isOutDungeonLockedByBossIntro = isOutDungeonLockedByDeath = false;
    // A covered screen comes back in the same run, so it keeps the discovered rooms and the
    // counter. Otherwise both are cleared for the next run.
    if (isCovered || !screen) return;
    if (screen->DungeonMinimap) screen->DungeonMinimap->ExitRoom();
    enemyCounter.Forget();
    if (screen->btnOutDungeon) screen->btnOutDungeon->Interactable = true;
}

// ---- Current room

const LayoutRecord* DungeonScreenBase::ShowRoom() {
    const auto& room = services.Dungeon.CachedRequestRoom;
    if (!services.Dungeon.IsOnDungeon || !room) return nullptr;
    const LayoutRecord* layout = room->PlayerEnterRoomRequest->LayoutRecord;
    if (screen->DungeonMinimap) {
        screen->DungeonMinimap->InitDungeonData(*layout, services.Dungeon);
        screen->DungeonMinimap->EnterRoom(room->RoomId);
    }
    RefreshEnemyCount(room->RoomId);
    return layout;
}

// Runs when the hero has come to another room. Unlike ShowRoom, which also serves a reappearing
// screen, it decides anew whether a boss introduction begins.
void DungeonScreenBase::OnChangeMapLayout() {
    const LayoutRecord* layout = ShowRoom();
    if (!layout) return;
    const CachedRequestRoom& room = *services.Dungeon.CachedRequestRoom;
    auto row = std::ranges::find(layout->DungeonRooms, room.RoomId, &DungeonRoomGroup::RoomId);
    const bool hasBoss = row != layout->DungeonRooms.end() && row->HasBoss;
    // True only for an unfinished boss room in a mode that doesn't keep the screen during the boss
    // phase. OnBossHpBarReady reads this flag again to know that it has an introduction to end.
    services.Dungeon.ExploreBossRoom =
        hasBoss && !services.Dungeon.IsFinishRoom(room.RoomId) && !KeepScreenOnBossPhase();
    isOutDungeonLockedByBossIntro = services.Dungeon.ExploreBossRoom;
    UpdateOutDungeonInteractable();
    services.Signals.Fire(
        DungeonEnterRoomSignal{room.PlayerEnterRoomRequest->DungeonBlueprintId, layout->LayoutId, room.RoomId});
}

bool DungeonScreenBase::KeepScreenOnBossPhase() const {
    const auto* mode = services.Modes.TryGetValue(EnumText(GameModeManager::CurrentGameMode));
    // A mode without a row counts as not keeping the screen.
    return mode && mode->KeepScreenOnBossPhase;
}

void DungeonScreenBase::OnEnemyCountChanged(const std::string& roomId) {
    const auto& room = services.Dungeon.CachedRequestRoom;
    // The counter stands for the current room only, so changes in other rooms are ignored.
    if (!room || room->RoomId != roomId) return;
    RefreshEnemyCount(roomId);
    if (!services.Dungeon.IsFinishRoom(roomId)) return;
    if (screen->DungeonMinimap) screen->DungeonMinimap->EnterRoom(roomId); // redraw: the neighbours blink now
    isOutDungeonLockedByBossIntro = false;                                 // a defeated boss has no introduction left
    UpdateOutDungeonInteractable();
}

void DungeonScreenBase::RefreshEnemyCount(const std::string& roomId) {
    if (!screen->txtEnemyCount) return;
    enemyCounter.Show(*screen->txtEnemyCount, services.Dungeon.GetCurrentEnemyKillCount(roomId),
                      services.Dungeon.GetTotalEnemyCount(roomId));
}

// ---- Exit

void DungeonScreenBase::OnBossHpBarReady() {
    // Without an introduction in this room there is no lock to lift.
    if (!IsExploreBossRoom()) return;
    isOutDungeonLockedByBossIntro = false;
    UpdateOutDungeonInteractable();
}

void DungeonScreenBase::UpdateOutDungeonInteractable() {
    if (!screen || !screen->btnOutDungeon) return;
    screen->btnOutDungeon->Interactable =
        !isOutDungeonLockedByBossIntro && !isOutDungeonLockedByDeath && !isOutDungeonLockedByExternal;
}

void DungeonScreenBase::OnOutDungeonClicked() {
    AssetList found = services.Dungeon.GetListRewardAssets(true);
    // Captures the dungeon state and not the screen, so the popup can call it even after this
    // screen is gone.
    auto leave = [&dungeon = services.Dungeon] { dungeon.RequestOutDungeon(true); };
    if (IsKillBoss())
        services.Signals.Fire(OpenDungeonResultPopupSignal{std::move(found), leave});
    else
        services.Signals.Fire(OpenDungeonPauseSignal{std::move(found), leave, false});
}

// ---- Auto-play (AFK)

void DungeonScreenBase::InitAfkView() {
    if (!screen->AfkView) return;
    if (!IsAfkEnabled()) {
        screen->AfkView->Owner().SetActive(false);
        return ForceDisableAfk();
    }
    // Created once and reused: Hide disposes it but keeps the pointer, and each Show gives it the
    // view again.
    if (!afkPresenter) afkPresenter = services.Scene.Create<AfkPresenter>();
    afkPresenter->SetView(*screen->AfkView);
    afkPresenter->Show();
}

// Forbids idle mode to the hero, then ends it if it is on. Without a world or a hero nothing
// happens; the handler of PlayerInputStateSignal tries again once input is enabled.
void DungeonScreenBase::ForceDisableAfk() {
    World* world = services.Worlds.WorldInstance();
    const Entity hero = world ? world->SingleOrNone<With<CharacterTag>>() : Entity();
    if (!hero) return;
    world->Switch<DisableIdleModeTag>(hero, true);
    // The signal below tells of a real change, so it is not fired for a hero who wasn't in idle
    // mode.
    if (!world->Has<PlayerInIdleModeTag>(hero) || !world->IsOn<PlayerInIdleModeTag>(hero)) return;
    world->Switch<PlayerInIdleModeTag>(hero, false);
    services.Signals.Fire(TransitToIdleModeSignal{false});
}

namespace Plain {
// The screen of every mode without one of its own. Its name is fixed, since `IGameModeScreenConfig` refers to it; the
// namespace separates it from the class template.
class DungeonScreenPresenter final : public Game::DungeonScreenPresenter<DungeonScreenView> {
public:
    using Game::DungeonScreenPresenter<DungeonScreenView>::DungeonScreenPresenter;
};
} // namespace Plain

void RegisterDungeonScreen() {
    RegisterComponents<DungeonMinimap, DungeonScreenView, MapNoteItemView>();
    RegisterScreens<Plain::DungeonScreenPresenter>();
}

} // namespace Game
