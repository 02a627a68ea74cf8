#pragma once
// Object pool for short-lived objects (coins, damage numbers, cells, toasts):
//
//     DamageText& text = Spawn(*damageTextTemplate, &layer);              // same type as the original
//     Object& coin = ObjectPoolManager::Instance().Spawn("Drop/Coin", nullptr, position);
//     Recycle(text);
//
// An instance gets OnDisable and OnEnable between two uses. The last one recycled is reused first. Instances of an
// earlier scene are not reused, since their components keep its services.

#include "Engine/Scene/Object.h"

namespace Kit {

class ObjectPool;

class ObjectPoolManager {
public:
    ObjectPoolManager();
    ~ObjectPoolManager(); // destroys all pools
    static ObjectPoolManager& Instance();

    // Creates instances in advance, below the object "[Pool] name" under `root`. Further calls do nothing.
    void CreatePool(const Object& original, int count, Object* root = nullptr);

    // Places the instance like its original, below `parent` or the pool.
    Object& Spawn(const Object& original, Object* parent = nullptr);
    Object& Spawn(const Object& original, Object* parent, Vector3 position, Quaternion rotation = {},
                  bool inWorldSpace = true);
    // By the address of a template, which is loaded once.
    Object& Spawn(std::string_view address, Object* parent = nullptr);
    Object& Spawn(std::string_view address, Object* parent, Vector3 position, Quaternion rotation = {},
                  bool inWorldSpace = true);
    // By a component of the original, or by the component type of a template: Spawn<ToastView>("Toast").
    template<std::derived_from<Component> T> T& Spawn(const T& original, Object* parent = nullptr) {
        return Get<T>(Spawn(original.Owner(), parent));
    }
    template<std::derived_from<Component> T>
    T& Spawn(const T& original, Object* parent, Vector3 position, Quaternion rotation = {}, bool inWorldSpace = true) {
        return Get<T>(Spawn(original.Owner(), parent, position, rotation, inWorldSpace));
    }
    template<std::derived_from<Component> T> T& Spawn(std::string_view address, Object* parent = nullptr) {
        return Get<T>(Spawn(address, parent));
    }
    template<std::derived_from<Component> T> T& Spawn(std::string_view address, Object* parent, Vector3 position,
                                                      Quaternion rotation = {}, bool inWorldSpace = true) {
        return Get<T>(Spawn(address, parent, position, rotation, inWorldSpace));
    }

    // Logs and ignores objects that are not spawned by a pool.
    void Recycle(Object* object);
    void RecycleAll(std::string_view address);

private:
    template<class T> static T& Get(Object& object) {
        T* found = object.GetInChildren<T>(true);
        return found ? *found : object.Add<T>();
    }
    ObjectPool& PoolOf(const Object& original, Object* root = nullptr);
    const Object& OriginalOf(std::string_view address);

    struct State;
    std::unique_ptr<State> state;
};

// Shorthands for the shared manager.
template<class Original> auto& Spawn(const Original& original, Object* parent = nullptr) {
    return ObjectPoolManager::Instance().Spawn(original, parent);
}
template<class Original> auto& Spawn(const Original& original, Object* parent, Vector3 position,
                                     Quaternion rotation = {}, bool inWorldSpace = true) {
    return ObjectPoolManager::Instance().Spawn(original, parent, position, rotation, inWorldSpace);
}
inline void Recycle(Object& object) { ObjectPoolManager::Instance().Recycle(&object); }
inline void Recycle(Component& component) { Recycle(component.Owner()); }

} // namespace Kit
