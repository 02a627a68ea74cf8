// The level bar is visible only in modes with levels.

#include "Game/Play/GameModes/ModeLevelBar.h"
#include "Engine/Scene/Object.h"
#include "Game/World/GameMode/Signals.h"
#include "Support/Worlds.h"

namespace Game {

TEST_F(SeenWorldsTest, TheBarOfAModeIsFullAtTheLastLevel) {
    // The view is put together by hand, without a prefab, from a root, a fill image and a text.
    auto& view = Object::Create("bar", canvas.Get()).Add<ModeLevelBarView>();
    view.Root = Object::Create("root", &view.Owner());
    view.ExpFill = view.Root->Add<Image>();
    view.LevelText = Object::Create("text", view.Root.Get()).Add<Text>();
    ModeLevelBarPresenter bar(Get<SignalBus>());
    bar.SetView(view);
    bar.Show();
    // Showing the presenter isn't enough: the bar stays hidden while no mode has reported
    // experience.
    EXPECT_FALSE(view.Root->IsSetActive());
    struct {
        float Exp, Required, Fill;
    } cases[] = {{10, 40, 0.25f}, {50, 40, 1}, {5, 0, 1}};
    // 10 of 40 fills a quarter, 50 of 40 is capped at 1, and a requirement of 0 means a full bar
    // rather than a division by zero.
    for (auto [exp, required, fill] : cases) {
        Get<SignalBus>().Fire(ModeExpChangedSignal{3, exp, required});
        EXPECT_EQ(view.ExpFill->FillAmount, fill);
    }
    EXPECT_EQ(view.LevelText->Value, "Lv.3");
    Get<SignalBus>().Fire(DungeonUnloadCompletedSignal{});
    EXPECT_FALSE(view.Root->IsSetActive());
}

} // namespace Game
