/*
 * Makes a button open the screen whose class name stands in its component. The lookup happens at
 * each press, so a wrong name is logged only then.
 */
#include "Kit/UIModule/OpensScreen.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Button.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Kit {

bool OpenScreenByName(ScreenManager& screens, std::string_view name) {
    const ScreenClass* screen = ScreenClass::Find(name);
    if (!screen) return false;
    // A button has no model to pass, so a class that takes one supplies it itself.
    screen->Model ? screens.OpenScreen(*screen, AnyScreenModel(screen->Model())).Forget()
                  : screens.OpenScreen(*screen).Forget();
    return true;
}

void OpensScreen::OnConstructed(ScreenManager& screens) {
    Owner().Require<Button>().OnClick.AddPermanent([&screens, name = Screen] {
        if (!OpenScreenByName(screens, name)) Log::Error("A button opens \"{0}\", and there is no such screen", name);
    });
}

} // namespace Kit
