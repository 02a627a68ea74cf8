#pragma once
// A record as it was at one moment. The game changes its records all the time, and writing a large one as text takes
// many frames' worth of work. So a save first copies the plain values of all fields into one block of memory, which is
// quick; turning them into text is done beside the game, from the copy.
//
//     RecordSnapshot snapshot(TypeOf<UserInventory>(), inventory);     // on the main loop
//     std::string text = snapshot.ToJsonText();                        // anywhere; the same as JsonText(inventory)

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
