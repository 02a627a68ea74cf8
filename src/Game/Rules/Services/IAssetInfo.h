#pragma once
// Tells the player what something is that he has, may win or must pay with. Every cell that shows such a thing asks it
// when it is tapped.

#include "Foundation/ToolsCollection/Transactions.h"

namespace Game {

class IAssetInfo {
public:
    virtual ~IAssetInfo() = default;
    virtual void ShowInfo(const Asset& asset, int level = 0) = 0; // 0: it has none
};

} // namespace Game
