/*
 * Finds objects by type key and makes them on first request. A request is matched against the
 * contracts of the bindings here, then of the parents; the container that holds the binding makes
 * the object and keeps it in a slot. Constructors ask through the same functions, so making
 * recurses, and an object is recorded as made only after those that its constructor asked for.
 * Start creates what must exist at once, Tick and LateTick pass down to started children, and the
 * destructor disposes and releases in reverse order.
 */
#include "Engine/Inject/Container.h"

#include "Engine/Base/Log.h"

namespace Engine {

namespace {

// Types whose constructors are running, the outermost first. Used to report cycles and missing bindings.
std::vector<TypeKey> makings;

std::string Chain() {
    std::string chain;
    for (TypeKey type : makings) (chain += chain.empty() ? "" : " → ") += type->Name;
    return chain;
}

// The temporary entry makes the chain end with the type asked for: while A is being made, asking
// for B gives "A → B".
std::string ChainTo(TypeKey wanted) {
    Detail::Making last(wanted);
    return Chain();
}

} // namespace

namespace Detail {

Making::Making(TypeKey type) { makings.push_back(type); }
// Runs during unwinding too, so the stack stays balanced when a constructor throws.
Making::~Making() { makings.pop_back(); }

Call::~Call() = default;
// The address stays valid when Kept grows, since only the pointers move, not the objects.
void* Call::Keep(std::shared_ptr<void> value) { return Kept.emplace_back(std::move(value)).get(); }

std::shared_ptr<void> Own(void* object, void (*destroy)(void*)) { return {object, destroy}; }

// State of one object. Bindings point to it, so slots are allocated one by one and don't move when
// their list grows.
struct Slot {
    TypeKey Class;
    bool Shared; // all single bindings of the class share the object
    std::shared_ptr<void> Object;
    // True only while Make runs; a request in that time means a cycle.
    bool InWork = false;
};

void* FindObject(Container& container, TypeKey type, bool optional) {
    // These two need no binding, and the asking container gives its own.
    if (type == KeyOf<Container>()) return &container;
    if (type == KeyOf<SignalBus>()) return &container.bus;
    auto answer = container.OneAnswer(type);
    if (!answer) {
        // Null only stands for a missing binding; several bindings throw in OneAnswer even if the
        // request is optional.
        if (optional) return nullptr;
        throw Error("Nothing is bound to {0} ({1})", type->Name, ChainTo(type));
    }
    return container.Obtain(*answer).get();
}

std::shared_ptr<void> FindShared(Container& container, TypeKey type) {
    if (auto answer = container.OneAnswer(type)) return container.Obtain(*answer);
    throw Error("Nothing is bound to {0} ({1})", type->Name, ChainTo(type));
}

std::vector<std::shared_ptr<void>> FindAll(Container& container, TypeKey type) {
    std::vector<std::shared_ptr<void>> objects;
    // The outermost container's objects come first. Unlike in OneAnswer, bindings here don't hide
    // those of the parent.
    if (container.parent) objects = FindAll(*container.parent, type);
    for (auto& answer : container.AnswersHere(type)) objects.push_back(container.Obtain(answer));
    return objects;
}

} // namespace Detail

std::unique_ptr<Container> Container::CreateChild() { return std::unique_ptr<Container>(new Container(this)); }

Container::Container(Container* parent) : parent(parent), bus(parent ? &parent->bus : nullptr) {
    if (parent) parent->children.push_back(this);
}

Container::~Container() {
    assert(running == 0);
    Dispose();
    for (Container* child : children) { assert(!child && "A scene's container must go before the project's"); }
    // From here on, a destructor that asks for an object gets an Error instead of a new one.
    ended = true;
    while (!made.empty()) {
        // Going backwards releases an object before those its constructor asked for. It is moved
        // out first, so its entry is gone when its destructor runs.
        auto last = std::move(made.back()->Object);
        made.pop_back();
    }
    // Nulled, not erased, because the parent may be looping over its children; RunFrame erases the
    // gaps later.
    if (parent) std::replace(parent->children.begin(), parent->children.end(), this, static_cast<Container*>(nullptr));
}

// ---- Binding

Detail::Binding& Container::AddBinding(const Detail::Recipe& recipe,
                                       std::initializer_list<Detail::Binding::Contract> contracts) {
    // Allocated singly, so the reference stays valid when constructors add more bindings.
    return *bindings.emplace_back(std::make_unique<Detail::Binding>(Detail::Binding{&recipe, contracts}));
}

void Container::Unbind(TypeKey type) {
    std::erase_if(bindings, [type](auto& binding) {
        // A binding goes only with its last contract: one for A and B still answers to B after
        // Unbind(A). An object already made stays in its slot.
        return std::erase_if(binding->Contracts, [type](auto& contract) { return contract.Key == type; }) &&
               binding->Contracts.empty();
    });
}

bool Container::IsBound(TypeKey type) const {
    for (auto& binding : bindings) {
        for (auto& contract : binding->Contracts) {
            if (contract.Key == type) return true;
        }
    }
    return parent && parent->IsBound(type);
}

// ---- Asking

std::vector<Container::Answer> Container::AnswersHere(TypeKey type) {
    std::vector<Answer> answers;
    for (auto& binding : bindings) {
        for (auto& contract : binding->Contracts) {
            if (contract.Key == type) answers.push_back({this, binding.get(), contract.Cast});
        }
    }
    return answers;
}

std::optional<Container::Answer> Container::OneAnswer(TypeKey type) {
    auto answers = AnswersHere(type);
    // Ambiguity is judged per container: two bindings here throw, but one here simply hides the
    // parent's.
    if (answers.size() > 1)
        throw Error("{0} things are bound to {1}, but one is asked for ({2})", answers.size(), type->Name,
                    ChainTo(type));
    if (!answers.empty()) return answers.front();
    return parent ? parent->OneAnswer(type) : std::nullopt;
}

std::shared_ptr<void> Container::Obtain(const Answer& answer) {
    auto object = answer.Owner->Obtain(*answer.Binding, *this);
    void* as = answer.Cast(object.get());
    // The result shares ownership of the whole object but points to the contract's type, whose
    // address may differ.
    return {std::move(object), as};
}

std::shared_ptr<void> Container::Obtain(Detail::Binding& binding, Container& asking) {
    TypeKey type = binding.Recipe->Class;
    if (ended) throw Error("{0} is asked for after its container has ended ({1})", type->Name, ChainTo(type));
    bool single = binding.Lifetime == Detail::Lifetime::Single;
    // Two single bindings of one class, say for two interfaces, end up with the same slot. Any
    // other binding gets a slot of its own.
    if (!binding.Slot && single) {
        for (auto& slot : slots) {
            if (slot->Shared && slot->Class == type) binding.Slot = slot.get();
        }
    }
    if (!binding.Slot)
        binding.Slot = slots.emplace_back(std::make_unique<Detail::Slot>(Detail::Slot{type, single, nullptr})).get();
    Detail::Slot& slot = *binding.Slot;
    if (slot.Object) return slot.Object;
    if (slot.InWork)
        throw Error("{0} needs itself; one of these must take the next as Lazy ({1})", type->Name, ChainTo(type));

    // An object may have two bindings, only one of which has a factory or instance.
    Detail::Binding* source = &binding;
    // If several single bindings of the class have a source, the last one wins.
    for (auto& other : bindings) {
        if (single && other->Source && other->Recipe->Class == type && other->Lifetime == Detail::Lifetime::Single)
            source = other.get();
    }
    // Stays on the stack until the end, so errors in Constructed and in the hooks name this type,
    // too.
    Detail::Making making(type);
    struct Work {
        bool& running;
        // Also runs if Make throws, so a later request can try again and isn't taken for a cycle.
        ~Work() { running = false; }
    };
    {
        Work work{slot.InWork = true};
        slot.Object = Make(*source, asking);
    }
    // Recorded after Make, so whatever the constructor asked for stands before it.
    made.push_back(&slot);
    // Objects from a source skip this step. The slot is already filled, so others made in
    // Constructed may ask for this object.
    if (!source->Source && binding.Recipe->Constructed) {
        try {
            binding.Recipe->Constructed(*this, slot.Object.get());
        } catch (...) {
            // Constructed may have made more objects, so this one needn't be the last. With the
            // slot emptied, the next request makes it anew.
            std::erase(made, &slot);
            slot.Object.reset();
            throw;
        }
    }
    auto object = slot.Object;
    Adopt(binding, object.get());
    return object;
}

std::shared_ptr<void> Container::Make(Detail::Binding& binding, Container& asking) {
    TypeKey type = binding.Recipe->Class;
    if (!binding.Source && !binding.Recipe->Make)
        throw Error("{0} is bound, but nothing says how it is made ({1})", type->Name, Chain());
    // A source sees the container that asked, perhaps a child; a recipe's constructor sees only
    // this container and its parents.
    auto object = binding.Source ? binding.Source(asking) : binding.Recipe->Make(*this);
    if (!object) throw Error("What makes {0} gave nothing ({1})", type->Name, Chain());
    return object;
}

// ---- Hooks

// An object may be bound twice or come from the parent; its hooks are called once.
bool Container::Knows(void* object) const {
    return std::any_of(hooked.begin(), hooked.end(), [object](auto& known) { return known.Hooks.Self == object; }) ||
           (parent && parent->Knows(object));
}

void Container::Adopt(const Detail::Binding& binding, void* object) {
    if (!binding.Recipe->Hooks) return;
    auto hooks = binding.Recipe->Hooks(object);
    if (!(hooks.Initializable || hooks.Tickable || hooks.LateTickable || hooks.Disposable) || Knows(hooks.Self)) return;
    hooked.push_back({hooks, binding.Recipe->Class});
    // Before Start has finished, initializing is left to the loop that Start runs.
    if (started) Initialize();
}

void Container::Start() {
    // Constructors may add bindings.
    std::vector<Detail::Binding*> done;
    // Each pass collects first, since making objects may grow the list. If A's constructor binds C
    // to be made at once, the second pass makes C and the third finds nothing and ends.
    for (bool more = true; more;) {
        std::vector<Detail::Binding*> next;
        for (auto& binding : bindings) {
            const bool isAtOnce = binding->AtOnce || binding->Recipe->RunsByItself;
            if (isAtOnce && std::find(done.begin(), done.end(), binding.get()) == done.end())
                next.push_back(binding.get());
        }
        for (auto* binding : next) Obtain(*binding, *this);
        done.insert(done.end(), next.begin(), next.end());
        more = !next.empty();
    }
    Initialize();
    // Set last: objects created by an Initialize() are picked up by the loop already running, and
    // a parent doesn't tick this container before.
    started = true;
}

void Container::Initialize() {
    // Initialize() may create further objects, so the next one is searched each time.
    const auto isNext = [](const Hooked& known) { return !known.Initialized && known.Hooks.Initializable; };
    for (auto next = hooked.begin(); (next = std::ranges::find_if(hooked, isNext)) != hooked.end();) {
        // Marked before the call, so a nested Initialize() doesn't repeat it. The iterator isn't
        // used afterwards, as the list may have grown.
        next->Initialized = true;
        next->Hooks.Initializable->Initialize();
    }
}

void Container::RunFrame(void (Container::*frame)(), std::string_view hook, void (*call)(const Detail::ObjectHooks&)) {
    // Gaps are erased only outside of any frame, where no loop relies on the positions.
    if (running == 0) std::erase(children, nullptr);
    ++running;
    // Objects created meanwhile follow in the next frame.
    for (size_t i = 0, count = hooked.size(); i < count; ++i) {
        // A copy, because the call may create objects and reallocate the list.
        const Hooked known = hooked[i];
        try {
            call(known.Hooks);
        } catch (const std::exception& error) {
            // An error that repeats in every frame is logged once.
            std::string& last = complaints[{known.Hooks.Self, hook}];
            // Compares with the previous message of this object and hook: "x", "x", "y" logs
            // twice, "x", "y", "x" three times.
            if (std::exchange(last, error.what()) != error.what())
                Log::Error("{0} failed in {1}: {2}", known.Class->Name, hook, last);
        }
    }
    for (size_t i = 0; i < children.size(); ++i) {
        // Checked at each step, since a child may have been destroyed by an earlier call.
        if (children[i] && children[i]->started) (children[i]->*frame)();
    }
    --running;
}

void Container::Tick() {
    RunFrame(&Container::Tick, "Tick", [](const Detail::ObjectHooks& object) {
        if (object.Tickable) object.Tickable->Tick();
    });
}

void Container::LateTick() {
    RunFrame(&Container::LateTick, "LateTick", [](const Detail::ObjectHooks& object) {
        if (object.LateTickable) object.LateTickable->LateTick();
    });
}

void Container::Dispose() {
    while (!hooked.empty()) {
        Hooked last = hooked.back();
        // Removed before the call, so no hook runs twice, and objects that Dispose creates are
        // disposed by the same loop.
        hooked.pop_back();
        if (!last.Hooks.Disposable) continue;
        try {
            last.Hooks.Disposable->Dispose();
        } catch (const std::exception& error) {
            Log::Error("{0} failed in Dispose: {1}", last.Class->Name, error.what());
        }
    }
    // Closed last, so that the bus is still open while objects dispose.
    bus.Close();
}

} // namespace Engine
