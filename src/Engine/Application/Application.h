#pragma once
// The running program: one frame after the other, with a window or without. It knows the engine and not the game, which
// comes in from outside:
//
//     Application application(options);
//     InstallGame(application.Services());
//     return application.Run("0.Loading");
//
// A frame: input → tasks, timers, tweens, per-frame hooks → the worlds → late update → layout → draw → whoever waits
// for the end of the frame → whoever waits for its last point → destroyed objects go.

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

    // Until the player or the game ends it, or the frames are over. What it gives is the program's exit code: a run
    // that logged an error has not gone well.
    int Run(const std::string& firstScene);
    void Frame(float seconds); // one, of that length of the player's time
    static void Quit();        // after this frame

    Container& Services() { return services; } // of the whole run

    // In the background everything stands still: no frame, no sound. Closing the game is going there for good. OnBackground
    // tells of each change.
    static void SetInBackground(bool inBackground);

    void SavePicture(const std::string& file); // what the player sees, or would see

    static constexpr int FramesWithoutWindow = 600; // unless somebody asks for another number
    static constexpr double MaxShutdownSeconds = 5; // seconds of the player's time, see KeepAwake.h
    static constexpr float LongestFrame = 0.1f;     // seconds; a game that hung for longer goes on from where it was

private:
    void OpenWindow();
    void End();
    bool FinishInBackground();
    template<class F> void Step(std::string_view name, F&& f);
    void ShowProfile() const;

    Options options;
    Loop loop;
    Container services;
    std::unique_ptr<Window> window; // none when headless
    Subscription background, links;
    int frames = 0;
    double leftAt = 0;                                      // when it went to the background
    std::string failure;                                    // the last one of a frame
    std::vector<std::pair<std::string_view, double>> times; // seconds of each step, when they are asked for
};

} // namespace Engine
