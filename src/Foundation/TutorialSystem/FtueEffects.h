#pragma once
// What makes an object of the screen stand out while a step wants it: a hand, a glow, a beat. Lists of them stand in the
// steps that change objects or put new ones there:
//
//     "Effects": [{"$type": "UIObjectSpawnerInfo", "ObjectAddressablePath": "FTUEHandTap", …}]
//
// A new one is a class and a line: `Implementations<IFtueEffect>().Add<GlowEffect>("GlowEffect");`

#include "Engine/Async/Task.h"
#include "Engine/Scene/Object.h"

namespace Foundation {

struct IFtueEffect {
    virtual ~IFtueEffect() = default;
    virtual Task<> Initialize(Object& target) = 0;
    // Takes away whatever Initialize has brought, also when it is not done yet, or has never begun.
    virtual void Cleanup() = 0;
};
using FtueEffects = std::vector<std::shared_ptr<IFtueEffect>>;

} // namespace Foundation
