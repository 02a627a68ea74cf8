/*
 * Passes the owner, Label and Tone to Styled::Dress on waking.
 */
#include "Engine/UI/Dressed.h"

#include "Engine/Scene/Object.h"

namespace Engine {

void Dressed::Awake() { Styled::Dress(Owner(), Label, Tone); }

} // namespace Engine
