#pragma once
// Service locator for objects that no container creates (views, converters, scene objects):
//
//     auto& world = InjectionUtils::GetCurrentContainer().Resolve<WayfarWorldController>();
//
// The owner of a scene's container keeps a CurrentContainer beside it.

#include "Engine/Inject/Container.h"

namespace Kit {

class InjectionUtils {
public:
    // Container of the current scene, or of the project between scenes. Throws when there is none.
    static Container& GetCurrentContainer();
    static Container* FindCurrentContainer();

    // Binds each class both to itself and to Base, for ResolveAll<Base>():
    //     InjectionUtils::BindAll<IPaymentService, CoinPayment, AdPayment>(container);
    template<class Base, std::derived_from<Base>... Classes> static void BindAll(Container& container) {
        (container.BindInterfacesAndSelf<Classes, Base>(), ...);
    }
};

// RAII: makes a container the current one; its destruction restores the previous one.
class CurrentContainer {
public:
    explicit CurrentContainer(Container& container);
    ~CurrentContainer();
    CurrentContainer(const CurrentContainer&) = delete;

private:
    Container* container;
};

} // namespace Kit
