#pragma once
// Callback list of a control's event, such as a button's OnClick. Listeners are called in the order in which they were
// added; meanwhile they may add, remove or even destroy the control.
//
//     button->OnClick.Add(this, &ShopView::Buy);   button->OnClick.Remove(this, &ShopView::Buy);
//     auto id = button->OnClick.Add([] { … });     button->OnClick.Remove(id);
//     button->OnClick.Replace([] { … });           subscriptions += button->OnClick.Subscribe([] { … });

#include "Engine/Base/Subscription.h"

namespace Engine {

template<class... Args> class Listeners {
public:
    using Handler = std::function<void(Args...)>;
    using Id = uint64_t;

    Id Add(Handler handler) { return Add(std::move(handler), Key{}, false); }
    template<class Base, std::derived_from<Base> T> Id Add(T* owner, void (Base::*method)(Args...)) {
        return Add([owner, method](Args... args) { (owner->*method)(args...); }, Key(owner, method), false);
    }
    // For listeners from assets or the view's own code: RemoveAll keeps them.
    Id AddPermanent(Handler handler) { return Add(std::move(handler), Key{}, true); }
    // Removes the listener when the subscription ends, which may be after the control's destruction.
    [[nodiscard]] Subscription Subscribe(Handler handler) {
        Add(std::move(handler));
        return Subscription([entry = std::weak_ptr(list.back())] {
            if (auto kept = entry.lock()) kept->removed = true;
        });
    }

    void Remove(Id id) {
        RemoveIf([id](const Entry& entry) { return entry.id == id; });
    }
    template<class Base, std::derived_from<Base> T> void Remove(T* owner, void (Base::*method)(Args...)) {
        RemoveIf([key = Key(owner, method)](const Entry& entry) { return entry.key == key; });
    }
    void RemoveAll() {
        RemoveIf([](const Entry& entry) { return !entry.permanent; });
    }
    void Replace(Handler handler) {
        RemoveAll();
        Add(std::move(handler));
    }
    size_t Count() const {
        return std::count_if(list.begin(), list.end(), [](auto& entry) { return !entry->removed; });
    }

    void Invoke(Args... args) const {
        auto called = list; // a copy, since any listener may destroy the control
        for (auto& entry : called) {
            if (!entry->removed) entry->handler(args...);
        }
    }

private:
    // Identifies a listener by object and method, for Remove.
    struct Key {
        Key() = default;
        template<class T, class Method> Key(T* owner, Method method) : owner(owner) {
            static_assert(sizeof(method) <= sizeof(bytes));
            std::memcpy(bytes, &method, sizeof(method));
        }
        bool operator==(const Key& other) const {
            return owner && owner == other.owner && std::memcmp(bytes, other.bytes, sizeof(bytes)) == 0;
        }
        const void* owner = nullptr;
        std::byte bytes[16] = {};
    };
    struct Entry {
        Handler handler;
        Key key;
        Id id = 0;
        bool permanent = false, removed = false;
    };

    Id Add(Handler handler, Key key, bool permanent) {
        std::erase_if(list, [](auto& entry) { return entry->removed; });
        list.push_back(std::make_shared<Entry>(Entry{std::move(handler), key, ++lastId, permanent}));
        return lastId;
    }
    template<class F> void RemoveIf(F&& matches) {
        std::erase_if(list, [&](auto& entry) {
            entry->removed = entry->removed || matches(*entry);
            return entry->removed;
        });
    }

    std::vector<std::shared_ptr<Entry>> list;
    Id lastId = 0;
};

} // namespace Engine
