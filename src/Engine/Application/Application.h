#pragma once
// The application: main loop of the program, in a window or headless. It knows only the engine; the caller installs the
// game into its container:
//
//     Application application(options);
//     InstallGame(application.Services());
//     return application.Run("0.Loading");
//
// A frame: input → tasks and timers → tweens → ITickable services → Update of components → ECS worlds → late update →
// layout → draw → tasks that wait for EndOfFrame, then for LastPoint → destroyed objects are freed.

#include "Engine/Application/Options.h"
#include "Engine/Async/Background.h"
#include "Engine/Async/Loop.h"
#include "Engine/Inject/Container.h"

namespace Engine {

class Window;

class Application {
public:
    explicit Application(const Options& options);
    ~Application();
    Application(const Application&) = delete;

    // Runs until the player quits, `Quit()` is called or `Frames` are over. Returns the exit code: 1 if an error was
    // logged.
    int Run(const std::string& firstScene);
    void Frame(float seconds); // runs one frame of that length in real seconds
    static void Quit();        // ends the program after this frame

    Container& Services() { return services; } // the project's container, which lives for the whole run

    // In the background no frames run and no sound plays; only tasks protected by a KeepAwake go on. Closing the game
    // sends it there for good. OnBackground reports each change.
    static void SetInBackground(bool inBackground);

    void SavePicture(const std::string& file); // a screenshot; headless, of what a window would show

    static constexpr int FramesWithoutWindow = 600; // when `Options::Frames` is 0
    static constexpr double MaxShutdownSeconds = 5; // real seconds for which a KeepAwake can delay the end
    static constexpr float LongestFrame = 0.1f;     // seconds; longer frames count as this long

private:
    void OpenWindow();
    void End();
    bool FinishInBackground();
    template<class F> void Step(std::string_view name, F&& f);
    void ShowProfile() const;

    Options options;
    Loop loop;
    Container services;
    std::unique_ptr<Window> window; // null when headless
    Subscription background, links;
    int frames = 0;
    double leftAt = 0;   // real time at which the game went to the background; 0 in the foreground
    std::string failure; // message of the last step that failed, to log repetitions once
    std::vector<std::pair<std::string_view, double>> times; // seconds spent in each step, measured with `--profile`
};

} // namespace Engine
