// How the game handles answers of external services.
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Services/Cloud.h"
#include "Game/Rules/ThirdPartyServices/CloudCodeServices.h"
#include "Game/Rules/ThirdPartyServices/RemoteConfigHandler.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// The service sees later changes to functions, so a test can set up the server's answer just
// before a call. Members are initialised in the order of declaration, so functions has to stand
// before service.
struct CloudCode : testing::Test {
    // Drives the loop for at most 200 steps of 0.1, which is 20 simulated seconds, and stops early
    // once the task is done. A call that gets no answer has to end by its own limit within that
    // time.
    template<class T> T Finish(Task<T> task) {
        for (int i = 0; i < 200 && !task.IsDone(); ++i) loop.Update(0.1f);
        return task.Result();
    }
    Loop loop;
    LocalCloudFunctions functions;
    std::unique_ptr<ICloudCodeService> service = MakeCloudCodeService(functions);
};

TEST_F(CloudCode, TellsWhatTheServerMeans) {
    // The return type must be written out: the body only throws, so it would be deduced as void
    // and would not fit std::function<Json()>.
    auto error = [](int code, const char* message) { return [=]() -> Json { throw ServiceError(code, message); }; };
    // A call can fail without an exception, as the returned status 503 and the empty response
    // show. For code 9009 the kind comes from the JSON within the message, even with other text
    // around it, and the number may be called status or code. An unlisted number such as 77 gives
    // ScriptError, and a text without braces gives Unknown.
    struct {
        std::function<Json()> server;
        CloudCodeErrorKind kind;
        std::string_view message;
        float retry = 0;
    } cases[] = {
        {[] {
             // On success the server's own text is dropped: "fine" arrives as an empty message.
             return Json::Object({{"StatusCode", 200}, {"Message", "fine"}});
         },
         CloudCodeErrorKind::None, ""},
        {[] {
             return Json::Object({{"statusCode", 503}});
         },
         CloudCodeErrorKind::Unknown, "Cloud Code module returned status 503."},
        {[] { return Json(); }, CloudCodeErrorKind::Unknown, "Empty response from Cloud Code module."},
        {error(429, "slowly"), CloudCodeErrorKind::RateLimited, "slowly"},
        {error(9009, R"(script: {"status":5,"name":"x","message":"taken"} end)"),
         CloudCodeErrorKind::AttachmentAlreadyClaimed, "taken"},
        {error(9009, R"({"code":50,"message":"wait","retryAfter":" 2.5 "})"), CloudCodeErrorKind::RateLimited, "wait",
         2.5f},
        {error(9009, R"({"status":77,"message":"odd"})"), CloudCodeErrorKind::ScriptError, "odd"},
        {error(9009, "no braces"), CloudCodeErrorKind::Unknown,
         "Cloud Code exception message contains no JSON payload. Original error: no braces"},
    };
    for (auto& c : cases) {
        // The service asks for a module's endpoint under both names joined by a slash, so "m" and
        // "f" become "m/f".
        functions.Functions["m/f"] = [&](const Json&) { return c.server(); };
        CloudCodeResult result = Finish(service->CallModuleEndpointAsync("m", "f"));
        EXPECT_EQ(result.ErrorKind, c.kind) << c.message;
        EXPECT_EQ(result.IsSuccess, c.kind == CloudCodeErrorKind::None);
        EXPECT_EQ(result.Message, c.message);
        // The delay may arrive as text with blanks around it: " 2.5 " is read as 2.5. Rows without
        // a delay expect 0.
        EXPECT_EQ(result.RetryAfterSeconds, c.retry);
    }
    EXPECT_EQ(Finish(service->CallEndpointAsync("nowhere")).ErrorKind, CloudCodeErrorKind::MissingScript);
    functions.Answer = EAnswer::NeverComes; // other callers wait for it, too
    // No function is registered as "f", yet the result is not MissingScript as for "nowhere":
    // without an answer the service cannot tell, and reports Unknown.
    EXPECT_EQ(Finish(service->CallEndpointAsync("f")).ErrorKind, CloudCodeErrorKind::Unknown);
}

TEST_F(CloudCode, LetsOthersWaitForTheLatestCall) {
    functions.Functions["f"] = [](const Json&) { return Json(200); };
    // With no call under way there is nothing to wait for, so the task is done at once.
    EXPECT_TRUE(service->WaitForActiveCallAsync().IsDone());
    auto first = service->CallEndpointAsync("f");
    loop.Update(0.1f);
    auto second = service->CallEndpointAsync("f");
    // Taken while the second call is still open, so it has to last until that one ends.
    auto waiting = service->WaitForActiveCallAsync();
    EXPECT_FALSE(waiting.IsDone());
    Finish(second);
    // No further loop step is run here: the waiting task must be done as soon as Finish returns.
    EXPECT_TRUE(waiting.IsDone());
}

