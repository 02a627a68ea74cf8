// Layout: rectangles, canvases, groups.
#include "Engine/Scene/Camera.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/Screen.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/ThumbRest.h"

using namespace Engine;

namespace {
// Builds small trees of boxes with ScreenTest's Box and compares where they end up with numbers
// worked out by hand. Expected rectangles are screen pixels with y counted down from the top,
// while Pin offsets and world positions count y upwards. Plain positions and sizes show in
// ScreenRect at once; the tests of layout groups, fitters and safe areas run Frame before they
// look. Later steps of a test build on the boxes and the screen size that its earlier steps left.
struct LayoutTest : ScreenTest {};

// ScreenRect includes rotation, scale and the scale of the canvas, so this checks what is seen,
// which can differ from Size. The name in each message tells which box is off.
void ExpectRect(const RectTransform& rect, Rect expected) {
    Rect is = rect.ScreenRect();
    EXPECT_NEAR(is.x, expected.x, 0.01f) << rect.Owner().Name;
    EXPECT_NEAR(is.y, expected.y, 0.01f) << rect.Owner().Name;
    EXPECT_NEAR(is.width, expected.width, 0.01f) << rect.Owner().Name;
    EXPECT_NEAR(is.height, expected.height, 0.01f) << rect.Owner().Name;
}
} // namespace

TEST_F(LayoutTest, RectanglesHangOnTheirParents) {
    auto& panel = Box("panel");
    // The margins go left, top, right, bottom: 1080 - 40 - 40 = 1000 wide and 1920 - 100 - 60 =
    // 1760 high.
    panel.Stretch(40, 100, 40, 60);
    ExpectRect(panel, {40, 100, 1000, 1760});
    auto& corner = Box("corner", &panel.Owner());
    // Anchor and pivot are both the upper right corner. The panel has it at (1040, 100), so the
    // box has it at (1030, 120) and begins 100 pixels further left, at 930.
    corner.Pin({1, 1}, {-10, -20}, {100, 50});
    ExpectRect(corner, {930, 120, 100, 50});
    corner.Owner().SetLocalEuler({0, 0, 90}); // around its pivot, the upper right corner
    // The box lay to the left of its pivot and below it. A quarter turn counterclockwise puts it
    // to the right and below, with width and height swapped.
    ExpectRect(corner, {1030, 120, 50, 100});
    corner.Owner().SetLocalEuler({});
    corner.Owner().SetLocalScale({2, 2, 1});
    ExpectRect(corner, {830, 120, 200, 100});

    // World positions are pixels, and moving an object in the world changes its anchored position.
    Frame();
    // In the world y points up: 1920 - 120 = 1800.
    EXPECT_EQ(corner.Owner().Position(), (Vector3{1030, 1800, 0}));
    auto& icon = Box("icon", &panel.Owner());
    icon.SizeDelta = {10, 10};
    icon.Owner().SetPosition(corner.Owner().Position());
    ExpectRect(icon, {1025, 115, 10, 10});
    // A second frame shows that the layout pass keeps a position that was set in the world.
    Frame();
    ExpectRect(icon, {1025, 115, 10, 10});
}

