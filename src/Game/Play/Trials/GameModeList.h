#pragma once
// Screen with the list of game modes: a card for each, with progress, key price, refresh time or required level.
//
// Progress and keys of a mode come from a provider with the id of its row:
//
//     project.Bind<IGameModeItemDisplayProvider>().To<TowerModeDisplayProvider>();

#include "Engine/Base/Clock.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Game/Screens/CommonUIs/HeaderCurrencyManager.h"
#include "Game/World/GameMode/GameModeBlueprint.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/GrayScale.h"
#include "Kit/UIModule/Lists/MixedListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class IEventTimelineService;
class PlayerLevelProgressionBlueprint;
class ToastMessageService;
class UserDataManager;

class IGameModeItemDisplayProvider {
public:
    struct Information { // progress of the player
        std::string_view Entry;
        int Value = 0;
    };

    virtual ~IGameModeItemDisplayProvider() = default;
    virtual std::string_view ModeId() const = 0;
    virtual std::optional<Information> GetInformation() const { return {}; }
    virtual std::vector<std::pair<std::string, int>>
    GetCurrencies() const = 0; // what the player owns of its price: icon, amount
    virtual std::optional<TimeSpan> GetRefreshIn() const { return {}; } // time until there are new keys
    virtual bool ShouldShowNotice() const { return false; }             // a key is free
};

struct GameModeItemModel final : MultiplePrefabsModel {
    const GameModeRecord* Record = nullptr;
    std::function<void()> OnClick;

    std::string_view PrefabName() const override {
        return Record->OverridePrefabView.empty() ? "GameModeItemView" : std::string_view(Record->OverridePrefabView);
    }
    ItemPresenterType PresenterType() const override;
};

class GameModeItemView final : public TViewMono {
public:
    Ref<Button> btnSelect;
    Ref<Text> txtName, txtDescription, txtRefreshIn, txtTimeline, txtInformation, txtLockInfo, txtEnter;
    Ref<Image> imgIcon, imgBackground, frame;
    Ref<Object> currencyRoot, currencyGroup;
    Ref<CurrencyTextView> currencyEntryPrefab;
    Ref<Object> noticeIcon;
    REFLECT(GameModeItemView, btnSelect, txtName, txtDescription, txtRefreshIn, txtTimeline, txtInformation,
            txtLockInfo, txtEnter, imgIcon, imgBackground, frame, currencyRoot, currencyGroup, currencyEntryPrefab,
            noticeIcon)
};

class GameModeItemPresenter final : public BaseUIItemPresenter<GameModeItemView, std::shared_ptr<GameModeItemModel>> {
public:
    using Providers = std::vector<std::shared_ptr<IGameModeItemDisplayProvider>>;

    GameModeItemPresenter(Providers providers, const UserDataManager& user,
                          const PlayerLevelProgressionBlueprint& progress, const IEventTimelineService& calendar,
                          ToastMessageService& toasts)
        : providers(std::move(providers)), user(user), progress(progress), calendar(calendar), toasts(toasts) {}
    void BindData(const std::shared_ptr<GameModeItemModel>& mode) override;
    void Dispose() override;

private:
    int GetUnlockLevel(const std::string& modeId) const; // 0: always unlocked
    void BindCurrencies(const IGameModeItemDisplayProvider* provider);
    // Shows the time left, and restarts when it is over. Hides the label when `left` returns none.
    static void CountDown(Subscription& countdown, Ref<Text> label, std::function<std::optional<TimeSpan>()> left);

    Providers providers;
    const UserDataManager& user;
    const PlayerLevelProgressionBlueprint& progress;
    const IEventTimelineService& calendar;
    ToastMessageService& toasts;
    std::vector<Ref<CurrencyTextView>> currencyEntries;
    Subscription untilKeys, untilEvent;
};

class GameModeAdapter final : public MultiplePrefabsListAdapter<GameModeItemModel, GameModeItemView> {};

class GameModeScreenView final : public BaseView {
public:
    Ref<Button> btnClose;
    Ref<GameModeAdapter> gameModeAdapter;
    REFLECT_DERIVED(GameModeScreenView, BaseView, btnClose, gameModeAdapter)
};

class GameModeScreenPresenter final : public BaseScreenPresenter<GameModeScreenView> {
public:
    explicit GameModeScreenPresenter(const GameModeBlueprint& modes) : modes(modes) {}
    Task<> BindData() override;

private:
    const GameModeBlueprint& modes;
};

void InstallTrials(Container& project);

} // namespace Game
