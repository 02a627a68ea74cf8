// Deep-link actions that load scenes, open screens and wait.

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/EntityScene.h"
#include "Game/Play/Links/CameraTrip.h"
#include "Game/Play/Links/Handlers.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Kit/UIModule/OpensScreen.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

class SceneMiddleware final : public ActionHandler<std::string> {
public:
    explicit SceneMiddleware(SceneDirector& director) : director(director) {}
    std::string_view Type() const override { return "scene"; }
    Task<> ProcessInternal(std::string scene) override {
        // The link completes when the scene has loaded. Naming the current scene does nothing, so
        // its state is not lost to a reload.
        if (scene != SceneDirector::CurrentSceneName) co_await director.LoadSingleSceneAsync(scene);
    }

private:
    SceneDirector& director;
};

// Load and unload an additional entity scene, without waiting for it.
struct LoadSubSceneHandle final : ActionHandler<std::string> {
    std::string_view Type() const override { return "loadDungeon"; }
    Task<> ProcessInternal(std::string scene) override {
        // Without a current world there is nothing to add the scene to, and the link completes as
        // if it were done.
        if (World* world = CameraTrip::CurrentWorld()) LoadEntityScene(*world, SceneId::Of(scene));
        return {};
    }
};
struct UnloadSubSceneHandle final : ActionHandler<std::string> {
    std::string_view Type() const override { return "unloadDungeon"; }
    Task<> ProcessInternal(std::string scene) override {
        if (World* world = CameraTrip::CurrentWorld()) UnloadEntityScene(*world, SceneId::Of(scene));
        return {};
    }
};

struct ScreenMiddlewareData {
    std::string ScreenName, ModelName, JsonModel; // ModelName is empty for screens without a model
    REFLECT(ScreenMiddlewareData, ScreenName, ModelName, JsonModel)
};
// Checks the link's screen name, and its model name if it has one, against the screen class before
// opening. A mismatch leaves a warning in the log, and the link completes without a screen.
class ScreenHandle final : public ActionHandler<ScreenMiddlewareData> {
public:
    explicit ScreenHandle(ScreenManager& screens) : screens(screens) {}
    std::string_view Type() const override { return "screen"; }
    Task<> ProcessInternal(ScreenMiddlewareData data) override {
        const ScreenClass* screen = ScreenClass::Find(data.ScreenName);
        if (!screen) {
            Log::Warning("A link leads to \"{0}\", and there is no such screen", data.ScreenName);
        } else if (data.ModelName.empty()) {
            // Reached also for a screen that does take a model, when the link names none.
            OpenScreenByName(screens, data.ScreenName);
        } else if (screen->Model && screen->Model().Key->Name == data.ModelName) {
            // The names have matched, so the JSON is read into the type that the screen takes. The
            // model is filled before it is moved into the screen: afterwards this variable no
            // longer holds it.
            AnyScreenModel model(screen->Model());
            FromJson(Json::Parse(data.JsonModel, data.ModelName), screen->Model(), model.Get(), {.Strict = true});
            // The link does not wait until the screen is there; a "wait_screen" link does that.
            screens.OpenScreen(*screen, std::move(model)).Forget();
        } else {
            Log::Warning("A link opens \"{0}\" with \"{1}\", which it does not take", data.ScreenName, data.ModelName);
        }
        return {};
    }

private:
    ScreenManager& screens;
};

// Completes once the active screen's class has the given name. There is no time limit: a name that
// never becomes active keeps the link waiting.
class WaitScreenHandle final : public ActionHandler<std::string> {
public:
    explicit WaitScreenHandle(ScreenManager& screens) : screens(screens) {}
    std::string_view Type() const override { return "wait_screen"; }
    Task<> ProcessInternal(std::string name) override {
        auto isThere = [this, name] {
            const auto& screen = screens.CurrentActiveScreen.Get();
            // Having no active screen counts as not there yet.
            return screen && screen->Class().Name == name;
        };
        co_await Until(isThere);
    }

private:
    ScreenManager& screens;
};

struct WaitTimeHandle final : ActionHandler<float> {
    std::string_view Type() const override { return "wait_time"; }
    Task<> ProcessInternal(float seconds) override { co_await Delay(seconds); }
};

} // namespace

void InstallScreenLinks(Container& project) {
    InjectionUtils::BindAll<IActionHandle, SceneMiddleware, LoadSubSceneHandle, UnloadSubSceneHandle, ScreenHandle,
                            WaitScreenHandle, WaitTimeHandle>(project);
}

} // namespace Game
