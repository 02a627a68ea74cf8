// Texts in the player's language, and the string tables that the game ships with.

#include "Kit/Localization/LocalizationService.h"
#include "Kit/Localization/TextLocalizer.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Csv.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Kit {

namespace {

// Runs text lookup against two small CSV files in a temporary folder, then checks the tables that
// the game ships. The fixture points Assets at that folder and reloads StringTables, so labels and
// service lookups see just the three languages written here. Both are shared by the whole process,
// and therefore the destructor puts the old folder back and reloads again. The last test has no
// fixture and reads whatever folder Assets has by default.
struct LocalizationTest : testing::Test {
    LocalizationTest() {
        WriteFileWhole(folder + "/localization/Languages.csv",
                       "Code,Name,Font\nen,English,\nde,Deutsch,\nja,日本語,Kanji\n");
        WriteFileWhole(folder + "/localization/Default Table.csv",
                       "Key,en,de,ja\nshop_title,Shop,Laden,店\nlevel,Level {0},Stufe {0},\n");
        Assets::SetFolder(folder);
        StringTables::Reload();
        InstallLocalization(project);
        Select("en");
        scene.MakeActive();
        label = Object::Create("label").Add<Text>();
    }
    // The folder is set back before the reload, or the tables would be read from the temporary
    // files once more. Online texts are static too and would fill gaps in later tests.
    ~LocalizationTest() override {
        scene.DestroyObjects();
        Scene::EndFrame();
        StringTables::OnlineTexts.clear();
        Assets::SetFolder(before);
        StringTables::Reload();
        std::filesystem::remove_all(folder);
    }
    // The result of FindLanguage is dereferenced unchecked, so the code must match a row of
    // Languages.csv.
    void Select(std::string_view code) { service.SetLocaleAsync(*StringTables::FindLanguage(code)); }

    // The process id keeps test processes that run side by side out of each other's files. The old
    // folder is remembered here because members are initialised before the constructor body
    // changes it.
    std::string folder = testing::TempDir() + "assets-of-texts-" + std::to_string(::getpid()),
                before = Assets::Folder();
    Container project;
    // Takes its signals from the container, so it must be declared after it.
    LocalizationService service{project.Signals()};
    Scene scene{"Test"};
    Ref<Text> label;
};

} // namespace

TEST_F(LocalizationTest, LabelsFollowTheLanguage) {
    std::string heard;
    auto listening = project.Signals().Subscribe<LocaleChangedSignal>(
        [&](const LocaleChangedSignal& signal) { heard += signal.NewLanguage.DisplayName; });
    Localize(label, DefaultTable, "level", 5);
    EXPECT_EQ(label->Value, "Level 5");
    Select("de");
    // Choosing the current language again sends no signal, otherwise "Deutsch" would be heard
    // twice.
    Select("de");
    EXPECT_EQ(label->Value, "Stufe 5");
    EXPECT_EQ(heard, "Deutsch");

    label->Owner().SetActive(false); // a closed screen is in the new language when it opens
    Select("ja");
    label->Owner().SetActive(true);
    // The ja cell is empty, so the English "Level {0}" is used, still with the 5 from the first
    // call.
    EXPECT_EQ(label->Value, "Level 5"); // nobody has translated it yet
    EXPECT_EQ(label->Font, Name("Kanji"));
    Localize(label, DefaultTable, "shop_title");
    EXPECT_EQ(label->Value, "店");

    // Plain text ends the tie to the key: neither the new language nor reopening may bring "Shop"
    // back. The font still follows the language.
    SetLocalizedText(label, "Plain");
    Select("en");
    label->Owner().SetActive(false);
    label->Owner().SetActive(true);
    EXPECT_EQ(label->Value, "Plain");
    EXPECT_EQ(label->Font, Name());
    Localize(nullptr, DefaultTable, "shop_title");
}

TEST_F(LocalizationTest, MissingTextsHaveAnAnswer) {
    EXPECT_EQ(service.GetLocalizedString(DefaultTable, "unknown"), "unknown");
    EXPECT_EQ(service.GetLocalizedString("", "unknown"), "unknown");
    EXPECT_EQ(LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, "unknown", "?", 5), "?");
    // The float must be written as 0.1, without the digits of its binary rounding error.
    EXPECT_EQ(LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, "level", "?", 0.1f), "Level 0.1");
    // Online texts only fill gaps: "unknown" becomes "Neu", but "shop_title" keeps "Laden" from
    // the table.
    StringTables::OnlineTexts["de"] = {{"unknown", "Neu"}, {"shop_title", "Geschäft"}};
    Select("de");
    EXPECT_EQ(service.GetLocalizedString(DefaultTable, "unknown"), "Neu");
    EXPECT_EQ(service.GetLocalizedString(DefaultTable, "shop_title"), "Laden");

    // A region without a row of its own falls back to its language, de_AT to de. With no fr row
    // either, the answer is null.
    EXPECT_EQ(StringTables::FindLanguage("de_AT")->DisplayName, "Deutsch");
    EXPECT_EQ(StringTables::FindLanguage("fr_FR"), nullptr);
}

namespace {
// "{0} of {1:F1}" → "{0}{1}"
std::string Placeholders(std::string_view text) {
    // A sorted set, so a translation may reorder or repeat placeholders: "{1} von {0}" equals "{0}
    // of {1}".
    std::set<std::string> found;
    // Cuts before the format or the closing brace, so "{1:F1}" is kept as "{1" and gets its brace
    // back below.
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
        found.insert(std::string(text.substr(at, text.find_first_of(":,}", at) - at)));
    std::string all;
    for (auto& placeholder : found) all += placeholder + "}";
    return all;
}
} // namespace

// Finds texts without a translation, and translations with other placeholders.
TEST(ShippedTexts, AreCompleteInEveryLanguage) {
    // Starts before the reload, so that anything logged while the tables are read makes the last
    // check fail.
    Log::Capture log;
    StringTables::Reload();
    EXPECT_GE(StringTables::Languages().size(), 2u);
    StringTables::Find(DefaultTable, "any");
    for (const std::string& file : ListFiles(Assets::Folder() + "/localization", ".csv")) {
        if (file.ends_with("Languages.csv")) continue;
        CsvTable sheet(Assets::ReadText("localization/" + file), file);
        for (size_t row = 0; row < sheet.RowCount(); ++row) {
            const std::string& english = sheet.Cell(row, "en");
            // Rows without English text are exempt from translation.
            if (english.empty()) continue;
            for (auto& language : StringTables::Languages()) {
                const std::string& text = sheet.Cell(row, language.LanguageCode);
                EXPECT_FALSE(text.empty()) << file << ": " << sheet.Cell(row, "Key") << " in " << language.LanguageCode;
                EXPECT_EQ(Placeholders(text), Placeholders(english)) << text;
            }
        }
    }
    EXPECT_EQ(log.Text(), "");
}

} // namespace Kit