// Canvases keep their proportions on every device, in portrait and landscape.
TEST_F(LayoutTest, CanvasesFitTheScreen) {
    // Match 0 fixes the width of the canvas, match 1 its height, to 1080 x 1920 in portrait and
    // 1920 x 1080 in landscape. For 1536 x 2048 the height rules: the scale is 2048 / 1920 =
    // 1.067, and the width becomes 1536 / 1.067 = 1440. In these cases neither side falls below
    // the fixed size.
    struct {
        Vector2 screen;
        float match;
        Vector2 size;
    } cases[] = {
        {{1080, 2400}, 0, {1080, 2400}}, {{1536, 2048}, 1, {1440, 1920}}, {{2400, 1080}, 1, {2400, 1080}},
        {{2048, 1536}, 0, {1920, 1440}}, {{540, 960}, 1, {1080, 1920}},
    };
    for (auto& c : cases) {
        Interface::SetScreen(c.screen);
        EXPECT_EQ(Canvas::MatchFor(c.screen), c.match);
        Vector2 size = canvas->Get<RectTransform>()->Size();
        EXPECT_NEAR(size.x, c.size.x, 0.5f);
        EXPECT_NEAR(size.y, c.size.y, 0.5f);
        // A stretched box covers the screen in pixels, whatever units the canvas uses.
        auto& all = Box("all");
        all.Stretch();
        ExpectRect(all, {0, 0, c.screen.x, c.screen.y});
    }
    // The second rectangle is the safe area: it leaves out 90 pixels at the top and 2400 - 90 -
    // 2250 = 60 at the bottom.
    Interface::SetScreen({1080, 2400}, {0, 90, 1080, 2250});
    auto& safe = Box("safe");
    safe.Owner().Add<SafeArea>();
    auto& stick = Box("stick");
    stick.Owner().Add<ThumbRest>();
    Frame();
    ExpectRect(safe, {0, 90, 1080, 2250});
    ExpectRect(stick, {540, 2050, 0, 0});

    // ScaleToFit shrinks what is too high; SafeArea keeps what is too wide in a column.
    Interface::SetScreen({2400, 1080});
    // Half of the remaining 2400 - 1440 goes to each side, hence x = 480.
    safe.Owner().Get<SafeArea>()->MostWidth = 1440;
    auto& high = Box("high");
    high.Owner().Add<ScaleToFit>().Height = 2160;
    Frame();
    ExpectRect(safe, {480, 0, 1440, 1080});
    ExpectRect(high, {0, 0, 2400, 1080});
    // The box keeps 2160 units and is scaled by 1080 / 2160 = 0.5, so it has to be 4800 wide to
    // cover the screen.
    EXPECT_EQ(high.Size(), (Vector2{4800, 2160}));
    ExpectRect(stick, {420, 730, 0, 0});
}

// The open backpack is in the world: positions in a camera canvas match what the camera sees.
TEST_F(LayoutTest, CanvasesStandBeforeACamera) {
    RegisterComponents<Camera>();
    auto& camera = Object::Create("Eye").Add<Camera>();
    camera.Owner().SetPosition({3, 20, -5});
    camera.Owner().SetLocalEuler({60, 0, 0});
    auto& cell = Box("cell");
    // The upper left corner, 100 from the left and 300 below the top, is the point that the camera
    // has to see there in both projections.
    cell.Pin({0, 1}, {100, -300}, {100, 100});
    auto& overlay = *canvas->Get<Canvas>();
    for (bool orthographic : {true, false}) {
        camera.Orthographic = orthographic;
        overlay.Mode = ECanvasMode::Camera;
        overlay.Camera = camera.Owner();
        Frame();
        Vector3 seen = camera.WorldToScreen(cell.Owner().Position());
        EXPECT_NEAR(seen.x, 100, 0.1f);
        EXPECT_NEAR(seen.y, 300, 0.1f);
        EXPECT_NEAR(seen.z, overlay.PlaneDistance, 0.01f);
        ExpectRect(cell, {100, 300, 100, 100});
    }
    // World positions are pixels again after the next frame: 1920 - 300 = 1620.
    overlay.Mode = ECanvasMode::Overlay;
    Frame();
    EXPECT_EQ(cell.Owner().Position(), (Vector3{100, 1620, 0}));
}

