// Opening a cached screen costs little more than filling it.
#include "Engine/Async/Loop.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Register.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenFlow.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Ratio.h"

using namespace Kit;

namespace {

struct HundredView : BaseView {
    std::vector<Ref<Text>> texts;
    REFLECT(HundredView, texts)

    void AwakeEngineEvent() override {
        // The view builds its texts itself as children of its own object, so the benchmark needs
        // no screen asset.
        for (int i = 0; i < 100; ++i) texts.push_back(Object::Create("text", &Owner()).Add<Text>());
    }
};

struct HundredPresenter : BaseScreenPresenter<HundredView> {
    int Opened = 0;

    void Fill() {
        // Counts from 1 to 999 and then starts again at 1, as 999 % 999 + 1 = 1. The number
        // differs from the one before, so each fill really changes the texts.
        Opened = Opened % 999 + 1; // all texts have the same length
        for (size_t i = 0; i < View->texts.size(); ++i)
            View->texts[i]->Value = Format("{0:N0} of {1:N0}", Opened, i * 1000);
    }
    // Filling is done before the return, so there is nothing left to wait for when the screen
    // opens.
    Task<> BindData() override {
        Fill();
        return {};
    }
};

// The order of set-up matters: the screen flow is installed before the container starts, and the
// manager gets its roots before the screen is requested.
struct Player {
    Loop loop;
    Container project;
    Engine::Scene scene{"Bench"};
    std::shared_ptr<HundredPresenter> screen;

    Player() {
        RegisterInterface();
        InstallScreenFlow(project);
        project.Start();
        scene.MakeActive();
        auto& screens = project.Resolve<ScreenManager>();
        Object& canvas = Object::Create("Canvas").Add<Canvas>().Owner();
        screens.CurrentRootScreen = canvas;
        screens.CurrentHiddenRoot = Object::Create("closed", &canvas);
        // The root for closed screens is inactive, so whatever hangs below it isn't shown.
        screens.CurrentHiddenRoot->SetActive(false);
        // The screen is created here, once, so that its creation isn't part of the measured time.
        screen = screens.GetScreen<HundredPresenter>();
    }
};

} // namespace

// Both sides do 100 rounds, so one opening and closing is compared with one Fill. At 1.5,
// everything around the binding may cost half as much as the binding itself.
RATIO("Open and close a cached screen of 100 controls, against binding its data", 1.5, [] {
    auto player = std::make_shared<Player>();
    return Ratio{[player] {
                     for (int i = 0; i < 100; ++i) {
                         player->screen->OpenViewAsync().Forget();
                         player->screen->CloseView();
                     }
                 },
                 [player] {
                     for (int i = 0; i < 100; ++i) player->screen->Fill();
                 }};
});
