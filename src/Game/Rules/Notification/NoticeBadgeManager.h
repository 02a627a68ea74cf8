#pragma once
// Notice badges (red dots). An `INoticeSource` says whether there is something new; views subscribe to its id:
//
//     class MailBoxNoticeSource final : public BaseNoticeSource {
//     public:
//         MailBoxNoticeSource(SignalBus& signals, const MailBoxManager& mailBox)
//             : BaseNoticeSource("mailBox", signals), mailBox(mailBox) {}
//
//     private:
//         void Listen() override { CheckOn<MailInboxUpdatedSignal, MailClaimedSignal>(); }
//         bool Look() override { return mailBox.HasUnreadOrUnclaimed(); }
//         const MailBoxManager& mailBox;
//     };
//     project.Bind<MailBoxNoticeSource>().NonLazy();
//
// In a template: `news < NotificationBagItemView  NotificationBagItemView Id=mailBox`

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
    void RegisterSource(INoticeSource& source); // the first source of an id counts
    void Notify(const std::string& id, bool hasNotice) const;
    // Also calls back at once with the current state, if the source exists.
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
    virtual void Listen() = 0; // subscribe to signals that may change the result
    virtual bool Look() = 0;   // true when there is something new
    template<class... News> void CheckOn() {
        ((subscriptions += signals.Subscribe<News>([this] { CheckNotice(); })), ...);
    }
    Subscriptions subscriptions;

private:
    void End() override { Dispose(); }

    SignalBus& signals;
};

// The badge. Without an Id its screen shows and hides it.
class NotificationBagItemView final : public TViewMono {
public:
    Ref<Object> objIcon;
    std::string Id;
    REFLECT(NotificationBagItemView, objIcon, Id)

    void OnConstructed(NoticeBadgeManager* badges);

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
