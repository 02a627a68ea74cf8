// Layout components that fit their content, and the greyscale effect.

#include "Kit/UIModule/Effects/FittingSizes.h"
#include "Kit/UIModule/Effects/GrayScale.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"
#include "Kit/UIModule/Effects/RotateUIFollowOrientation.h"
#include "Kit/UIModule/Scenes.h"

#include "Engine/Data/Files.h"
#include "Engine/UI/Image.h"

namespace Kit {

namespace {
// Builds small object trees from template text under the current root screen, lets frames pass and
// checks what the effect components made of them. Layouts, turns and start-up effects need those
// frames before their results can be read. The picture test replaces the network with one that
// answers on command, so it can look at the images while a download is still open.
struct EffectsTest : ScenesTest {
    Object& Make(std::string_view text) {
        return Template::Parse(text, "Test")->Instantiate(screens->CurrentRootScreen);
    }
};
} // namespace

TEST_F(EffectsTest, BubblesFitTheirText) {
    Object& bubble = Make("bubble  TextLayoutElement text=line fitWidth=true fitHeight=true minValue=100,0 "
                          "maxValue=400,0\n"
                          "    line inset=0  Text Size=40\n");
    Text& line = *bubble.Find("line")->Get<Text>();
    auto sizeOf = [&](std::string_view text) {
        line.Value = text;
        // The new text changes the size only during layout, so frames must pass before it is read.
        Frames(2);
        return bubble.Get<RectTransform>()->Size();
    };
    Vector2 little = sizeOf("I"), some = sizeOf("Good morning"), much = sizeOf("Good morning, what a day for slimes!");
    EXPECT_EQ(little.x, 100);
    EXPECT_GT(some.x, 100);
    EXPECT_LT(some.x, 400);
    EXPECT_EQ(much.x, 400);
    // Both texts fit on one line. The long one stops at the maximum of 400 and wraps, so it is at
    // least twice as high.
    EXPECT_EQ(little.y, some.y);
    EXPECT_GE(much.y, 2 * some.y);
}

TEST_F(EffectsTest, AreasFollowTheirRows) {
    Object& area = Make("area size=500,100  FollowLayoutElementPreferredSize target=rows fitHeight=true\n"
                        "    rows inset=0,30,0,20  VerticalLayoutGroup\n"
                        "        first  LayoutElement Preferred=10,40\n"
                        "        second  LayoutElement Preferred=10,60\n");
    Frames(3);
    // Insets of 30 and 20 plus rows of 40 and 60 give 150, in place of the 100 in the template.
    // Without the hidden row it is 50 + 40 = 90.
    EXPECT_EQ(area.Get<RectTransform>()->Height(), 150);
    area.Find("rows/second")->SetActive(false);
    Frames(3);
    EXPECT_EQ(area.Get<RectTransform>()->Height(), 90);
}

TEST_F(EffectsTest, ButtonsTurnWithThePhone) {
    Object& bar = Make("bar  RotateUIFollowOrientation listObjects=button\n    button\n");
    Frames(2);
    bar.Get<RotateUIFollowOrientation>()->OnChangeOrientation(DeviceOrientation::LandscapeRight);
    // The turn is animated, so it gets time to finish and a small tolerance.
    Frames(30);
    EXPECT_NEAR(bar.Find("button")->LocalEuler().z, 90, 0.1f);
}

namespace {
struct SlowNetwork final : INetwork {
    int Asked = 0;
    CompletionSource<std::string> Answer;

    bool IsReachable() const override { return true; }
    Task<std::string> Download(std::string) override {
        ++Asked;
        // A new source for each download, so that an answer already given does not complete the
        // next one.
        Answer = {};
        return Answer.AsTask();
    }
};
} // namespace

TEST_F(EffectsTest, PicturesFromTheWebAreAskedForOnce) {
    Log::Capture capture;
    SlowNetwork network;
    LoadImageHelper images(network);
    AddAsset("LoadingIcon.template", "LoadingIcon  Image\n");
    Ref<Image> first = Make("first  Image Color=#FFFFFF80\n").Get<Image>(),
               second = Make("second  Image\n").Get<Image>();
    // Half transparent, 128 / 255. Kept because loading sets it to 0 and has to restore this
    // value, not 1.
    const float alpha = first->Color.a;

    images.LoadSpriteFromUrl(first, "https://a/news.png").Forget();
    // This address is already on its way, so the second image is left as it was: not hidden, and
    // without a sprite at the end. The call without an image still gets the name.
    images.LoadSpriteFromUrl(second, "https://a/news.png").Forget();
    auto alone = images.LoadSpriteFromUrl("https://a/news.png");
    EXPECT_EQ(first->Color.a, 0);
    EXPECT_EQ(second->Color.a, 1);
    // The content decides: data that begins like a PNG is accepted, while "<html>" below gives an
    // empty name.
    network.Answer.Set("\x89PNG and so on");
    EXPECT_EQ(Finish(alone), "https://a/news.png");
    Frames(30);
    EXPECT_EQ(first->Sprite, "https://a/news.png");
    EXPECT_EQ(first->Color.a, alpha);
    EXPECT_EQ(second->Sprite, Name());
    EXPECT_EQ(network.Asked, 1);

    auto broken = images.LoadSpriteFromUrl("https://a/login");
    network.Answer.Set("<html>");
    EXPECT_EQ(Finish(broken), Name());
    // The failure is remembered, so the same address is not downloaded again and the count stays
    // at 2.
    EXPECT_EQ(Finish(images.LoadSpriteFromUrl("https://a/login")), Name());
    EXPECT_EQ(network.Asked, 2);
}

TEST_F(EffectsTest, GreyAndBack) {
    Object& card = Make("card\n"
                        "    icon  Image  ImageChangeGrayScale activeOnStart=true\n"
                        "    name  Text color=#FF0000  TextChangeGrayScale\n"
                        "    all  ImageChangeGrayScale\n");
    Frame();
    EXPECT_TRUE(card.Find("icon")->Get<Image>()->GrayScale);
    auto* name = card.Find("name")->Get<TextChangeGrayScale>();
    // Twice on purpose: if the second call stored the current colour as the original, grey would
    // come back instead of red.
    for (int i = 0; i < 2; ++i) name->EnableGrayScale();
    EXPECT_EQ(card.Find("name")->Get<Text>()->Color, (Color{0.5f, 0.5f, 0.5f, 1}));
    for (int i = 0; i < 2; ++i) name->DisableGrayScale();
    EXPECT_EQ(card.Find("name")->Get<Text>()->Color, (Color{1, 0, 0, 1}));
    // Has no Image beside it, so it greys the whole card through a CanvasGroup on the parent,
    // which the template does not contain.
    card.Find("all")->Get<ImageChangeGrayScale>()->SetGrayScale(true);
    EXPECT_TRUE(card.Get<CanvasGroup>()->GrayScale);
}

} // namespace Kit
