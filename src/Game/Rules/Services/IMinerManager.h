#pragma once
// Ore that has been mined grows again after its time. The town remembers what is spent, since it also works what the
// hero brings home; places ask here.
//
//     container.BindInterfacesAndSelf<MinerManager, IMinerManager>();

#include "Engine/Base/Clock.h"

#include <string>

namespace Game {

class IMinerManager {
public:
    virtual ~IMinerManager() = default;

    // Gives the time at which it was mined: now, or what is known if `resetExisting` is false.
    virtual DateTime StartMinerCooldown(const std::string& resourceId, const std::string& minerId, bool resetExisting,
                                        bool fireSignal) = 0;
    virtual bool HasDepletedMiner(const std::string& resourceId, const std::string& minerId) const = 0;
    virtual DateTime GetStartCooldownTime(const std::string& resourceId, const std::string& minerId) const = 0;
    virtual void RemoveDepletedMiner(const std::string& resourceId, const std::string& minerId) = 0;
};

} // namespace Game
