#pragma once
// Copies a record on the main thread, so that another thread can serialise it. Copying the plain values of all fields
// into one block is fast; turning them into JSON takes many frames' worth of time.
//
//     RecordSnapshot snapshot(TypeOf<UserInventory>(), &inventory);    // main thread
//     std::string text = snapshot.ToJsonText();                        // any thread; equals JsonText(inventory)

#include "Engine/Base/Reflect.h"

namespace Kit {

class RecordSnapshot {
public:
    RecordSnapshot(const TypeInfo& type, const void* record);
    std::string ToJsonText() const;

    struct Block {
        std::unique_ptr<char[]> Bytes;
        size_t Used = 0;
    };

private:
    const TypeInfo* type;
    std::vector<Block> blocks;
};

} // namespace Kit
