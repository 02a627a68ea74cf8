#pragma once
// Screen during a dungeon run: exit, how many enemies are left, loot, minimap. A mode with more to show derives its own
// view and presenter, and names the presenter in its IGameModeScreenConfig:
//
//     class TowerModeScreenPresenter final : public DungeonScreenPresenter<TowerModeScreenView> {
//     public:
//         TowerModeScreenPresenter(const DungeonScreenServices& services, const TowerGameState& playing);
//         Task<> BindData() override {
//             View->txtFloor->Value = …;
//             return DungeonScreenPresenter::BindData();
//         }
//
//     private:
//         bool IsAfkEnabled() const override { return false; }       // no auto-play
//     };
//
// The exit is disabled during a boss introduction and while the hero is dead.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/Text.h"
#include "Game/Play/Dungeon/DungeonMinimap.h"
#include "Game/Play/Main/CombatPanel.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class GameModeBlueprint;
struct IRewardService;

class DungeonScreenView : public BaseView {
public:
    Ref<Engine::Joystick> Joystick;
    Ref<Game::DungeonMinimap> DungeonMinimap; // all but the Joystick may be missing
    Ref<Button> btnOutDungeon, btnPreviewReward;
    Ref<Text> txtMiniMap, txtEnemyCount;
    Ref<Game::AfkView> AfkView;
    REFLECT_DERIVED(DungeonScreenView, BaseView, Joystick, DungeonMinimap, btnOutDungeon, btnPreviewReward, txtMiniMap,
                    txtEnemyCount, AfkView)
};

// Constructor arguments shared by all these screens.
struct DungeonScreenServices {
    DungeonScreenServices(SignalBus& signals, DungeonGameState& dungeon, WayfarWorldController& worlds,
                          IRewardService& rewards, Container& container, const GameModeBlueprint& modes)
        : Signals(signals), Dungeon(dungeon), Worlds(worlds), Rewards(rewards), Scene(container), Modes(modes) {}

    SignalBus& Signals;
    DungeonGameState& Dungeon;
    WayfarWorldController& Worlds;
    IRewardService& Rewards;
    Container& Scene;
    const GameModeBlueprint& Modes;
};

// Text "3/12": defeated enemies and their total. Changes are animated.
class EnemyCounter {
public:
    ~EnemyCounter() { Forget(); }
    void Show(Text& label, int count, int total);
    void Forget();

private:
    void Pulse(Text& label);

    int count = -1, total = 0; // displayed values; -1: nothing yet
    Tween running, pulse;
};

// The part of these screens that does not depend on the type of their view.
class DungeonScreenBase : public IInGameScreen {
public:
    explicit DungeonScreenBase(const DungeonScreenServices& services) : services(services) {}

protected:
    bool IsKillBoss() const { return services.Dungeon.IsKilledBoss(); }
    bool IsExploreBossRoom() const { return services.Dungeon.ExploreBossRoom; }

    virtual bool IsAfkEnabled() const { return true; } // auto-play is allowed
    virtual void OnOutDungeonClicked();
    void OnBossHpBarReady(); // the introduction is over
    void UpdateOutDungeonInteractable();
    bool isOutDungeonLockedByExternal = false; // by the derived screen

    void Wire(DungeonScreenView& view, Subscriptions& wiring);
    void Show(Subscriptions& subscriptions);
    void Hide(bool isCovered); // by another screen, and will reappear

    const DungeonScreenServices& services;

private:
    const LayoutRecord* ShowRoom(); // returns its layout; null when the hero is in no room
    void OnChangeMapLayout();
    void OnEnemyCountChanged(const std::string& roomId);
    void RefreshEnemyCount(const std::string& roomId);
    bool KeepScreenOnBossPhase() const;
    void InitAfkView();
    void ForceDisableAfk();

    Ref<DungeonScreenView> screen;
    std::shared_ptr<AfkPresenter> afkPresenter;
    EnemyCounter enemyCounter;
    bool isOutDungeonLockedByBossIntro = false, isOutDungeonLockedByDeath = false;
};

template<std::derived_from<DungeonScreenView> TView> class DungeonScreenPresenter : public BaseScreenPresenter<TView>,
                                                                                    public DungeonScreenBase {
public:
    using DungeonScreenBase::DungeonScreenBase;
    void OnViewReady() override { Wire(*this->View, this->subscriptions); }
    Task<> BindData() override {
        Show(this->subscriptions);
        return {};
    }
    void Dispose() override { Hide(this->ScreenStatus() == ScreenStatus::Hide); }
};

void RegisterDungeonScreen();

} // namespace Game
