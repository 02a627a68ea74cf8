#pragma once
// Small red marks on whatever has something for the player. Who knows of it is a source with an id; who shows it follows
// that id, and neither knows the other:
//
//     class TowerNoticeSource final : public BaseNoticeSource {
//     public:
//         TowerNoticeSource(SignalBus& signals, const TowerManager& tower)
//             : BaseNoticeSource("tower", signals), tower(tower) {}
//
//     private:
//         void Listen() override { CheckOn<RefreshNoticeSignal, TowerWonSignal>(); }
//         bool Look() override { return tower.HasGift(); }
//         const TowerManager& tower;
//     };
//     project.Bind<TowerNoticeSource>().NonLazy();
//
// In a template the mark is one line: `news < NotificationBagItemView  NotificationBagItemView Id=tower`

#include "Engine/Async/Event.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/Notification/Signals.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/UIModule/ItemPresenter.h"

namespace Engine {
class Container;
}

namespace Game {

class INoticeSource {
public:
    explicit INoticeSource(std::string id) : Id(std::move(id)) {}
    virtual ~INoticeSource() = default;

    const std::string Id;
    bool HasNotice = false;
    Event<> OnNoticeChanged;
};

class NoticeBadgeManager {
public:
    void RegisterSource(INoticeSource& source); // the first one of an id counts
    void Notify(const std::string& id, bool hasNotice) const;
    // Hears how it stands, too, if there is a source.
    [[nodiscard]] Subscription Subscribe(const std::string& id, std::function<void(bool hasNotice)> callback);

private:
    std::unordered_map<std::string, INoticeSource*> sources;
    std::unordered_map<std::string, Event<bool>> subscribers;
    Subscriptions subscriptions;
};

class BaseNoticeSource : public INoticeSource, public IDataManagerLifecycle, public IDisposable {
public:
    BaseNoticeSource(std::string id, SignalBus& signals) : INoticeSource(std::move(id)), signals(signals) {}
    void OnConstructed(MasterDataManager& master, NoticeBadgeManager& badges);
    void OnDataInitialized() final;
    void Dispose() final { subscriptions.Clear(); }
    void CheckNotice();

protected:
    virtual void Listen() = 0; // to what may change it
    virtual bool Look() = 0;   // is there something for the player?
    template<class... News> void CheckOn() {
        ((subscriptions += signals.Subscribe<News>([this] { CheckNotice(); })), ...);
    }
    Subscriptions subscriptions;

private:
    void End() override { Dispose(); }

    SignalBus& signals;
};

// The mark. Without an Id its screen switches it.
class NotificationBagItemView final : public TViewMono {
public:
    Ref<Object> objIcon;
    std::string Id;
    REFLECT(NotificationBagItemView, objIcon, Id)

    void Awake() override;

private:
    Subscription subscription;
};
struct NotificationBagItemModel {
    bool HasNotice = false;
};
class NotificationBagItemPresenter final
    : public BaseUIItemPresenter<NotificationBagItemView, NotificationBagItemModel> {
public:
    void BindData(const NotificationBagItemModel& model) override { View->objIcon->SetActive(model.HasNotice); }
};

void InstallNotification(Container& project); // the manager and all sources

} // namespace Game
