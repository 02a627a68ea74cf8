// Sources of design tables: the program, a designer's folder, a downloaded catalog.
#include "Kit/DataManager/Blueprints.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Services/Device.h"
#include "Kit/DataManager/EncryptionService.h"
#include "Kit/DataManager/TableSync.h"
#include "Kit/Utilities/GameConfig.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>
#include <zlib.h>

namespace Kit {
namespace {

// Loads two small tables, one read by row and one by column, and checks which source supplied
// them. The fixture writes the program's own tables into a temporary folder and binds a fake
// network, and the tests change the bound config between loads. LevelOfArthur runs one load frame
// by frame and returns a level; as the sources hold different levels, the number tells which one
// was used. Publish puts a catalog and a matching zip archive on the network for the next load to
// find. The last tests cover the settings file and the designers' spreadsheet.
struct HeroRecord {
    std::string Id;
    int Level = 0;
    REFLECT(HeroRecord, Id, Level)
};
BLUEPRINT(HeroBlueprint, "Hero", std::string, HeroRecord)
BLUEPRINT_READER(HeroBlueprint)
struct RuleBlueprint : GenericBlueprintReaderByCol<RuleBlueprint> {
    BLUEPRINT_TABLE(RuleBlueprint, "Rule")
    int Lives = 3;
    REFLECT(RuleBlueprint, Lives)
};
BLUEPRINT_READER(RuleBlueprint)

// An uncompressed zip archive.
std::string Zip(const std::map<std::string, std::string>& files) {
    // Writes a number with its lowest byte first, as zip wants it: number(300, 2) gives the bytes
    // 44 and 1. From the fifth byte on it writes zeros without shifting, because a shift by the
    // full width of size_t is undefined, and number(0, 10) would reach it.
    auto number = [](size_t value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(i < 4 ? value >> 8 * i : 0);
        return text;
    };
    std::string archive, entries;
    for (const auto& [name, content] : files) {
        auto size = static_cast<uint32_t>(content.size());
        uint32_t crc = ::crc32(0, reinterpret_cast<const Bytef*>(content.data()), size);
        // These 26 bytes are the same in a file's own header and in its directory entry. The eight
        // zeros are flags, method (0 means stored), time and date. The size stands there twice,
        // because stored content is as long packed as unpacked.
        std::string about = number(20, 2) + number(0, 8) + number(crc, 4) + number(size, 4) + number(size, 4) +
                            number(name.size(), 2) + number(0, 2);
        // The directory entry needs the offset of the file's header, which is the archive's length
        // before the file is appended. So this line must stay ahead of the next one.
        entries += "PK\1\2" + number(20, 2) + about + number(0, 10) + number(archive.size(), 4) + name;
        archive += "PK\3\4" + about + name + content;
    }
    // The directory follows the last file, so its offset is the length of everything before it.
    return archive + entries + "PK\5\6" + number(0, 4) + number(files.size(), 2) + number(files.size(), 2) +
           number(entries.size(), 4) + number(archive.size(), 4) + number(0, 2);
}

struct Tables : testing::Test {
    Tables() {
        // Luna's level is no number. That is the one mistake the first test expects, at row 3
        // because the header counts as row 1.
        WriteFileWhole(folder + "/assets/tables/Hero.csv", "Id,Level\nArthur,1\nLuna,x\n");
        WriteFileWhole(folder + "/assets/tables/Rule.csv", "Lives,5\n");
        Assets::SetFolder(folder + "/assets");
        config.CatalogFolder = folder + "/kept";
        config.currentBlueprintVersion = "1.2.0";
        game.Bind<BlueprintConfig>().FromInstance(config);
        game.Bind<INetwork>().FromInstance(network);
        game.Bind<BlueprintService>();
        BindBlueprints<HeroBlueprint, RuleBlueprint>(game);
    }
    ~Tables() override {
        // The assets folder is static and outlives the fixture, so it is set back for the tests
        // that follow.
        Assets::SetFolder("assets");
        std::filesystem::remove_all(folder);
    }

    int LevelOfArthur() {
        Task<> loading = game.Resolve<BlueprintService>().LoadAll();
        // At most 60 frames of 0.1 seconds, so a load that hangs ends the loop after 6 seconds of
        // game time instead of blocking the test run.
        for (int frame = 0; frame < 60 && !loading.IsDone(); ++frame) loop.Update(0.1f);
        loading.Result();
        return game.Resolve<HeroBlueprint>().GetDataById("Arthur").Level;
    }
    void Publish(const std::string& table) { Publish(std::map<std::string, std::string>{{"Hero.csv", table}}); }
    void Publish(const std::map<std::string, std::string>& tables) {
        // The hash is taken from the intact archive. A test that alters the archive afterwards
        // gets a download that no longer matches its catalog.
        std::string archive = Zip(tables), hash = EncryptionService::Checksum(archive);
        network.Files["https://studio/1.2.0/catalog.json"] =
            R"({"Version": "1.2.0", "File": "tables.zip", "Hash": ")" + hash + "\"}";
        network.Files["https://studio/1.2.0/tables.zip"] = archive;
    }

