/*
 * Registers the components that draw units, damage and HUD views, then runs the unit authoring
 * registration and the trigger registration. The trigger registration alone receives the system
 * list, because it adds systems as well as components.
 */
#include "Foundation/REDIzar/ViewSystems/Views.h"

#include "Foundation/REDIzar/ViewSystems/DecorationSlots.h"
#include "Foundation/REDIzar/ViewSystems/EntitiesHUD.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Foundation/REDIzar/ViewSystems/Popups.h"
#include "Foundation/REDIzar/ViewSystems/UnitAuthoring.h"

namespace Foundation {

// Defined in VisualEffectSystems/Triggers.cpp; its header doesn't declare it, so the signature
// here must match by hand.
void RegisterTriggers(SystemList& systems);

void RegisterAbilityViews(SystemList& systems) {
    RegisterComponents<EntitiesHUDManager, BillBoard, BaseEntityStatView, UIHpBarView, SeparateLine, HealthBarView,
                       DamagePopupView, DoAddCoinAffect, FlashView, DecorationSlotController>();
    RegisterUnitAuthoring();
    RegisterTriggers(systems);
}

} // namespace Foundation
