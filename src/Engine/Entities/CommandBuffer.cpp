/*
 * Records changes to the world as commands in memory blocks and later runs them in the order of
 * recording. Each command is a header with a function pointer, followed directly by its payload.
 * Play and Drop walk the same blocks and call the same functions, differing in the `live` flag.
 * Both then set `used` to 0 and keep the blocks for the next recording.
 */
#include "Engine/Entities/CommandBuffer.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/World.h"

namespace Engine {

Entity CommandBuffer::CreateEmpty() {
    // The entity is reserved now so that later commands can name it. Playback brings it into the
    // world; dropping must give it back.
    Entity entity = world.Reserve();
    Record([](World& world, bool live, Entity who, void*) { live ? world.Bring(who) : world.GiveBack(who); }, entity,
           0);
    return entity;
}

Entity CommandBuffer::Instantiate(Entity source) {
    Entity entity = world.Reserve();
    RecordValue<Entity>(
        [](World& world, bool live, Entity who, void* payload) {
            live ? world.InstantiateInto(who, *static_cast<Entity*>(payload)) : world.GiveBack(who);
        },
        entity, source);
    return entity;
}

void CommandBuffer::Destroy(Entity entity) {
    Record(
        [](World& world, bool live, Entity who, void*) {
            if (live) world.Destroy(who);
        },
        entity, 0);
}

void CommandBuffer::SetEnabled(Entity entity, bool enabled) {
    RecordValue<bool>(
        [](World& world, bool live, Entity who, void* payload) {
            if (live) world.SetEnabled(who, *static_cast<bool*>(payload));
        },
        entity, enabled);
}

void CommandBuffer::Remove(Entity entity, ComponentId id) {
    RecordValue<ComponentId>(
        [](World& world, bool live, Entity who, void* payload) {
            if (live) world.Remove(who, *static_cast<ComponentId*>(payload));
        },
        entity, id);
}

void CommandBuffer::Switch(Entity entity, ComponentId id, bool on) {
    // Both fields are plain values, so the player needs no Held to destroy them.
    struct Bit {
        ComponentId Id;
        bool On;
    };
    RecordValue<Bit>(
        [](World& world, bool live, Entity who, void* payload) {
            auto [type, value] = *static_cast<Bit*>(payload);
            if (live) world.Switch(who, type, value);
        },
        entity, Bit{id, on});
}

void CommandBuffer::NextBlock(size_t size) {
    if (used == blocks.size()) blocks.emplace_back();
    Block& block = blocks[used++];
    // A block kept from an earlier round is reused if it is large enough, otherwise its memory is
    // replaced. A command larger than BlockSize gets a block of its own size.
    if (block.Size < size) {
        block.Size = std::max(size, BlockSize);
        block.Memory.reset(static_cast<std::byte*>(::operator new(block.Size, std::align_val_t(16))));
    }
    block.Used = 0;
}

template<class F> void CommandBuffer::ForEachCommand(F&& f) {
    // `used` and `Used` are read anew on each pass, so commands recorded during playback are
    // reached too. Blocks are indexed because `blocks` may reallocate then; the command's own
    // memory stays in place.
    for (size_t i = 0; i < used; ++i) {
        for (size_t at = 0; at < blocks[i].Used;) {
            auto& command = *reinterpret_cast<Command*>(blocks[i].Memory.get() + at);
            at += command.Size;
            f(command);
        }
    }
}

void CommandBuffer::PlayOne(Command& command, bool live) {
    try {
        // `&command + 1` is the payload's address, the same one that Record returned.
        command.Play(world, live, command.Who, &command + 1);
    } catch (const std::exception& error) { Log::Error("[World] A command failed: {0}", error.what()); }
}

void CommandBuffer::Play() {
    // Called once per playback, ahead of the first command, even if the buffer is empty.
    world.NextVersion();
    ForEachCommand([&](Command& command) { PlayOne(command, true); });
    used = 0;
}

void CommandBuffer::Drop() {
    // Runs the commands with `live` false, because just resetting `used` would leave entities
    // reserved and payloads undestroyed.
    ForEachCommand([&](Command& command) { PlayOne(command, false); });
    used = 0;
}

} // namespace Engine
