#pragma once
// Services for those whom no container made: views, converters, objects of a scene.
//
//     auto& world = InjectionUtils::GetCurrentContainer().Resolve<WayfarWorldController>();
//
// Whoever builds a scene's container keeps a CurrentContainer beside it.

#include "Engine/Inject/Container.h"

namespace Kit {

class InjectionUtils {
public:
    // The one of the current scene; without a scene, the project's. None at all is an Error.
    static Container& GetCurrentContainer();
    static Container* FindCurrentContainer();

    // Binds each class to itself and to the Base, of which all can be asked for at once:
    //     InjectionUtils::BindAll<IPaymentService, CoinPayment, AdPayment>(container);
    template<class Base, std::derived_from<Base>... Classes> static void BindAll(Container& container) {
        (container.BindInterfacesAndSelf<Classes, Base>(), ...);
    }
};

// Makes a container the current one as long as it lives; then the one before is it again.
class CurrentContainer {
public:
    explicit CurrentContainer(Container& container);
    ~CurrentContainer();
    CurrentContainer(const CurrentContainer&) = delete;

private:
    Container* container;
};

} // namespace Kit
