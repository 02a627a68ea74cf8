#include "Engine/Application/Application.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/KeepAwake.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/VirtualCamera.h"
#include "Engine/Render/Window.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Services/Links.h"
#include "Engine/Services/StandIn.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Register.h"

#include <filesystem>
#include <malloc.h>
#include <thread>

namespace Engine {

namespace {

bool quitting = false, inBackground = false;
std::unique_ptr<Renderer> withoutWindow; // of SavePicture; kept, since its texture cache serves the next picture

// Finds the folder `assets` beside the program or in a folder above it, whatever the working directory is.
std::string FindAssets() {
    std::error_code ignored;
    auto folder = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
    for (; folder.has_relative_path(); folder = folder.parent_path()) {
        if (std::filesystem::is_directory(folder / "assets", ignored)) return (folder / "assets").string();
    }
    return "assets";
}

// A failed write, for example on a full disk, is logged and doesn't end the game.
void SavePreferences() {
    try {
        Preferences::Shared().Flush();
    } catch (const Error& error) { Log::Failure(error, "The preferences are not saved. {0}"); }
}

// Loads the first scene. With `--at`, moves the camera, and the object it follows, to that place.
Task<> Begin(std::string scene, std::optional<Vector2> at) {
    co_await SceneManager::Load(std::move(scene));
    if (!at) co_return;
    const Vector3 place{at->x, 0, at->y};
    if (VirtualCamera* view = VirtualCamera::Highest(); view && view->Follow) {
        Quaternion turn = view->Owner().Rotation();
        view->Follow->SetPosition(place);
        view->ForcePlace(place + view->Offset - turn * Vector3::Forward() * view->Distance, turn);
    } else if (Camera* eye = Camera::Main()) {
        auto seen = eye->ScreenToRay(Camera::Screen() / 2).AtHeight(0);
        if (seen) eye->Owner().SetPosition(eye->Owner().Position() + place - *seen);
    }
}

double Seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

} // namespace

Application::Application(const Options& options) : options(options) {
#ifdef __GLIBC__
    // Otherwise glibc gives each new thread a heap of its own, which keeps freed memory: after hours of saves and
    // navigation meshes built on threads, the game takes twice the memory it needs.
    ::mallopt(M_ARENA_MAX, 2);
#endif
    quitting = inBackground = false;
    Links::SetFirst(options.Link);
    Assets::SetFolder(FindAssets());
    SetProfileFolder(options.Data.empty() ? UsualProfileFolder() : options.Data);
    SetCloudFolder(options.Cloud);
    try {
        Preferences::Shared().Open(ProfileFolder() + "/preferences.json");
    } catch (const Error& error) { Log::Failure(error, "The game goes on without its preferences: {0}"); }
    RegisterInterface();
    RegisterAnimation();
    RegisterAudio();
    RegisterRender();
    if (!options.Headless) OpenWindow();
    if (window) return;
    // Headless, the clock advances by the length of each frame and not by real time.
    Clock::Set(Clock::UtcNow());
    if (this->options.Frames == 0) this->options.Frames = FramesWithoutWindow;
}

void Application::OpenWindow() {
    try {
        window = std::make_unique<Window>("Wayfar");
        background = window->OnBackground.Subscribe([](bool inBackground) { SetInBackground(inBackground); });
        links = window->OnLink.Subscribe([](const std::string& link) { Links::Open(link); });
        AudioDevice::Open();
    } catch (const Error& error) { Log::Info("{0}. The game runs without a window", error.what()); }
}

Application::~Application() {
    End();
    withoutWindow.reset();
    AudioDevice::Close();
}

void Application::End() {
    Tweens::KillAll();
    SceneManager::UnloadAll();
    services.Dispose();
}

int Application::Run(const std::string& firstScene) {
    const int errors = Log::ErrorCount();
    services.Start();
    const std::string& scene = options.Scene.empty() ? firstScene : options.Scene;
    if (!scene.empty()) Begin(scene, options.At).Forget();
    double last = Seconds();
    while (!quitting && (options.Frames == 0 || frames < options.Frames)) {
        bool open = true;
        Step("window", [&] { open = !window || window->Update(); });
        if (!open) break;
        if (inBackground) std::this_thread::sleep_for(std::chrono::milliseconds(50));
        double now = Seconds();
        Frame(window ? static_cast<float>(std::min<double>(now - last, LongestFrame)) : 1 / 60.0f);
        last = now;
    }
    if (!options.Shot.empty()) SavePicture(options.Shot);
    if (options.Profile) ShowProfile();
    SetInBackground(true);
    for (leftAt = Seconds(); FinishInBackground(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) {}
    SavePreferences();
    End(); // disposing the services may save, so its errors belong to the run
    return Log::ErrorCount() == errors ? 0 : 1;
}

void Application::SavePicture(const std::string& file) {
    if (window) return window->SavePicture(file);
    const Vector2 size = Interface::ScreenSize();
    if (!withoutWindow || withoutWindow->Size() != size) withoutWindow = std::make_unique<Renderer>(size);
    withoutWindow->SavePicture(file);
}

template<class F> void Application::Step(std::string_view name, F&& f) {
    double begin = options.Profile ? Seconds() : 0;
    try {
        f();
    } catch (const std::exception& error) {
        // An error that repeats in every frame is logged once, and doesn't end the game.
        if (std::exchange(failure, error.what()) != error.what()) Log::Error("The {0} failed: {1}", name, failure);
    }
    if (!options.Profile) return;
    auto known = std::find_if(times.begin(), times.end(), [&](auto& time) { return time.first == name; });
    if (known == times.end()) known = times.insert(known, {name, 0});
    known->second += Seconds() - begin;
}

// Runs tasks that a KeepAwake protects. False when there is none left, or after MaxShutdownSeconds.
bool Application::FinishInBackground() {
    if (!KeepAwake::IsNeeded() || Seconds() - leftAt > MaxShutdownSeconds) return false;
    Step("tasks", [this] { loop.Update(0, 0); });
    return true;
}

void Application::Frame(float seconds) {
    if (inBackground) {
        if (leftAt == 0) leftAt = Seconds();
        FinishInBackground();
        return;
    }
    leftAt = 0;
    ++frames;
    window ? Clock::AdvanceGame(seconds) : Clock::Advance(seconds);
    const float delta = seconds * Clock::TimeScale();
    if (World* world = options.Profile ? DefaultWorld() : nullptr) world->Root().Measuring = true;

    Step("input", [] { EventSystem::Current().Update(); });
    Step("tasks", [&] { loop.Update(delta, seconds); });
    Step("tweens", [&] { Tweens::Update(delta, seconds); });
    Step("services", [&] { services.Tick(); });
    Step("objects", [&] { Scene::Update(delta, seconds); });
    Step("worlds", [&] { UpdateWorlds(seconds); });
    Step("late update", [&] {
        services.LateTick();
        Scene::LateUpdate();
    });
    Step("layout", [] { Interface::Layout(); });
    // Headless runs draw, too: drawing is what makes texts notify their listeners.
    Step("draw", [&] { window ? window->Draw() : void(Interface::Draw()); });
    Step("end of frame", [&] {
        loop.EndOfFrame();
        loop.LastPoint();
        Scene::EndFrame();
    });
}

void Application::Quit() { quitting = true; }

void Application::SetInBackground(bool background) {
    if (std::exchange(inBackground, background) == background) return;
    AudioDevice::SetPaused(background || Audio::IsPaused()); // a pause made by the game itself stays
    if (background) SavePreferences(); // the system may end the program while it is in the background
    OnBackground(background);
}

void Application::ShowProfile() const {
    double whole = 0;
    for (auto& [name, time] : times) whole += time;
    std::string text = Format("{0} frames of {1:0.000} ms", frames, whole * 1000 / frames);
    for (auto& [name, time] : times) text += Format("\n{0,8:0.000} ms  {1}", time * 1000 / frames, name);
    if (World* world = DefaultWorld()) text += "\n" + world->Root().DescribeOrder();
    Log::Info("{0}", text);
}

} // namespace Engine
