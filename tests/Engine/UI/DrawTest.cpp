// Draw list: its content, and that an unchanged screen keeps its version.
#include "Engine/UI/Fonts.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Screen.h"
#include "Engine/UI/Text.h"

using namespace Engine;

namespace {
struct DrawTest : ScreenTest {};
} // namespace

TEST_F(DrawTest, GroupsFadeAndMasksCut) {
    auto& panel = Box("panel");
    panel.Pin({0, 1}, {100, -100}, {200, 200});
    panel.Owner().Add<Mask>();
    auto& group = panel.Owner().Add<CanvasGroup>();
    group.Alpha = 0.5f;
    // Anchored to the panel's lower right corner at (300, 300), the icon reaches from x 250 to
    // 350, while the panel ends at 300.
    auto& icon = Box("icon", &panel.Owner());
    icon.Pin({1, 0}, {50, 0}, {100, 100}); // half of it is clipped
    auto& image = icon.Owner().Add<Image>();
    image.Color = {1, 0, 0, 0.5f};
    image.Sprite = "gem";
    // A copy, since the frames below build new content. The alphas multiply, 0.5 * 0.5 = 0.25, and
    // Corners() still gives the whole icon, as the cut is left to Clip.
    auto items = Frame().Items();
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(items[0].Color, (Color{1, 0, 0, 0.25f}));
    EXPECT_EQ(items[0].Clip, (Rect{100, 100, 200, 200}));
    EXPECT_EQ(items[0].Corners()[1], (Vector2{250, 200}));
    icon.AnchoredPosition.x = 500; // all of it is clipped
    EXPECT_EQ(Frame().Items().size(), 0u);
    icon.AnchoredPosition.x = 0;
    group.Alpha = 0;
    EXPECT_EQ(Frame().Items().size(), 0u);
}

TEST_F(DrawTest, AStillScreenKeepsItsVersion) {
    auto& text = Box("text").Owner().Add<Text>();
    text.Value = "12";
    auto& image = Box("image").Owner().Add<Image>();
    uint64_t version = Frame().Version();
    EXPECT_EQ(Frame().Version(), version);
    // True only if the change brings a new version in the next frame and the frame after that
    // keeps it. version moves on, so each call compares with the state the last one left.
    auto changes = [&](auto&& change) {
        change();
        uint64_t now = Frame().Version();
        bool changed = now != version;
        version = now;
        return changed && Frame().Version() == now;
    };
    EXPECT_TRUE(changes([&] { text.Value = "13"; }));
    EXPECT_TRUE(changes([&] { text.Transform().SizeDelta.x = 50; }));
    EXPECT_TRUE(changes([&] { image.Color.a = 0.5f; }));
    EXPECT_TRUE(changes([&] { image.Owner().SetAsFirst(); }));
    EXPECT_TRUE(changes([&] { canvas->SetLocalEuler({}), image.Owner().SetActive(false); }));
    // The image is inactive since the line before, so its color isn't drawn and the version must
    // stay.
    EXPECT_FALSE(changes([&] { image.Color.a = 1; }));
}

TEST_F(DrawTest, TextsLieWhereTheyAreTold) {
    auto& rect = Box("text");
    rect.Pin({0, 1}, {0, 0}, {400, 200});
    auto& text = rect.Owner().Add<Text>();
    text.Value = "word";
    const FontMetrics& fonts = FontMetrics::Current();
    float height = fonts.LineHeight({}) * text.Size, width = text.PreferredWidth();
    // Expected offsets from the upper left corner of the box, with y upwards. Right alignment, for
    // example, puts the left edge at 400 - width. Because y grows upwards, Bottom(), the larger y,
    // is the edge to compare with top.
    struct {
        ETextAlign align;
        EVerticalAlign vertical;
        float x, top;
    } cases[] = {
        {ETextAlign::Left, EVerticalAlign::Top, 0, 0},
        {ETextAlign::Center, EVerticalAlign::Middle, (400 - width) / 2, -(200 - height) / 2},
        {ETextAlign::Right, EVerticalAlign::Bottom, 400 - width, -(200 - height)},
    };
    for (auto& c : cases) {
        text.Align = c.align, text.VerticalAlign = c.vertical;
        Frame();
        ASSERT_EQ(text.Characters().size(), 4u);
        EXPECT_NEAR(text.Bounds().x, c.x, 0.01f);
        EXPECT_NEAR(text.Bounds().Bottom(), c.top, 0.01f);
    }
    text.MaxVisibleCharacters = 2;
    EXPECT_EQ(Frame().Items()[0].Glyphs.size(), 2u);
}

TEST_F(DrawTest, LongTextsAreShortenedOrMadeSmaller) {
    auto& rect = Box("text");
    rect.Pin({0, 1}, {0, 0}, {300, 60});
    auto& text = rect.Owner().Add<Text>();
    text.Value = "Sword of the seven endless winters";
    text.Overflow = EOverflow::Ellipsis;
    // Runs without and with line breaks. The right edge must lie between 200 and 300, so the text
    // fits but isn't cut much shorter than needed; -60 is the lower edge of the box.
    for (bool wrap : {false, true}) {
        text.Wrap = wrap;
        Frame();
        EXPECT_EQ(text.Characters().back().Code, 0x2026u);
        EXPECT_LE(text.Bounds().Right(), 300);
        EXPECT_GT(text.Bounds().Right(), 200);
        EXPECT_GE(text.Bounds().y, -60);
    }
    text.Overflow = EOverflow::Overflow;
    // Wrap is still true from the last turn of the loop. The text must now fit through a smaller
    // size.
    text.AutoSize = true;
    Frame();
    EXPECT_LT(text.Characters()[0].Size, 30);
    EXPECT_LE(text.Bounds().width, 300);
    EXPECT_GE(text.Bounds().y, -61);
}

// Listeners of TextChanged may move characters, for example to bend a banner; the result is drawn in the same frame.
TEST_F(DrawTest, ListenersMayMoveCharacters) {
    auto& text = Box("text").Owner().Add<Text>();
    text.Value = "a";
    int heard = 0;
    // The event is shared by all texts and the listener refers to locals, so the subscription has
    // to end with the test. CharactersChanged() must not raise TextChanged again, or heard would
    // exceed 1.
    Subscription bend = Text::TextChanged().Subscribe([&](Text& changed) {
        ++heard;
        EXPECT_EQ(&changed, &text);
        for (Vector2& corner : changed.Characters()[0].Corners) corner.y += 1000;
        changed.CharactersChanged();
    });
    const DrawList& list = Frame();
    EXPECT_GT(list.Items()[0].Glyphs[0].Corners[0].y, 800);
    uint64_t version = list.Version();
    Frame();
    EXPECT_EQ(std::pair(heard, list.Version()), std::pair(1, version));
}
