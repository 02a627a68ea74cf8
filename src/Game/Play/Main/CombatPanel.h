#pragma once
// Combat panel of the main screen: status effects of the hero, and the auto-play (AFK) button.

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Ordered.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class ToastMessageService;
class UnlockManager;
class UserDataManager;
struct MiscParam;

// ---- Status effects

struct StatusEffectUIItemModel {
    Name statusEffectName;
    int stackCount = 0;
    bool isSingleInstance = false, isNegativeEffect = false;
    float duration = 0, stackDuration = 0; // seconds: when first shown; of one stack
    float currentStackDuration = 0;        // seconds that were left at `since`
    double since = 0;                      // game time of the last change
};
class StatusEffectUIItemView final : public TViewMono {
public:
    Ref<Text> timeText, countText;
    Ref<Image> frameImage, visualImage, cooldownImage;
    OrderedMap<std::string, std::string> icons; // sprite by effect name; "": default
    REFLECT(StatusEffectUIItemView, timeText, countText, frameImage, visualImage, cooldownImage, icons)
};
class StatusEffectUIItemPresenter final : public BaseUIItemPresenter<StatusEffectUIItemView, StatusEffectUIItemModel> {
public:
    void BindData(const StatusEffectUIItemModel& model) override;
    void Dispose() override;

private:
    Tween cooldownTweener;
};
class StatusEffectListAdapter final
    : public BasicListAdapter<StatusEffectUIItemModel, StatusEffectUIItemView, StatusEffectUIItemPresenter> {};

class UICombatView final : public TViewMono {
public:
    Ref<StatusEffectListAdapter> BuffListAdapter, DebuffListAdapter;
    REFLECT(UICombatView, BuffListAdapter, DebuffListAdapter)
};
class UICombatPresenter final : public BaseUIItemPresenter<UICombatView> {
public:
    using List = std::vector<StatusEffectUIItemModel>; // the newest first

    UICombatPresenter(SignalBus& signals, Container& container) : signals(signals), container(container) {}
    void BindData() override;

    static void Apply(const StatusEffectChangeElement& change, List& list);

private:
    void OnViewReady() override;

    SignalBus& signals;
    Container& container;
    List buffList, debuffList;
};

// ---- Auto-play

class AfkView final : public TViewMono {
public:
    Ref<Button> afkButton; // rotates while auto-play is enabled
    Ref<Object> afkPanel;  // visible while the hero is playing by himself
    REFLECT(AfkView, afkButton, afkPanel)
};
class AfkPresenter final : public BaseUIItemPresenter<AfkView> {
public:
    AfkPresenter(WayfarWorldController& worlds, UserDataManager& user, const UnlockManager& unlocks,
                 const MiscParam& params, ToastMessageService& toasts, SignalBus& signals)
        : worlds(worlds), user(user), unlocks(unlocks), params(params), toasts(toasts), signals(signals) {}
    void BindData() override;
    void Dispose() override;

private:
    void OnViewReady() override;
    void Apply(bool isOn);
    void Spin(bool isOn);

    WayfarWorldController& worlds;
    UserDataManager& user;
    const UnlockManager& unlocks;
    const MiscParam& params;
    ToastMessageService& toasts;
    SignalBus& signals;
    Tween afkButtonRotateTween;
};

} // namespace Game
