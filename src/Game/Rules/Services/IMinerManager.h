#pragma once
// Interface to the cooldowns of mined ore. The town saves them, POIs query them.
//
//     container.BindInterfacesAndSelf<MinerManager, IMinerManager>();

#include "Engine/Base/Clock.h"

#include <string>

namespace Game {

class IMinerManager {
public:
    virtual ~IMinerManager() = default;

    // Returns the time of mining: now, or the saved one if `resetExisting` is false.
    virtual DateTime StartMinerCooldown(const std::string& resourceId, const std::string& minerId, bool resetExisting,
                                        bool fireSignal) = 0;
    virtual bool HasDepletedMiner(const std::string& resourceId, const std::string& minerId) const = 0;
    virtual DateTime GetStartCooldownTime(const std::string& resourceId, const std::string& minerId) const = 0;
    virtual void RemoveDepletedMiner(const std::string& resourceId, const std::string& minerId) = 0;
};

} // namespace Game
