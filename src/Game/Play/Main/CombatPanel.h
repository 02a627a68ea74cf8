#pragma once
// What the player sees of a fight besides the fight: what happens to his hero, and whether he fights by himself.

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Ordered.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class UnlockManager;
class UserDataManager;
struct MiscParam;

// ---- What happens to the hero

struct StatusEffectUIItemModel {
    Name statusEffectName;
    int stackCount = 0;
    bool isSingleInstance = false, isNegativeEffect = false;
    float duration = 0, stackDuration = 0; // seconds, when it was first shown; of one stack
    float currentStackDuration = 0;        // as last heard
    double since = 0;                      // when that was
};
class StatusEffectUIItemView final : public TViewMono {
public:
    Ref<Text> timeText, countText;
    Ref<Image> frameImage, visualImage, cooldownImage;
    OrderedMap<std::string, std::string> icons; // by the effect's name; "" for those without one of their own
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

// ---- Whether he fights by himself

class AfkView final : public TViewMono {
public:
    Ref<Button> afkButton; // its picture turns while that is switched on
    Ref<Object> afkPanel;  // there while he really does
    REFLECT(AfkView, afkButton, afkPanel)
};
class AfkPresenter final : public BaseUIItemPresenter<AfkView> {
public:
    AfkPresenter(WayfarWorldController& worlds, UserDataManager& user, const UnlockManager& unlocks,
                 const MiscParam& params, SignalBus& signals)
        : worlds(worlds), user(user), unlocks(unlocks), params(params), signals(signals) {}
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
    SignalBus& signals;
    Tween afkButtonRotateTween;
};

} // namespace Game
