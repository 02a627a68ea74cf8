#pragma once
// Interface for tutorial effects that highlight a UI object (hand, glow, pulse). Steps list them:
//
//     "Effects": [{"$type": "UIObjectSpawnerInfo", "ObjectAddressablePath": "FTUEHandTap", …}]
//
// To add one, write a class and register it: `Implementations<IFtueEffect>().Add<GlowEffect>("GlowEffect");`

#include "Engine/Async/Task.h"
#include "Engine/Scene/Object.h"

namespace Foundation {

struct IFtueEffect {
    virtual ~IFtueEffect() = default;
    virtual Task<> Initialize(Object& target) = 0;
    // Removes everything that Initialize has created; also called before it has finished or started.
    virtual void Cleanup() = 0;
};
using FtueEffects = std::vector<std::shared_ptr<IFtueEffect>>;

} // namespace Foundation
