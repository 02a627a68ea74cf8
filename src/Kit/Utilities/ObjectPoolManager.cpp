#include "Kit/Utilities/ObjectPoolManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Inject/CurrentContainer.h"
#include "Engine/Scene/Template.h"

namespace Kit {

// All instances of one original. Inactive ones lie below `home`.
class ObjectPool {
public:
    ObjectPool(const Object& original) : original(original) {}
    ~ObjectPool();
    void ForgetDestroyed(); // removes spawned instances that were destroyed with their scenes

    Ref<const Object> original;
    Ref<Object> home, root;
    std::vector<Ref<Object>> resting, spawned;
};

namespace {

// Links an instance to its pool.
class PoolMember final : public Component {
public:
    ObjectPool* pool = nullptr;
    int place = -1;        // in `spawned`; -1 while it rests
    uint32_t services = 0; // version of the container that has injected its components; 0 before its first use
    REFLECT(PoolMember)
};

// RectTransforms position interface objects.
bool IsPlacedByComponent(const Object& object) {
    for (Component* component : object.Components()) {
        if (component->Class().HearsMoves) return true;
    }
    return false;
}

} // namespace

ObjectPool::~ObjectPool() {
    for (auto& object : spawned) {
        if (object) object->Get<PoolMember>()->pool = nullptr;
    }
    if (home) home->Destroy();
}

void ObjectPool::ForgetDestroyed() {
    std::erase_if(spawned, [](auto& object) { return !object; });
    for (size_t i = 0; i < spawned.size(); ++i) spawned[i]->Get<PoolMember>()->place = static_cast<int>(i);
}

struct ObjectPoolManager::State {
    std::unordered_map<const Object*, std::unique_ptr<ObjectPool>> pools;
    std::unordered_map<std::string, std::shared_ptr<Template>> templates; // by address
    Ref<Object> root;
    Ref<Object> nursery; // inactive parent for new instances, so that they awake only where they are spawned

    Object& Root() {
        if (!root) {
            root = Object::Create("ObjectPoolManager");
            root->KeepThroughLoads();
            nursery = Object::Create("New", root);
            nursery->SetActive(false);
        }
        return *root;
    }

    Object& HomeOf(ObjectPool& pool) {
        if (!pool.home) {
            Object* root = pool.root;
            pool.home = Object::Create("[Pool] " + pool.original->Name, root ? root : &Root());
        }
        return *pool.home;
    }

    Object& Make(ObjectPool& pool) {
        Root();
        Object& object = pool.original->Copy(nursery);
        object.Add<PoolMember>().pool = &pool;
        return object;
    }

    // Returns an inactive instance, detached from the pool.
    Object& Take(ObjectPool& pool) {
        Object* object = nullptr;
        const uint32_t services = CurrentContainer::Version();
        while (!object && !pool.resting.empty()) { // some may have been destroyed with their scene
            object = pool.resting.back();
            pool.resting.pop_back();
            if (!object) continue;
            // Components keep services of the scene in which they awoke, which may be gone.
            const uint32_t own = object->Get<PoolMember>()->services;
            if (own != 0 && own != services) std::exchange(object, nullptr)->Destroy();
        }
        if (!object) {
            object = &Make(pool);
            object->SetActive(false); // it awakes when it is in its place
        }
        if (pool.spawned.size() == pool.spawned.capacity()) pool.ForgetDestroyed();
        auto& member = *object->Get<PoolMember>();
        member.place = static_cast<int>(pool.spawned.size());
        member.services = services;
        pool.spawned.push_back(object);
        return *object;
    }

    void Rest(ObjectPool& pool, Object& object) {
        object.SetActive(false);
        object.SetParent(&HomeOf(pool));
        pool.resting.push_back(object);
    }
};

ObjectPoolManager::ObjectPoolManager() : state(std::make_unique<State>()) {}
ObjectPoolManager::~ObjectPoolManager() {
    state->pools.clear();
    if (state->root) state->root->Destroy();
}

// Never destroyed: objects may be recycled while the program ends.
ObjectPoolManager& ObjectPoolManager::Instance() {
    static auto* manager = new ObjectPoolManager;
    return *manager;
}

ObjectPool& ObjectPoolManager::PoolOf(const Object& original, Object* root) {
    auto& pool = state->pools[&original];
    if (!pool || !pool->original) { // the original was destroyed, and a new one has the same address
        pool = std::make_unique<ObjectPool>(original);
        pool->root = root;
    }
    return *pool;
}

void ObjectPoolManager::CreatePool(const Object& original, int count, Object* root) {
    if (state->pools.contains(&original) && state->pools[&original]->original) return;
    ObjectPool& pool = PoolOf(original, root);
    for (int i = 0; i < count; ++i) state->Rest(pool, state->Make(pool));
}

Object& ObjectPoolManager::Spawn(const Object& original, Object* parent) {
    ObjectPool& pool = PoolOf(original);
    Object& object = state->Take(pool);
    object.SetParent(parent ? parent : &state->HomeOf(pool));
    if (!IsPlacedByComponent(object)) {
        object.SetLocalPosition(original.LocalPosition());
        object.SetLocalRotation(original.LocalRotation());
    }
    object.SetActive(true);
    return object;
}

Object& ObjectPoolManager::Spawn(const Object& original, Object* parent, Vector3 position, Quaternion rotation,
                                 bool inWorldSpace) {
    ObjectPool& pool = PoolOf(original);
    Object& object = state->Take(pool);
    object.SetParent(parent ? parent : &state->HomeOf(pool));
    if (inWorldSpace) {
        object.SetPosition(position);
        object.SetRotation(rotation);
    } else {
        object.SetLocalPosition(position);
        object.SetLocalRotation(rotation);
    }
    object.SetActive(true);
    return object;
}

const Object& ObjectPoolManager::OriginalOf(std::string_view address) {
    auto& found = state->templates[std::string(address)];
    if (!found) {
        auto loading = Assets::Load<Template>(address);
        loading.operator->(); // throws the error of the load
        found = loading.Result();
    }
    return found->Root();
}

Object& ObjectPoolManager::Spawn(std::string_view address, Object* parent) {
    return Spawn(OriginalOf(address), parent);
}
Object& ObjectPoolManager::Spawn(std::string_view address, Object* parent, Vector3 position, Quaternion rotation,
                                 bool inWorldSpace) {
    return Spawn(OriginalOf(address), parent, position, rotation, inWorldSpace);
}

void ObjectPoolManager::Recycle(Object* object) {
    if (!object || !object->IsAlive()) {
        Log::Error("Object is null, it's already destroyed, can't recycle it!");
        return;
    }
    auto* member = object->Get<PoolMember>();
    if (!member || !member->pool || member->place < 0) {
        Log::Error("Can't recycle object {0}, maybe you already recycled it!", object->Path());
        return;
    }
    ObjectPool& pool = *member->pool;
    size_t place = std::exchange(member->place, -1);
    if (place + 1 < pool.spawned.size()) { // swap and pop
        pool.spawned[place] = pool.spawned.back();
        if (Object* moved = pool.spawned[place]) moved->Get<PoolMember>()->place = static_cast<int>(place);
    }
    pool.spawned.pop_back();
    state->Rest(pool, *object);
}

void ObjectPoolManager::RecycleAll(std::string_view address) {
    auto found = state->templates.find(std::string(address));
    if (found == state->templates.end()) return;
    for (auto& object : std::vector(PoolOf(found->second->Root()).spawned)) {
        if (object) Recycle(object);
    }
}

} // namespace Kit