TEST_F(LayoutTest, ColumnsShareTheirRoom) {
    auto& column = Box("column");
    column.Pin({0, 1}, {0, 0}, {400, 1000});
    auto& group = column.Owner().Add<VerticalLayoutGroup>();
    group.Padding = {10, 20, 30, 40};
    group.Spacing = 5;
    RectTransform* children[3];
    for (int i = 0; i < 3; ++i) {
        children[i] = &Box("child", &column.Owner());
        auto& element = children[i]->Owner().Add<LayoutElement>();
        element.Min = {50, 50};
        element.Preferred = {200, 100};
        if (i == 1) element.Flexible = {1, 1};
    }
    Frame();
    ExpectRect(*children[0], {10, 20, 200, 100});
    // Less 60 of padding and 10 of spacing, 930 remain for children that prefer 300. The other 630
    // go to the only flexible child: 100 + 630 = 730. Across, it fills 400 - 40 = 360, while the
    // others keep their preferred 200.
    ExpectRect(*children[1], {10, 125, 360, 730});
    ExpectRect(*children[2], {10, 860, 200, 100});
    EXPECT_EQ(group.PreferredHeight(), 370);

    // Without enough room all children shrink, but not below their minimum.
    column.SetHeight(295);
    Frame();
    ExpectRect(*children[2], {10, 180, 200, 75});

    // Hidden children take no space, and an animation may move a child away.
    column.SetHeight(1000);
    children[0]->Owner().SetActive(false);
    Frame();
    // With one gap less, 940 - 5 - 200 = 735 are to spare, and 100 + 735 = 835.
    ExpectRect(*children[1], {10, 20, 360, 835});
    // The group leaves the moved child alone while nothing it depends on changes. The new padding
    // below makes it place the child again.
    children[2]->AnchoredPosition.x += 500;
    Frame();
    EXPECT_EQ(children[2]->ScreenRect().x, 510);
    group.Padding.x = 11;
    Frame();
    EXPECT_EQ(children[2]->ScreenRect().x, 11);
}

TEST_F(LayoutTest, GridsAndFlowsFillRows) {
    auto& rect = Box("grid");
    // Three cells need 3 * 100 + 2 * 10 = 320 of the 340, so the fourth begins a second row, and
    // the fitter raises the height from 0 to 50 + 10 + 50.
    rect.Pin({0, 1}, {0, 0}, {340, 0});
    auto& grid = rect.Owner().Add<GridLayoutGroup>();
    grid.CellSize = {100, 50};
    grid.Spacing = {10, 10};
    rect.Owner().Add<ContentSizeFitter>().Vertical = EFit::Preferred;
    auto& flowRect = Box("flow");
    flowRect.Pin({0, 1}, {0, 0}, {340, 500});
    flowRect.Owner().Add<FlowLayoutGroup>().Spacing = {10, 10};
    RectTransform *cell = nullptr, *word = nullptr;
    for (int i = 0; i < 4; ++i) {
        cell = &Box("cell", &rect.Owner());
        word = &Box("word", &flowRect.Owner());
        word->SizeDelta = {90.f + 30 * i, 40};
    }
    Frame();
    ExpectRect(*cell, {0, 60, 100, 50});
    EXPECT_EQ(rect.Height(), 110);
    // With gaps the second row is exactly 340 wide, which still fits; the first would have been
    // 380 with the third word.
    ExpectRect(*word, {160, 50, 180, 40}); // 90 + 120 | 150 + 180
}

// A box grows with its text, and its parent with the box, within one frame.
TEST_F(LayoutTest, SizesFollowTexts) {
    auto& bubble = Box("bubble");
    bubble.Pin({0, 1}, {0, 0}, {300, 10});
    auto& group = bubble.Owner().Add<VerticalLayoutGroup>();
    group.Padding = {20, 20, 20, 20};
    bubble.Owner().Add<ContentSizeFitter>().Vertical = EFit::Preferred;
    auto& text = Box("text", &bubble.Owner()).Owner().Add<Text>();
    text.Value = "word";
    Frame();
    float one = bubble.Height();
    EXPECT_GT(one, 60);
    // This wraps at the 260 that the padding leaves of the width, and the height follows from the
    // number of lines.
    text.Value = "several words that need more than a single line";
    Frame();
    EXPECT_GT(bubble.Height(), one + 60);
    EXPECT_NEAR(text.Transform().Height(), bubble.Height() - 40, 0.01f);
    EXPECT_LE(text.Bounds().height, text.Transform().Height());
}
