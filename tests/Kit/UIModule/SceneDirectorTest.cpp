// Scene changes: signals, and what survives them.

#include "Engine/Data/Files.h"
#include "Kit/UIModule/LoadingScreen.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/Scenes.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

namespace {

// Listens on the project's signal bus, which outlasts a scene. The base class has loaded First
// before this constructor's body runs, so that load is not in heard. subscriptions is declared
// after heard and is therefore destroyed before the string its handlers write to.
struct SceneDirectorTest : ScenesTest {
    SceneDirectorTest() {
        SignalBus& signals = project.Signals();
        subscriptions += signals.Subscribe<StartLoadingNewSceneSignal>([this] { heard += "start "; });
        subscriptions += signals.Subscribe<FinishLoadingNewSceneSignal>([this] { heard += "finish "; });
    }
    std::string heard;
    Subscriptions subscriptions;
};

TEST_F(SceneDirectorTest, AChangeTakesScreensServicesAndAssetsOfTheOldScene) {
    for (const char* name : {"old", "next", "held"}) AddAsset(Format("{0}.txt", name), name);
    auto& assets = project.Resolve<GameAssets>();
    // old and next are watched through weak pointers, so it is up to GameAssets whether they live.
    // old was loaded without a scene name and goes with First, next names the coming scene and
    // stays. held keeps its handle, and its text must remain readable.
    std::weak_ptr<TextAsset> old = assets.LoadAssetAsync<TextAsset>("old").Result();
    std::weak_ptr<TextAsset> next = assets.LoadAssetAsync<TextAsset>("next", "Second").Result();
    auto held = assets.LoadAssetAsync<TextAsset>("held");
    // Kept for a comparison of addresses only: the container may be gone after the scene change,
    // so it must not be used through this pointer.
    Container* services = &InjectionUtils::GetCurrentContainer();
    auto notice = Finish(screens->OpenScreen<NotificationPopupPresenter>(NotificationPopupModel{"Old", ""}));
    EXPECT_EQ(notice->ScreenId(), "First/NotificationPopupUIView");

    auto loading = director->LoadSingleSceneAsync("Second"), again = director->LoadSingleSceneAsync("Second");
    // Checked before the load is finished: the old scene's screens go as soon as the change is
    // requested.
    EXPECT_EQ(notice->ScreenStatus(), ScreenStatus::Destroyed);
    EXPECT_EQ(screens->CurrentActiveScreen.Get(), nullptr);
    Finish(loading);
    EXPECT_TRUE(again.IsDone()); // a second tap changes nothing
    // One pair of signals for two requests, since the second asks for the scene that is already on
    // its way.
    EXPECT_EQ(heard, "start finish ");
    EXPECT_EQ(Scene::Active().Name, "Second");
    EXPECT_NE(&InjectionUtils::GetCurrentContainer(), services);
    EXPECT_TRUE(old.expired());
    EXPECT_FALSE(next.expired());
    EXPECT_EQ(held->Text, "held");

    auto newNotice = Finish(screens->OpenScreen<NotificationPopupPresenter>(NotificationPopupModel{"New", ""}));
    // notice still holds the old presenter, so the new one cannot have been given its address by
    // chance.
    EXPECT_NE(newNotice, notice);
    EXPECT_EQ(newNotice->ScreenId(), "Second/NotificationPopupUIView");
    EXPECT_EQ(Testing::TextOf("TxtTitle"), "New");
}

TEST_F(SceneDirectorTest, SeveralScenesComeTogether) {
    AddAsset("Third.scene", "Lamp\n");
    auto loading = director->LoadMultipleSceneAsync("Second", {"First", "Second", "Third"});
    // The name changes with the request, while the active scene is compared only after loading.
    EXPECT_EQ(SceneDirector::CurrentSceneName, "Second");
    Finish(loading);
    EXPECT_EQ(Scene::Active().Name, "Second");
    // Lamp is the one object in Third and stands for that scene here and after unloading.
    EXPECT_TRUE(SceneManager::Find("First") && Scene::Find("Lamp"));
    EXPECT_EQ(heard, "start finish ");
    Finish(director->UnloadSceneAsync("Third"));
    EXPECT_FALSE(Scene::Find("Lamp"));
    // Three scenes gave one pair of signals, and unloading an additional scene gives none.
    EXPECT_EQ(heard, "start finish ");
}

// Fired by the presenter through Signals() without naming a bus. The test listens on the bus of
// the current scene's container, so a count of 1 shows that both are the same.
struct TreeFallsSignal {};
struct ForestView final : BaseView {
    REFLECT_DERIVED(ForestView, BaseView)
};
struct ForestPresenter final : BaseScreenPresenter<ForestView> {
    Task<> BindData() override {
        Signals().Fire<TreeFallsSignal>();
        return {};
    }
};

TEST_F(SceneDirectorTest, AScreenSpeaksToItsScene) {
    SignalBus& scene = InjectionUtils::GetCurrentContainer().Signals();
    scene.Declare<TreeFallsSignal>();
    int fallen = 0;
    Subscription listening = scene.Subscribe<TreeFallsSignal>([&] { ++fallen; });
    Finish(screens->OpenScreen<ForestPresenter>());
    EXPECT_EQ(fallen, 1);
}

// Two scenes are requested in the same frame.
TEST_F(SceneDirectorTest, OnlyTheLastOfTwoChangesIsTold) {
    // First is already active and is requested again before Second. Both requests say "start", but
    // only the last one may say "finish".
    auto first = director->LoadSingleSceneAsync("First"), second = director->LoadSingleSceneAsync("Second");
    EXPECT_FALSE(EventSystem::Current().IsListening()) << "what can still be seen belongs to nobody";
    // The request that was overtaken must come to an end too, or whoever waits for it would hang.
    Finish(first);
    Finish(second);
    EXPECT_EQ(heard, "start start finish ");
    EXPECT_EQ(Scene::Active().Name, "Second");
    EXPECT_TRUE(EventSystem::Current().IsListening());
}

TEST_F(SceneDirectorTest, TheGameStartsBehindItsLoadingScreen) {
    Log::Capture log;
    // The names in the template are those of the view's fields, through which the presenter
    // reaches its texts and its slider.
    AddAsset("LoadingScreenView.template", "LoadingScreenView inset=0  LoadingScreenView\n"
                                           "    txtDescription size=900,60  Text\n"
                                           "    sldLoading size=860,40  Slider\n"
                                           "    txtGameVersion size=900,90  Text\n");
    auto loading = Finish(screens->OpenScreen<LoadingScreenPresenter>());
    // Version and user id arrive in separate calls but share one label, each on its own line.
    loading->SetGameVersion("Version 1.0");
    loading->SetUserId("Offline");
    loading->SetProgressTarget(1, 0.1f, "Awakening");
    Frames(10);
    EXPECT_EQ(loading->View->sldLoading->Value, 1);
    EXPECT_EQ(Testing::TextOf("txtDescription"), "Awakening...");
    EXPECT_EQ(Testing::TextOf("txtGameVersion"), "Version 1.0\nUID: Offline");

    Finish(director->LoadSingleSceneAsync("Second"));
    NotificationPopupModel welcome{"Welcome", "The slimes are at it again."};
    Finish(screens->OpenScreen<NotificationPopupPresenter>(welcome));
    Frames(20);
    EXPECT_EQ(Testing::FindLayoutFaults(*screens->CurrentOverlayRoot), "");
    Testing::Press("BtnOkNotice");
    Frames(20);
    // The loading screen went with the old scene, so nothing is left once the welcome is closed.
    EXPECT_EQ(screens->CurrentActiveScreen.Get(), nullptr);
    // The capture began before the first screen, so the whole start has to pass without a log
    // entry.
    EXPECT_EQ(log.Text(), "");
}

} // namespace

} // namespace Kit
