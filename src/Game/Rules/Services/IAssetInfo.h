#pragma once
// Interface that opens the info popup of an asset. Asset cells call it when they are tapped.

#include "Foundation/ToolsCollection/Transactions.h"

namespace Game {

class IAssetInfo {
public:
    virtual ~IAssetInfo() = default;
    virtual void ShowInfo(const Asset& asset, int level = 0) = 0; // 0: no level
};

} // namespace Game