// Plays one start of the game with its own loop, container and save, so that nothing carries over
// from one case to the next. The tables are returned by value because everything else ends with
// the function.
BlueprintConfig AfterStart(const Json& studioValues, EAnswer answer = EAnswer::Succeeds, RemoteConfigData saved = {}) {
    Loop loop;
    LocalRemoteConfiguration studio;
    studio.Values = studioValues;
    studio.Answer = answer;
    Container game;
    game.Bind<IRemoteConfiguration>().FromInstance(studio);
    InstallRemoteConfig(game);
    auto saves = MakeLocalDataServices({.Folder = ""}, "1");
    // The save must be initialised before its RemoteConfigData is overwritten below, and the
    // handler must find the changed data when it starts.
    saves->InitializeAsync().Result();
    *saves->LoadData<RemoteConfigData>() = saved;
    BlueprintConfig tables;
    RemoteConfigHandler handler(*saves, game.Resolve<IRemoteConfig>(), tables);
    Task<> setup = handler.SetupConfig();
    // Allows 60 steps of 0.1, or 6 simulated seconds. Setup must finish in that time even with
    // EAnswer::NeverComes, so a silent service cannot hold up the start.
    for (int i = 0; i < 60 && !setup.IsDone(); ++i) loop.Update(0.1f);
    EXPECT_TRUE(setup.IsDone());
    return tables;
}

// Uses the published table version if it is received in time, unless the save keeps its own.
TEST(RemoteConfigHandler, TakesTheTablesVersion) {
    // The flag in the saved data decides who wins. With false the saved version stays, even
    // against a published one, but a blank version falls back to 1.0.0 and not to the published
    // 1.2.0. With true the saved version is only kept while no published one arrives.
    struct {
        EAnswer answer;
        RemoteConfigData saved;
        std::string expected;
    } cases[] = {{EAnswer::Succeeds, {}, "1.2.0"},
                 {EAnswer::NeverComes, {}, "1.0.0"},
                 {EAnswer::Succeeds, {false, "0.9.0"}, "0.9.0"},
                 {EAnswer::NeverComes, {false, "0.9.0"}, "0.9.0"},
                 {EAnswer::Succeeds, {false, " "}, "1.0.0"},
                 {EAnswer::Fails, {true, "1.3.0", "https://tables"}, "1.3.0"}, // keeps the downloaded tables
                 {EAnswer::Succeeds, {true, "1.3.0", "https://tables"}, "1.2.0"}};
    for (auto& c : cases) {
        Log::Capture log;
        const Json values = Json::Object({{"BlueprintVersion", "1.2.0"}});
        EXPECT_EQ(AfterStart(values, c.answer, c.saved).currentBlueprintVersion, c.expected);
    }
}

// Selects one of several published versions.
TEST(RemoteConfigHandler, FindsTheTablesThatAreOffered) {
    const char* offers = R"({"blueprintWorkFlowModels": [
        {"blueprintVersion": "1.3", "rootUrlVersion": "v1", "rootUrl": "https://tables.example.org"},
        {"blueprintVersion": "1.4", "rootUrlVersion": "v2", "rootUrl": "https://tables.example.org"},
        {"blueprintVersion": "../x", "rootUrlVersion": "v3", "rootUrl": "https://tables.example.org"}]})";
    const struct {
        // Chosen is compared with rootUrlVersion and not with blueprintVersion: "v2" leads to
        // tables 1.4. The same value ends the address. Null takes the first offer, and a refused
        // choice leaves version 1.0.0 with no address instead of trying another offer.
        const char *Chosen, *Version, *Address;
    } cases[] = {{nullptr, "1.3", "https://tables.example.org/production/android/v1"},
                 {"v2", "1.4", "https://tables.example.org/production/android/v2"},
                 {"v3", "1.0.0", ""},  // would leave the folder
                 {"v9", "1.0.0", ""}}; // not published
    for (const auto& c : cases) {
        Log::Capture log;
        Json values = Json::Object({{"blueprint_production", offers}});
        // Without a choice the key is left out altogether, which is a different case from a key
        // with an unknown value.
        if (c.Chosen) values["blueprint_production_version"] = c.Chosen;
        const BlueprintConfig tables = AfterStart(values);
        EXPECT_EQ(tables.currentBlueprintVersion, c.Version);
        EXPECT_EQ(tables.CatalogAddress, c.Address);
    }
}

} // namespace
} // namespace Game
