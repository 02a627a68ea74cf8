/*
 * Registers the systems that game worlds share in one SystemList, from transforms to entity
 * templates. InstallEntityCore does this for a project and takes the list from its container, so
 * the container must be able to resolve SystemList by then.
 */
#include "Foundation/EntityCore/EntityCore.h"

#include "Engine/Navigation/Agents.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/EntityTemplates.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/StateMachine.h"

namespace Foundation {

void RegisterEntityCore(SystemList& systems) {
    RegisterTransforms(systems);
    RegisterPhysics(systems);
    RegisterNavigation(systems);
    RegisterEntityScenes(systems);
    RegisterGameState(systems);
    RegisterStateMachine(systems);
    RegisterViewEvents(systems);
    RegisterEntityViews(systems);
    RegisterEntityTemplates(systems);
}

void InstallEntityCore(Container& project) { RegisterEntityCore(project.Resolve<SystemList>()); }

} // namespace Foundation
