/*
 * Passes the player's choice of language on to StringTables and announces it to the container's
 * listeners.
 */
#include "Kit/Localization/LocalizationService.h"

#include "Engine/Base/Log.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Kit {

const LanguageInfo* LocalizationService::GetCurrentSystemLanguageInfo() const {
    std::string system = StringTables::SystemLanguage();
    const LanguageInfo* language = StringTables::FindLanguage(system);
    if (!language) Log::Warning("Locale not found for system language: {0}. Defaulting to English.", system);
    return language;
}

void LocalizationService::SetLocaleAsync(const LanguageInfo& language) {
    // Choosing the current language again fires no signal.
    if (language.Index == CurrentLanguage().Index) return;
    // Throws for an index outside the list, before any signal. Enabled labels change during this
    // call, so listeners of the signal find them updated.
    StringTables::Select(language.Index);
    signals.Fire(LocaleChangedSignal{CurrentLanguage()});
}

void InstallLocalization(Container& container) {
    RegisterComponents<TextLocalizer>();
    container.DeclareSignal<LocaleChangedSignal>();
    container.Bind<LocalizationService>();
}

} // namespace Kit
