/*
 * Passes notice states from sources to the callbacks subscribed under the same id. Sources and
 * views may arrive in either order: registering a source announces its current state to waiting
 * callbacks, and subscribing replays the state if the source exists. A source registers at
 * construction but first computes its state once the data is initialized.
 */
#include "Game/Rules/Notification/NoticeBadgeManager.h"

namespace Game {

void NoticeBadgeManager::RegisterSource(INoticeSource& source) {
    if (!sources.emplace(source.Id, &source).second) return;
    // The source is captured by reference and kept by address, so it must stay alive while this
    // subscription exists.
    subscriptions += source.OnNoticeChanged.Subscribe([this, &source] { Notify(source.Id, source.HasNotice); });
    Notify(source.Id, source.HasNotice);
}

void NoticeBadgeManager::Notify(const std::string& id, bool hasNotice) const {
    if (auto badges = subscribers.find(id); badges != subscribers.end()) badges->second(hasNotice);
}

Subscription NoticeBadgeManager::Subscribe(const std::string& id, std::function<void(bool hasNotice)> callback) {
    if (auto source = sources.find(id); source != sources.end()) callback(source->second->HasNotice);
    return subscribers[id].Subscribe(std::move(callback));
}

void BaseNoticeSource::OnConstructed(MasterDataManager& master, NoticeBadgeManager& badges) {
    badges.RegisterSource(*this);
    IDataManagerLifecycle::OnConstructed(master);
}

void BaseNoticeSource::OnDataInitialized() {
    Listen();
    CheckNotice();
}

void BaseNoticeSource::CheckNotice() {
    HasNotice = Look();
    OnNoticeChanged();
}

void NotificationBagItemView::OnConstructed(NoticeBadgeManager* badges) {
    if (badges && !Id.empty())
        subscription = badges->Subscribe(Id, [this](bool hasNotice) { objIcon->SetActive(hasNotice); });
}

} // namespace Game
