#pragma once
// Command buffer: structural changes recorded while systems run, and played back in order at a fixed point of the
// frame. Commands for entities that are gone by then are dropped; a failing command doesn't stop the others.
//
//     CommandBuffer& commands = Commands<EndSimulation>();
//     Entity arrow = commands.Instantiate(prefab);
//     commands.Add(arrow, Target{enemy});        // usable at once, inside values too
//     commands.Add(enemy, HuntedBy{arrow});

#include "Engine/Entities/Terms.h"

namespace Engine {

class World;

class CommandBuffer {
public:
    explicit CommandBuffer(World& world) : world(world) {}
    ~CommandBuffer() { Drop(); }
    CommandBuffer(const CommandBuffer&) = delete;

    template<class... Components> Entity Create(Components&&... components) {
        Entity entity = CreateEmpty();
        if constexpr (sizeof...(Components) > 0) Add(entity, std::forward<Components>(components)...);
        return entity;
    }
    Entity Instantiate(Entity source);
    void Destroy(Entity entity);
    void SetEnabled(Entity entity, bool enabled); // including its linked group

    // Adds or overwrites components; a buffer loses its old elements. Several values are one command.
    template<class... Values>
    requires(sizeof...(Values) > 0) void Add(Entity entity, Values&&... values);
    template<class T> void Add(Entity entity) { Add(entity, StoredAs<T>()); }
    template<class Value> void AddSwitched(Entity entity, Value&& value, bool on) {
        using T = ComponentOf<Value>;
        Add(entity, std::forward<Value>(value));
        Switch<T>(entity, on);
    }
    template<class T> void Remove(Entity entity) { Remove(entity, ComponentIdOf<T>()); }
    void Remove(Entity entity, ComponentId id);
    template<class T> void Switch(Entity entity, bool on) { Switch(entity, ComponentIdOf<T>(), on); }
    void Switch(Entity entity, ComponentId id, bool on);

    // Returns a new buffer to fill now; played back, it replaces the entity's buffer.
    template<class T> Buffer<T>& SetBuffer(Entity entity);
    // Adds an empty buffer if there is none.
    template<class T> void EnsureBuffer(Entity entity);
    // Appends to the buffer that exists at playback; without one it does nothing.
    template<class T> void Append(Entity entity, T element);
    // Any other change that depends on the state at playback: `action(World&)`.
    template<class F> void Run(F action);

    void Play(); // plays all commands and clears the buffer
    void Drop(); // clears the buffer
    bool Empty() const { return used == 0; }

private:
    // Plays a command, or, if not `live`, only undoes its reservation. The payload is destroyed in both cases.
    using Player = void (*)(World& world, bool live, Entity entity, void* payload);
    template<class T> struct Held {
        T& Value;
        explicit Held(void* payload) : Value(*static_cast<T*>(payload)) {}
        ~Held() { Value.~T(); }
    };
    struct Command {
        Player Play;
        Entity Who;
        uint32_t Size; // including this header
    };
    static constexpr size_t BlockSize = 32 * 1024;
    struct FreeBlock {
        void operator()(std::byte* block) const { ::operator delete(block, std::align_val_t(16)); }
    };
    struct Block {
        std::unique_ptr<std::byte, FreeBlock> Memory;
        size_t Used = 0, Size = 0;
    };

    Entity CreateEmpty();
    // Allocates a command with its payload; both stay in place until they are played.
    void* Record(Player play, Entity entity, size_t payload) {
        size_t size = (sizeof(Command) + payload + 15) & ~size_t(15);
        if (used == 0 || blocks[used - 1].Used + size > blocks[used - 1].Size) NextBlock(size);
        Block& block = blocks[used - 1];
        auto* command = reinterpret_cast<Command*>(block.Memory.get() + block.Used);
        block.Used += size;
        *command = {play, entity, static_cast<uint32_t>(size)};
        return command + 1;
    }
    template<class Payload, class... Values> Payload& RecordValue(Player play, Entity entity, Values&&... values) {
        static_assert(alignof(Payload) <= 16);
        return *new (Record(play, entity, sizeof(Payload))) Payload(std::forward<Values>(values)...);
    }
    void NextBlock(size_t size);
    template<class F> void ForEachCommand(F&& f);
    void PlayOne(Command& command, bool live);

    World& world;
    std::vector<Block> blocks;
    size_t used = 0; // blocks in use
};

} // namespace Engine
