#include "Game/Rules/Settings/GameSettingManager.h"

#include "Kit/SoundManager/AudioManager.h"

#include <gtest/gtest.h>

using namespace Game;

// Language at the start: the device's, the selected one or the current one.
TEST(GameSettingManager, FindsThePlayersLanguage) {
    Container services;
    InstallLocalization(services);
    AudioManager audio;
    GameSettingManager settings(audio, services.Resolve<LocalizationService>());
    struct {
        bool isAuto;
        const char *device, *saved, *expected;
    } cases[] = {
        {false, "vi_VN", "", "en"},                            // first start: keeps the current language
        {false, "", "vi", "vi"},                               // selected before
        {false, "", "xx", "en"},                               // selected before, but no longer supported
        {true, "vi_VN", "en", "vi"}, {true, "xx", "vi", "vi"}, // device language supported, or not
    };
    for (auto& [isAuto, device, saved, expected] : cases) {
        StringTables::Select(0);
        setenv("LANGUAGE", device, 1);
        settings.Data = std::make_shared<GameSettingData>();
        settings.Data->language = saved;
        settings.SetAutoLanguage(isAuto);
        settings.OnDataInitialized();
        EXPECT_EQ(StringTables::Selected().LanguageCode, expected) << device << ", " << saved;
        EXPECT_EQ(settings.Language(), expected) << device << ", " << saved;
    }
    unsetenv("LANGUAGE");
    StringTables::Select(0);
}
