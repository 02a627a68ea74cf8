#include "Game/Rules/Settings/GameSettingManager.h"

#include "Kit/SoundManager/AudioManager.h"

#include <gtest/gtest.h>

using namespace Game;

// In which language the game speaks when it starts, and that it remembers it.
TEST(GameSettingManager, FindsThePlayersLanguage) {
    Container services;
    InstallLocalization(services);
    AudioManager audio;
    GameSettingManager settings(audio, services.Resolve<LocalizationService>());
    struct {
        bool isAuto;
        const char *device, *saved, *expected;
    } cases[] = {
        {false, "vi_VN", "", "en"},                            // the first start: what is shown already
        {false, "", "vi", "vi"},                               // chosen before
        {false, "", "xx", "en"},                               // chosen before, but it has been taken out of the game
        {true, "vi_VN", "en", "vi"}, {true, "xx", "vi", "vi"}, // the device speaks what the game does not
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
