// Comic: what a tap skips.

#include "Game/Play/Story/ComicStory.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Groups.h"
#include "Support/Screens.h"

namespace Game {
namespace {

// Builds a comic of three panels in code and plays it with taps and frames, reading the opacity of
// panels and the text shown so far.
struct ComicTest : ScreensTest {
    // Panels with an empty box each.
    ComicTest() {
        Object& strip = Object::Create("comic");
        comic = strip.Add<ComicStoryController>();
        for (int i = 0; i < 3; ++i) {
            Object& panel = Object::Create("panel", &strip);
            comic->steps.push_back({.target = panel, .dialogueBox = Object::Create("words", &panel).Add<Text>()});
        }
    }
    ~ComicTest() override { comic->Owner().DestroyNow(); }

    void Tap() {
        EventSystem::Current().Feed({PointerInput::Down, 0, {5, 5}, {}});
        EventSystem::Current().Feed({PointerInput::Up, 0, {5, 5}, {}});
        Frame();
    }
    float Alpha(int panel) { return comic->steps[panel].target->Get<CanvasGroup>()->Alpha; }
    std::string Words(int panel) { return comic->steps[panel].dialogueBox->Value; }

    Ref<ComicStoryController> comic;
};

} // namespace

TEST_F(ComicTest, ATapShowsWhatIsOnItsWayAndSkipsNoPanel) {
    int ends = 0;
    comic->steps[2].autoNext = false;
    // Texts are matched to panels by index: panel 1 gets none, and index 7 has no panel and must
    // do no harm.
    comic->SetUpAndShow({{0, "Für immer"}, {2, "Ende"}, {7, "nobody's"}}, [&] { ++ends; });
    Frames(10);
    EXPECT_GT(Alpha(0), 0);
    EXPECT_LT(Alpha(0), 1);
    Tap();
    EXPECT_EQ(Alpha(0), 1);
    Frames(4);
    // The whole text has 10 bytes, since "ü" takes two in UTF-8, so fewer than 9 means that it is
    // still being written.
    EXPECT_LT(Words(0).size(), 9u);
    Tap();
    EXPECT_EQ(Words(0), "Für immer");
    Tap(); // before it would have gone on by itself
    Frames(15);
    EXPECT_GT(Alpha(1), 0);
    EXPECT_EQ(Alpha(2), 0);

    // No tap here: the second panel goes on to the third by itself.
    Frames(48 + 15); // the second one has no words
    EXPECT_GT(Alpha(2), 0);
    Frames(100);
    EXPECT_EQ(Words(2), "Ende");
    // With autoNext off, the last panel waits for a tap before it reports the end. Each of the two
    // taps below then calls the callback.
    EXPECT_EQ(ends, 0);
    Tap();
    Tap();
    EXPECT_EQ(ends, 2);
}

} // namespace Game
