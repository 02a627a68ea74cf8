#pragma once
// The player's choice of language.
//
//     for (const LanguageInfo& language : localization.GetAvailableLanguages()) …
//     localization.SetLocaleAsync(language);                    // every text on the screen changes at once
//
// Texts are looked up with the functions of TextLocalizer.h and StringTables.h, or here by services.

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
    // Null, with a line in the log, when the game does not speak the device's language.
    const LanguageInfo* GetCurrentSystemLanguageInfo() const;
    void SetLocaleAsync(const LanguageInfo& language);

    // The key itself when there is no text.
    std::string GetLocalizedString(std::string_view table, std::string_view key) const {
        return LocalizationHelper::GetLocalizedStringWithFallback(table, key, key);
    }

private:
    SignalBus& signals;
};

void InstallLocalization(Container& container);

} // namespace Kit
