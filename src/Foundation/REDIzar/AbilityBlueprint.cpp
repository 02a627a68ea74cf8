/*
 * Expands the reader macro for the ability table in one place.
 */
#include "Foundation/REDIzar/AbilityBlueprint.h"

namespace Foundation {

BLUEPRINT_READER(AbilityBlueprint)

} // namespace Foundation
