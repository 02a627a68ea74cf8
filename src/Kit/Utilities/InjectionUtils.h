#pragma once
// Service locator for code that no container creates and that outlives scenes, such as console commands. Everything else
// has constructor parameters, and components have `OnConstructed`.
//
//     auto& world = InjectionUtils::GetCurrentContainer().Resolve<WayfarWorldController>();
//
// A CurrentContainer sets the container, as SceneContexts does for each scene.

#include "Engine/Inject/Container.h"
#include "Engine/Inject/CurrentContainer.h"

namespace Kit {

class InjectionUtils {
public:
    // Container of the current scene, or of the project between scenes. Throws when there is none.
    static Container& GetCurrentContainer();
    static Container* FindCurrentContainer() { return CurrentContainer::Find(); }

    // Binds each class both to itself and to Base, for ResolveAll<Base>():
    //     InjectionUtils::BindAll<IPaymentService, CoinPayment, AdPayment>(container);
    template<class Base, std::derived_from<Base>... Classes> static void BindAll(Container& container) {
        (container.BindInterfacesAndSelf<Classes, Base>(), ...);
    }
};

} // namespace Kit