    std::string folder = testing::TempDir() + "tables-" + std::to_string(::getpid());
    Loop loop;
    BlueprintConfig config;
    LocalNetwork network;
    Container game;
    Log::Capture log;
};

TEST_F(Tables, AreReadWithAllTheirMistakes) {
    EXPECT_EQ(LevelOfArthur(), 1);
    EXPECT_EQ(game.Resolve<RuleBlueprint>().Lives, 5);
    auto& mistakes = game.Resolve<BlueprintService>().Mistakes();
    ASSERT_EQ(mistakes.size(), 1);
    EXPECT_TRUE(mistakes[0].starts_with("Table \"Hero\", row 3, column Level: expected ")) << mistakes[0];
    try {
        game.Resolve<HeroBlueprint>().GetDataById("Oni");
        FAIL();
    } catch (const Error& error) { EXPECT_STREQ(error.what(), "Blueprint Hero doesn't contain Id Oni"); }

    // A table that is missing altogether is reported in the log, and the load still ends without
    // an error, or LevelOfArthur would throw here.
    DeleteFile(folder + "/assets/tables/Rule.csv");
    Assets::SetFolder(folder + "/assets");
    LevelOfArthur();
    EXPECT_TRUE(log.Contains("Table \"Rule\" is not there"));
}

TEST_F(Tables, ComeFromTheStudioWhenThereAreNewerOnes) {
    config.currentBlueprintVersion = "1.0.0"; // the program's own
    // The service is first resolved while the config says 1.0.0, and that stays the version of the
    // program's own tables. The reference is kept, so the later checks see each change of version.
    const std::string& version = game.Resolve<BlueprintService>().Version();
    config.currentBlueprintVersion = "1.2.0";
    config.CatalogAddress = "https://studio";
    EXPECT_EQ(LevelOfArthur(), 1) << "nothing is published";
    EXPECT_EQ(version, "1.0.0");
    Publish("Id,Level\nArthur,7\n");
    EXPECT_EQ(LevelOfArthur(), 7);
    EXPECT_EQ(version, "1.2.0");
    EXPECT_EQ(game.Resolve<RuleBlueprint>().Lives, 5) << "a table that was not published is the program's";

    // The server fails now, so the 7 can come only from the copy kept in CatalogFolder.
    network.Answer = EAnswer::Fails;
    EXPECT_EQ(LevelOfArthur(), 7) << "what was downloaded is kept";
    network.Answer = EAnswer::NeverComes;
    const double begin = loop.RealTime();
    EXPECT_EQ(LevelOfArthur(), 7) << "nobody waits for a silent server for long";
    // LevelOfArthur would go on for 6 seconds. Less than 1.5 means that the load itself stopped
    // waiting.
    EXPECT_LT(loop.RealTime() - begin, 1.5);
    network.Answer = EAnswer::Succeeds;
    Publish("Id,Level\nArthur,8\n");
    // One byte is cut off after the hash was computed, so neither the hash nor the end of the
    // archive fits.
    network.Files["https://studio/1.2.0/tables.zip"].pop_back();
    EXPECT_EQ(LevelOfArthur(), 7) << "a broken download changes nothing";
    EXPECT_EQ(ListFiles(config.CatalogFolder).size(), 2);

    // The kept archive is spoilt while the network still offers the truncated one. With both
    // unusable, the program's own table with level 1 is left.
    for (auto& name : ListFiles(config.CatalogFolder, ".zip")) WriteFileWhole(config.CatalogFolder + "/" + name, "x");
    EXPECT_EQ(LevelOfArthur(), 1);
    EXPECT_TRUE(log.Contains("The archive is damaged"));

    // Not everything that comes is a table.
    for (auto broken : {"<!DOCTYPE html>\n<p>Sign in to the hotel's network</p>", "Id,Level\n",
                        "Id,Level\nArthur,8\nLuna", "Id,Level\nArthur,8\nLu\xFFna,1\n", "Id,Level\nArthur,eight\n"}) {
        // In turn: a web page, a header without rows, a last row without its level, a byte that
        // can't occur in UTF-8, and a word where a number belongs. The program's own table has a
        // bad row too and is still used, but a published one is refused as a whole.
        Publish(broken);
        EXPECT_EQ(LevelOfArthur(), 1) << broken;
        EXPECT_TRUE(log.Contains("The newer tables aren't used. \"Hero\": ")) << log.Text();
        EXPECT_EQ(version, "1.0.0");
    }
    Publish({{"Hero.csv", "Id,Level\nArthur,8\n"}, {"Rule.csv", "Lives,many\n"}});
    EXPECT_EQ(LevelOfArthur(), 1) << "they fit together, so all are used or none";
    EXPECT_EQ(game.Resolve<RuleBlueprint>().Lives, 5);
    Publish("Id,Level\nArthur,8\n");
    EXPECT_EQ(LevelOfArthur(), 8);
    // Without this the level 8 kept from the last download would be used, and the refusal of the
    // plain address would not show.
    std::filesystem::remove_all(config.CatalogFolder);
    for (auto& [address, file] : std::map(network.Files)) network.Files["http" + address.substr(5)] = file;
    config.CatalogAddress = "http://studio";
    EXPECT_EQ(LevelOfArthur(), 1) << "anybody on the way could set the prices";

    config.LocalFolder = folder + "/mine";
    WriteFileWhole(folder + "/mine/Hero.csv", "Id,Level\nArthur,9\n");
    EXPECT_EQ(LevelOfArthur(), 9) << "a designer tries something";
}

TEST_F(Tables, ThatCantHaveAnEffectAreReported) {
    config.CatalogAddress = "https://studio";
    // The table lies in a folder inside the archive, so its name is not Hero.csv and it is not
    // taken for the table.
    Publish({{"tables/Hero.csv", "Id,Level\nArthur,8\n"}});
    EXPECT_EQ(LevelOfArthur(), 1);
    EXPECT_TRUE(log.Contains("the archive has no table, but tables/Hero.csv")) << log.Text();
    // Rules.csv belongs to no table, as the bound one is called Rule. It is reported, but doesn't
    // keep Hero from being used.
    Publish({{"Hero.csv", "Id,Level\nArthur,8\n"}, {"Rules.csv", "Lives,9\n"}});
    EXPECT_EQ(LevelOfArthur(), 8);
    EXPECT_TRUE(log.Contains("files that are no tables: Rules.csv")) << log.Text();
    EXPECT_TRUE(log.Contains("Tables 1.2.0 are in use: Hero. ")) << log.Text();
}

// A new release brings tables that are newer than those published for the previous one.
TEST_F(Tables, OfTheProgramReplaceOlderPublishedOnes) {
    // Versions must be compared number by number: as text "1.10.0" would sort before "1.2.0", and
    // the older published tables would win.
    config.currentBlueprintVersion = "1.10.0";
    const std::string& version = game.Resolve<BlueprintService>().Version();
    config.CatalogAddress = "https://studio";
    config.currentBlueprintVersion = "1.2.0"; // as remote configuration still says
    Publish("Id,Level\nArthur,8\n");
    EXPECT_EQ(LevelOfArthur(), 1);
    EXPECT_EQ(version, "1.10.0");
    EXPECT_TRUE(log.Contains("The published tables 1.2.0 are older")) << log.Text();
}

TEST_F(Tables, ComeFromWhereTheGamesSettingsSay) {
    auto readWith = [&](std::string_view settings) {
        WriteFileWhole(folder + "/assets/GameConfigs/ZelkConfig.json", settings);
        Assets::SetFolder(folder + "/assets");
        return GetGameConfig<BlueprintConfig>();
    };
    EXPECT_EQ(readWith("{}").source, BlueprintSourceType::Resource);
    BlueprintConfig tables =
        readWith(R"({"BlueprintConfig": {"source": "Cloud", "CatalogAddress": "https://studio"}})");
    EXPECT_EQ(tables.source, BlueprintSourceType::Cloud);
    EXPECT_EQ(tables.CatalogAddress, "https://studio");
    // What the settings leave out has the default of a new BlueprintConfig, not the 1.2.0 of the
    // fixture's config.
    EXPECT_EQ(tables.currentBlueprintVersion, "1.0.0");
    // An unknown source, a misspelt field, an unknown section and unfinished JSON. Reading or
    // checking must refuse each of them, and the message must name the file.
    for (auto mistake : {R"({"BlueprintConfig": {"source": "Clowd"}})", R"({"BlueprintConfig": {"CatalogAdress": ""}})",
                         R"({"BlueprintConfig": {}, "LocalSafeConfig": {}})", "{"}) {
        try {
            readWith(mistake);
            CheckGameConfig<BlueprintConfig>();
            ADD_FAILURE() << mistake;
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find("ZelkConfig.json"), std::string::npos) << error.what();
        }
    }
}

TEST_F(Tables, AreTakenFromTheDesignersSpreadsheet) {
    WriteFileWhole(folder + "/assets/SyncGoogleDriver.json",
                   R"({"syncDataInfo": {"SpreadSheetId": "old"}, "Address": "http://sheets/{0}/{1}"})");
    Assets::SetFolder(folder + "/assets");
    auto sync = FeatureSyncCsvWithGoogleDriver::Load();
    sync.syncDataInfo.SpreadSheetId = "new";
    sync.Save();
    EXPECT_EQ(FeatureSyncCsvWithGoogleDriver::Load().syncDataInfo.SpreadSheetId, "new");

    network.Files["http://sheets/new/Hero"] = "Id,Level\nArthur,12\n";
    // This page even has a comma and a row with Lives, so reading it as a table could give 9. It
    // must be refused all the same.
    network.Files["http://sheets/new/Rule"] = "<html>,\nLives,9\n";
    Task<> syncing = sync.SyncTables(network, game.ResolveAll<IGenericBlueprintReader>());
    for (int frame = 0; frame < 9; ++frame) loop.Update(0.1f);
    syncing.Result();
    EXPECT_EQ(LevelOfArthur(), 12);
    EXPECT_EQ(game.Resolve<RuleBlueprint>().Lives, 5) << "a web page is no sheet";
}

} // namespace
} // namespace Kit
