/*
 * Turns down whatever code was entered with a toast, and logs it before the input field is
 * emptied.
 */
#include "Game/Screens/PlayerProfile/CodePopups.h"

#include "Engine/Base/Log.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Toasts/ToastMessageService.h"

namespace Game {

void RefuseCode(ToastMessageService& toasts, InputField& input) {
    toasts.ShowText(Texts::ToastMesWrongCode);
    Log::Info("code: {0}", input.Value);
    input.Set("");
}

} // namespace Game
