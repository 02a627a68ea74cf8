#pragma once
// Lists the languages, and changes the player's language.
//
//     for (const LanguageInfo& language : localization.GetAvailableLanguages()) …
//     localization.SetLocaleAsync(language);                    // every text on the screen changes at once
//
// Texts are looked up by TextLocalizer.h, StringTables.h, or this service.

#include "Engine/Inject/Container.h"
#include "Kit/Localization/StringTables.h"

namespace Kit {

struct LocaleChangedSignal {
    LanguageInfo NewLanguage;
};

class LocalizationService {
public:
    explicit LocalizationService(SignalBus& signals) : signals(signals) {}

    const std::vector<LanguageInfo>& GetAvailableLanguages() const { return StringTables::Languages(); }
    const LanguageInfo& CurrentLanguage() const { return StringTables::Selected(); }
    // Null, with a line in the log, when the device's language is not supported.
    const LanguageInfo* GetCurrentSystemLanguageInfo() const;
    void SetLocaleAsync(const LanguageInfo& language);

    // Returns the key when there is no text.
    std::string GetLocalizedString(std::string_view table, std::string_view key) const {
        return LocalizationHelper::GetLocalizedStringWithFallback(table, key, key);
    }

private:
    SignalBus& signals;
};

void InstallLocalization(Container& container);

} // namespace Kit
