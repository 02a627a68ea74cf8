// Pixels of frames that were drawn without a window.
#include "Engine/Animation/Animation.h"
#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/Batch.h"
#include "Engine/Render/Drawing.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/RasterQueue.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Downloads.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Engine/UI/Text.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <SDL2/SDL.h>
#include <thread>

using namespace Engine;

namespace {

// Pixels hold alpha in the top byte, then red, green and blue: opaque black is 0xFF000000, and 0
// is fully transparent.
constexpr uint32_t red = 0xFFFF0000, green = 0xFF00FF00, blue = 0xFF0000FF;

// World and interface share a square of 200 pixels. A world point x,y appears at column 100 + 10x
// and row 100 - 10y, while interface areas count in pixels from the upper left corner. The black
// background lets the tests find whatever was drawn by comparing with 0xFF000000.
struct PictureTest : testing::Test {
    static constexpr int side = 200;
    Scene scene{"Test"};
    Ref<Object> root;
    Renderer renderer{{side, side}};

    PictureTest() {
        RegisterAnimation();
        RegisterRender();
        Interface::SetScreen({side, side});
        Camera::SetScreen({side, side});
        scene.MakeActive();
        auto& eye = Object::Create("Eye").Add<Camera>(); // looks along z; 10 pixels per metre
        eye.OrthographicSize = 10;
        eye.Background = Color::Black();
        eye.Owner().SetLocalPosition({0, 0, -50});
        auto& canvas = Object::Create("Root").Add<Canvas>();
        canvas.Reference = {side, side};
        canvas.Match = 0;
        root = canvas.Owner();
    }
    // The rectangle is measured from the parent's upper left corner with y downwards. The
    // transform's y points up, hence the sign: 20,30 is pinned at 20,-30.
    Image& Area(Rect area, Color color, Object* parent = nullptr) {
        auto& image = Object::Create("Area", parent ? parent : root.Get()).Add<Image>();
        image.Transform().Pin({0, 1}, {area.x, -area.y}, {area.width, area.height});
        image.Color = color;
        return image;
    }
    // At 10 pixels per metre the 4 by 4 square covers 40 by 40, or 1,600 pixels.
    SpriteRenderer& Square(Vector3 place, Color color) {
        auto& sprite = Object::Create("Square").Add<SpriteRenderer>();
        sprite.Owner().SetLocalPosition(place);
        sprite.Size = {4, 4};
        sprite.Color = color;
        return sprite;
    }
    Pixels Take() {
        Interface::Layout();
        return renderer.TakePicture();
    }
};

// A window without a display.
struct HiddenWindow {
    SDL_Window* Window = nullptr;
    std::unique_ptr<Renderer> Shown;

    explicit HiddenWindow(int side) {
        // Both hints have to be set early: the driver is chosen when the video subsystem starts,
        // and vertical sync when the renderer is created.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
        SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) Window = SDL_CreateWindow("", 0, 0, side, side, 0);
        if (!Window) throw Error("There is no window: {0}", SDL_GetError());
        Shown = std::make_unique<Renderer>(*Window);
    }
    ~HiddenWindow() {
        // The renderer draws into the window and has to go first; as a member it would be
        // destroyed only after this body.
        Shown.reset();
        SDL_DestroyWindow(Window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    // Unlike Take, which returns the finished picture, this shows one frame as the window does,
    // while parts of it may still be waiting for their pictures.
    Pixels Frame() const {
        Interface::Layout();
        Shown->Draw();
        const int width = static_cast<int>(Shown->Size().x), height = static_cast<int>(Shown->Size().y);
        Pixels pixels(width, height);
        SDL_RenderReadPixels(SDL_GetRenderer(Window), nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.Data.data(), width * 4);
        return pixels;
    }
};

int CountOther(const Pixels& pixels, uint32_t than) {
    return static_cast<int>(
        std::count_if(pixels.Data.begin(), pixels.Data.end(), [=](uint32_t p) { return p != than; }));
}

} // namespace

TEST_F(PictureTest, ControlsLieWhereTheLayoutSaysAndEndAtMasks) {
    Area({20, 30, 40, 50}, {1, 0, 0, 1});
    auto& window = Area({100, 100, 50, 50}, {0, 0, 1, 1});
    window.Owner().Add<Mask>();
    Area({30, 0, 50, 20}, {0, 1, 0, 1}, &window.Owner());
    Pixels picture = Take();
    // An area from 20 with width 40 ends at column 59. The green child starts at 100 + 30 = 130
    // and would reach 179, but the mask of its parent ends it at 149.
    struct {
        int x, y;
        uint32_t color;
    } cases[] = {{20, 30, red},    {59, 79, red},     {19, 30, 0xFF000000}, {60, 79, 0xFF000000},
                 {101, 140, blue}, {131, 101, green}, {149, 119, green},    {150, 101, 0xFF000000}};
    for (auto c : cases) EXPECT_EQ(picture.Row(c.y)[c.x], c.color) << c.x << ", " << c.y;
}

TEST_F(PictureTest, RoundCornersAreSmoothAndTheRestIsFull) {
    Area({20, 20, 100, 60}, {1, 0, 0, 1}).Radius = 20;
    Pixels picture = Take();
    EXPECT_EQ(picture.Row(20)[20], 0xFF000000u);
    EXPECT_EQ(picture.Row(20)[70], red);
    EXPECT_EQ(picture.Row(50)[20], red);
    EXPECT_EQ(picture.Row(79)[119], 0xFF000000u);
    // Four quarter circles of radius 20 have an edge of about 126 pixels. Hard steps would leave
    // no mixed colours, and a wide blur too many.
    int partly = 0;
    for (uint32_t pixel : picture.Data) partly += pixel != red && pixel != 0xFF000000;
    EXPECT_GT(partly, 40);
    EXPECT_LT(partly, 250);
}

TEST_F(PictureTest, BarsAndClocksFill) {
    auto& bar = Area({0, 0, 100, 20}, {1, 0, 0, 1});
    bar.Fill = EFill::Horizontal;
    bar.FillAmount = 0.3f;
    auto& clock = Area({100, 100, 100, 100}, {0, 1, 0, 1});
    clock.Sprite = "square";
    clock.Fill = EFill::Radial;
    clock.FillAmount = 0.25f; // from the top clockwise: the upper right quarter
    Pixels picture = Take();
    // The bar ends at 0.3 * 100 = 30, so column 29 is filled and 31 is not. The clock's centre is
    // at 150,150, and the points below test three of its quarters.
    EXPECT_EQ(picture.Row(10)[29], red);
    EXPECT_EQ(picture.Row(10)[31], 0xFF000000u);
    EXPECT_EQ(picture.Row(120)[180], green);
    EXPECT_EQ(picture.Row(180)[180], 0xFF000000u);
    EXPECT_EQ(picture.Row(120)[120], 0xFF000000u);
}

TEST_F(PictureTest, FiguresStandInTheInterfaceAndEndAtMasks) {
    // Black like the background, so that only the figure counts as visible.
    auto& list = Area({50, 20, 100, 100}, Color::Black());
    list.Owner().Add<Mask>();
    auto& figure = Object::Create("Goblin", &list.Owner()).Add<SkeletonGraphic>();
    figure.Transform().Pin({0, 1}, {0, 0}, {100, 100});
    auto rows = [&] { // counts the rows between the highest and the lowest visible pixel
        Pixels picture = Take();
        // An empty picture returns this start value. Rows come in order from the top, so x keeps
        // the first visible row and y ends as the last.
        Vector2 found{side, -1};
        for (int y = 0; y < side; ++y) {
            auto* row = picture.Row(y);
            if (std::all_of(row, row + side, [](uint32_t pixel) { return pixel == 0xFF000000; })) continue;
            found = {std::min<float>(found.x, y), static_cast<float>(y)};
        }
        return found;
    };
    Vector2 whole = rows();
    EXPECT_NEAR(whole.x, 20, 8);
    EXPECT_NEAR(whole.y, 119, 2);
    figure.Transform().AnchoredPosition.y = -60; // scrolled down: the legs are cut off
    Vector2 cut = rows();
    // The top moves down by the 60 pixels, while the bottom stays at row 119, the last one of the
    // mask.
    EXPECT_NEAR(cut.x, whole.x + 60, 1);
    EXPECT_EQ(cut.y, 119);
}

TEST_F(PictureTest, EveryScriptHasLetters) {
    auto& text = Object::Create("Text", root).Add<Text>();
    text.Transform().Stretch();
    text.Size = 60;
    for (const char* value : {"Way", "Дом", "村へ", "한국", "ไทย", "Đường"}) {
        text.Value = value;
        Pixels word = Take();
        EXPECT_GT(CountOther(word, 0xFF000000), 500) << value;
        text.Value = "\uE000\uE000"; // no font has this character: an empty box is drawn
        // Without letters a word of two characters would give exactly these two boxes, and the
        // count of pixels alone wouldn't show it.
        EXPECT_NE(word.Data, Take().Data) << value;
    }
    text.Value = "Đường 25";
    Pixels plain = Take();
    text.Font = "Title";
    EXPECT_GT(CountOther(Take(), 0xFF000000), 500);
    EXPECT_NE(Take().Data, plain.Data) << "titles have a face of their own";
    text.Font = {};
    // Chinese and Japanese share these code points but write them differently, so only the font
    // can make the difference.
    text.Value = "直骨";
    Pixels chinese = Take();
    text.Font = "Japanese";
    EXPECT_NE(chinese.Data, Take().Data);
}

TEST_F(PictureTest, TheWorldIsSortedByDepthLayerAndOrder) {
    auto& far = Square({0, 0, 5}, {1, 0, 0, 1});
    auto& near = Square({0, 0, 0}, {0, 1, 0, 1});
    EXPECT_EQ(Take().Row(100)[100], green);
    far.SortingOrder = 1;
    EXPECT_EQ(Take().Row(100)[100], red);
    near.SortingLayer = "Front";
    EXPECT_EQ(Take().Row(100)[100], green);
    near.Owner().SetActive(false);
    EXPECT_EQ(Take().Row(100)[100], red);
    Area({90, 90, 20, 20}, {0, 0, 1, 1});
    EXPECT_EQ(Take().Row(100)[100], blue); // the interface covers the world
}

TEST_F(PictureTest, FiguresStandOnTheirPlace) {
    auto& view = Object::Create("Goblin").Add<SkeletonView>();
    view.Owner().SetLocalPosition({2, -4, 0}); // the feet are at pixel 120, 140
    Pixels picture = Take();
    Rect seen{side, side, 0, 0};
    float right = 0, bottom = 0;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            if (picture.Row(y)[x] == 0xFF000000) continue;
            seen.x = std::min<float>(seen.x, x), seen.y = std::min<float>(seen.y, y);
            right = std::max<float>(right, x), bottom = std::max<float>(bottom, y);
        }
    }
    EXPECT_NEAR((seen.x + right) / 2, 120, 6);
    EXPECT_NEAR(bottom, 140, 3);
    EXPECT_GT(bottom - seen.y, 8);
}

// Only objects near the screen are painted: whatever reaches into it has to count as near. The screen shows 20 m.
TEST_F(PictureTest, SpritesAreCutAtTheEdgeOfTheScreen) {
    // The visible part is worked out from a screen that spans -10 to 10. The corner case covers 9
    // to 13 both ways, of which 1 by 1 metre shows: 100 pixels. The high one is 4 * 6 = 24 metres
    // tall around 21, begins at 9 and shows 1 by 4 metres: 400.
    struct {
        const char* what;
        // A pivot of 5 lies five widths from the left edge, so a square placed at 20 spans 20 - 20
        // = 0 to 4: its place is off the screen, yet the square is seen whole.
        Vector2 place, pivot;
        Vector3 scale;
        float turn;
        int seen; // pixels; the whole square has 1,600
    } cases[] = {
        {"half of it", {-10, 0}, {0.5f, 0.5f}, {1, 1, 1}, 0, 800},
        {"a corner", {11, 11}, {0.5f, 0.5f}, {1, 1, 1}, 0, 100},
        {"nothing", {-13, 0}, {0.5f, 0.5f}, {1, 1, 1}, 0, 0},
        {"far from its pivot", {20, 0}, {5, 0.5f}, {1, 1, 1}, 0, 1600},
        {"mirrored", {-20, 0}, {5, 0.5f}, {-1, 1, 1}, 0, 1600},
        {"high", {0, 21}, {0.5f, 0.5f}, {1, 6, 1}, 0, 400},
        {"wide and turned", {0, 21}, {0.5f, 0.5f}, {6, 1, 1}, 90, 400},
        {"without a size", {0, 0}, {0.5f, 0.5f}, {0, 0, 0}, 0, 0},
    };
    auto& parent = Object::Create("Parent");
    auto& square = Square({}, {1, 0, 0, 1});
    square.Owner().SetParent(&parent);
    for (bool flat : {true, false}) {
        Camera& eye = *Camera::Main();
        eye.Orthographic = flat;
        // Half the height is 10 metres at a distance of 50, which gives about 22.6 degrees.
        eye.FieldOfView = 2 * std::atan(10 / 50.f) / DegToRad; // as large as in the flat view
        for (auto& c : cases) {
            // Place, scale and turn belong to the parent, so the square has to be judged by what
            // it inherits.
            parent.SetLocalPosition({c.place.x, c.place.y, 0});
            parent.SetLocalScale(c.scale);
            parent.SetLocalEuler({0, 0, c.turn});
            square.Pivot = c.pivot;
            // The tolerance follows the expectation: 48 pixels for 800, but none where nothing may
            // be seen.
            EXPECT_NEAR(CountOther(Take(), 0xFF000000), c.seen, c.seen * 0.06f) << c.what << ", flat: " << flat;
        }
    }
}

// A figure that leaps out of the screen; its shadow stays on the ground.
TEST_F(PictureTest, ShadowsAreSeenWithoutTheirFigures) {
    Camera::Main()->Owner().SetLocalPosition({0, 50, -50});
    Camera::Main()->Owner().SetLocalRotation(Quaternion::Euler(45, 0, 0));
    Camera::Main()->Background = Color::White();
    auto& view = Object::Create("Box").Add<SkeletonView>();
    view.SetData(std::make_shared<SkeletonData>(
        ParseSkeleton("unit 1\nrim 0\nbone root - 0 0\nshape body root #F00 box -0.5 0 1 1", "box")));
    // Seen at 45 degrees, a point rises on the screen by 0.707 * (y + z). The figure is at 0.707 *
    // 20 = 14.1 metres, above the edge at 10, while its shadow at y = 0 is at 5.7.
    view.Owner().SetLocalPosition({0, 12, 8});
    EXPECT_GT(CountOther(Take(), 0xFFFFFFFF), 20);
    // Nothing remains without the shadow, so the pixels counted before weren't the figure's.
    view.HasShadow = false;
    EXPECT_EQ(CountOther(Take(), 0xFFFFFFFF), 0);
}

// Seen from above, a square that flies away, sideways or in between stays a square.
TEST_F(PictureTest, NothingThatFliesIsSlanted) {
    Camera::Main()->Owner().SetLocalPosition({0, 50, -50});
    Camera::Main()->Owner().SetLocalRotation(Quaternion::Euler(45, 0, 0));
    auto& arrow = Square({0, 0, 0}, {1, 0, 0, 1}); // 40 pixels wide
    for (float turn : {0.f, 30.f, 45.f, 90.f, 200.f}) {
        arrow.Owner().SetLocalRotation(Quaternion::Euler(0, turn, turn));
        // A square that stood upright in this view would lose height by a factor of 0.707 and
        // cover about 1,130 pixels, well outside the tolerance.
        EXPECT_NEAR(CountOther(Take(), 0xFF000000), 1600, 120) << turn;
    }
}

TEST_F(PictureTest, SparksFallToTheGroundAndHaveTheirColours) {
    auto& sparks = Object::Create("Sparks").Add<Particles>();
    sparks.Owner().SetLocalPosition({0, 3, 0}); // the ground is at row 100
    sparks.Looping = false;
    sparks.Rate = 0;
    sparks.Lifetime = 10;
    sparks.Speed = 2;
    sparks.Radius = 6;
    sparks.Gravity = 10;
    sparks.Bounce = 0.4f;
    sparks.StartSize = sparks.EndSize = 1;
    sparks.EndColor = Color::White();
    sparks.Colors = {Unpack(red), Unpack(blue)};
    sparks.Emit(8);
    // These 4 s leave time to fall and bounce, and are less than the lifetime of 10, so the sparks
    // are still there.
    for (int i = 0; i < 200; ++i) Scene::Update(0.02f);
    Pixels picture = Take();
    int above = 0, reds = 0, blues = 0;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            uint32_t pixel = picture.Row(y)[x];
            // The ground is seen edge-on as row 100. A spark of 1 metre reaches 5 pixels to each
            // side of it.
            above += pixel != 0xFF000000 && std::abs(y - 100) > 6;
            reds += (pixel >> 16 & 255) > 100;
            blues += (pixel & 255) > 100;
        }
    }
    EXPECT_EQ(above, 0) << "they lie where they fell";
    EXPECT_GT(std::min(reds, blues), 5);
}

TEST_F(PictureTest, FiguresFlashAndHaveAnOutline) {
    auto data = std::make_shared<SkeletonData>(
        ParseSkeleton("unit 1\nrim 0\nbone root - 0 0\nshape body root #F00 box -2 -2 4 4", "box"));
    auto& view = Object::Create("Box").Add<SkeletonView>();
    view.SetData(data);
    view.HasShadow = false;
    EXPECT_EQ(Take().Row(100)[100], red);
    view.Flash = Color::White();
    EXPECT_EQ(Take().Row(100)[100], 0xFFFFFFFFu);
    // An alpha of 0 ends the flash. The box ends at column 120, so 125 is still background here;
    // later it lies within the outline of 10 pixels, and 135 lies beyond it.
    view.Flash.a = 0;
    EXPECT_EQ(Take().Row(100)[125], 0xFF000000u);
    view.OutlineColor = {0, 1, 0, 1};
    view.OutlineWidth = 1; // 10 pixels
    Pixels picture = Take();
    EXPECT_EQ(picture.Row(100)[125], green);
    EXPECT_EQ(picture.Row(100)[100], red) << "behind the figure";
    EXPECT_EQ(picture.Row(100)[135], 0xFF000000u);
}

TEST_F(PictureTest, WhatHasGrownIsAsSharpAsWhatWasAlwaysLarge) {
    auto& icon = Area({10, 10, 60, 60}, Color::White());
    icon.Sprite = "sword";
    auto& label = Object::Create("Text", root).Add<Text>();
    label.Transform().Pin({0, 0}, {0, 0}, {200, 80});
    label.Value = "Sword";
    // Each of the 21 sizes is drawn, so that pictures rasterised for smaller sizes are at hand and
    // could wrongly be stretched.
    for (float size = 60; size <= 80; ++size) {
        icon.Transform().SizeDelta = {size, size};
        label.Size = size / 2;
        Take();
    }
    EXPECT_EQ(Take().Data,
              [] {
                  Renderer fresh({side, side});
                  return fresh.TakePicture();
              }()
                  .Data);
}

TEST_F(PictureTest, EverythingIsThereAgainAfterTheCardLostIt) {
    Area({10, 10, 60, 60}, Color::White()).Sprite = "sword";
    Object::Create("Goblin").Add<SkeletonView>();
    Pixels before = Take();
    renderer.PaintAnew();
    EXPECT_EQ(Take().Data, before.Data);
}

TEST_F(PictureTest, BrokenPicturesGiveOneLineAndAStandIn) {
    std::string folder = testing::TempDir() + "/art-test", before = Assets::Folder();
    WriteFileWhole(folder + "/broken.shape", "size 100 100\nblob red 1 2 3\n");
    WriteFileWhole(folder + "/fake.png", "this is no picture");
    WriteFileWhole(folder + "/art/Kinds.txt", "broken sword\n");
    Assets::SetFolder(folder);
    // Pictures kept from the former folder would hide the files written above; the same holds for
    // the way back below.
    Art::Forget();
    {
        Log::Capture log;
        // The second round must add no error: two lines in the log are one for each file, not for
        // each attempt.
        for (int i = 0; i < 2; ++i) {
            EXPECT_GT(CountOther(Art::Paint("broken", 40, 40), 0), 500);
            EXPECT_GT(CountOther(Art::Paint("fake", 40, 40), 0), 500);
        }
        EXPECT_EQ(log.Count(Log::Level::Error), 2u) << log.Text();
        EXPECT_TRUE(log.Contains("broken.shape"));
        EXPECT_TRUE(log.Contains("2"));
    }
    Assets::SetFolder(before);
    Art::Forget();
    std::filesystem::remove_all(folder);
}

TEST(Art, PortraitsShowTheFace) {
    std::string folder = testing::TempDir() + "/portrait-test", before = Assets::Folder();
    WriteFileWhole(folder + "/skeletons/Ironclad.figure",
                   "rim 0\nbone root - 0 0\nbone head root 0 400\n"
                   "shape legs root #F00 flat box -50 0 100 390\n"
                   "shape face head #0F0 flat box -40 0 80 40\nanimation Idle 1\n");
    Assets::SetFolder(folder);
    Art::Forget();
    Pixels face = Art::Paint("Avatar/Ironclad", 80, 80);
    EXPECT_EQ(face.Row(40)[40], green);
    // The legs are nearly ten times as tall as the face and would leave it small in a picture of
    // the whole figure. Filling the width, the face of 80 by 40 units takes half of the picture,
    // or 3,200 pixels; more than 2,400 are asked for.
    EXPECT_GT(std::ranges::count(face.Data, green), 80 * 30);
    Assets::SetFolder(before);
    Art::Forget();
    std::filesystem::remove_all(folder);
}

TEST(Art, DownloadedPicturesAreShownByTheirWebAddress) {
    const unsigned char redPng[] = {0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0x00, 0x00, 0x00, 0x0d, 0x49, 0x48,
                                    0x44, 0x52, 0x00, 0x00, 0x00, 0x02, 0x00, 0x00, 0x00, 0x01, 0x08, 0x02, 0x00, 0x00,
                                    0x00, 0x7b, 0x40, 0xe8, 0xdd, 0x00, 0x00, 0x00, 0x0d, 0x49, 0x44, 0x41, 0x54, 0x78,
                                    0x9c, 0x63, 0xf8, 0xcf, 0xc0, 0x00, 0x44, 0x00, 0x08, 0xfe, 0x01, 0xff, 0xc6, 0x9e,
                                    0x79, 0xf7, 0x00, 0x00, 0x00, 0x00, 0x49, 0x45, 0x4e, 0x44, 0xae, 0x42, 0x60, 0x82};
    // Built from both ends, because the zero bytes would cut short a string made from a plain
    // pointer.
    Downloads::Add("https://a/red", std::string(std::begin(redPng), std::end(redPng)));
    EXPECT_EQ(Art::SizeOf("https://a/red"), Vector2(2, 1));
    EXPECT_EQ(Art::Paint("https://a/red", 2, 1).Data, std::vector(2, red));
}

TEST(Art, AddressesChooseTheirStandIns) {
    Art::Forget();
    auto paint = [](const char* address) { return Art::Paint(address, 48, 48).Data; };
    EXPECT_EQ(paint("icons/FrostPotion_2"), paint("FrostPotion_2"));
    EXPECT_NE(paint("FrostPotion_2"), paint("Sword_2"));
    EXPECT_NE(paint("Xylo"), paint("Quux"));
    EXPECT_EQ(Art::BorderOf("frame_rare").x, 32);
}

TEST(Drawing, HoldsOtherDrawings) {
    Drawing flag = Drawing::Parse("size 40 20\nbox red flat 0 0 20 20\nbox blue flat 20 0 20 20", "flag");
    auto others = [&](std::string_view name) { return name == "flag" ? &flag : nullptr; };
    Drawing mast = Drawing::Parse("size 100 100\npart flag 50 50 90 2", "mast", 0, others);
    Pixels picture = mast.Paint(100, 100); // turned clockwise: red is up; twice as large
    // The flag of 40 by 20 becomes 40 wide and 80 high around 50,50: columns 30 to 70 and rows 10
    // to 90. Row 15 is in its red half, row 85 in the blue one, and column 25 is outside.
    EXPECT_EQ(picture.Row(15)[50], red);
    EXPECT_EQ(picture.Row(85)[50], blue);
    EXPECT_EQ(picture.Row(50)[25], 0u);
    EXPECT_THROW(Drawing::Parse("part sail 50 50", "mast", 0, others), Error);
}

TEST(Drawing, ShinesWhereNothingStandsBeforeIt) {
    // The second box glows over the whole area. The red one drawn before it lies behind and hides
    // nothing; the bar drawn after it covers columns 40 to 60.
    Drawing lantern =
        Drawing::Parse("rim 0\nbox red 0 0 50 100\nbox #00F flat glow 0 0 100 100\nbox red 40 0 20 100", "");
    EXPECT_TRUE(lantern.Glows());
    Pixels picture = lantern.PaintGlow(100, 100);
    EXPECT_EQ(picture.Row(50)[20], blue);
    EXPECT_EQ(picture.Row(50)[50] >> 24, 0u) << "a bar";
}

TEST(Drawing, TilesAndCloudsStayWithinTheirBounds) {
    Pixels roof = Drawing::Parse("tiles red 20,20 80,20 80,80 20,80 6 5 0.3", "roof").Paint(100, 100);
    EXPECT_GT(CountOther(roof, 0), 3000) << "it is nearly covered";
    // The values joined by or are 0 only when all four points are fully empty.
    EXPECT_EQ(roof.Row(10)[50] | roof.Row(50)[10] | roof.Row(90)[50] | roof.Row(50)[90], 0u);
    Pixels tree = Drawing::Parse("cloud green 50 50 40 40", "tree").Paint(100, 100);
    EXPECT_NE(tree.Row(50)[50], 0u);
    EXPECT_EQ(tree.Row(10)[10], 0u);
}

TEST(Drawing, AbsurdNumbersDoNoHarm) {
    // Numbers near the largest float overflow as soon as they are scaled or added. The test passes
    // when parsing and painting end without an exception or crash.
    for (const char* text : {"line red 1e38 0,0 50,50", "polygon red 1e38,-1e38 -1e38,1e38 3e38,3e38",
                             "ellipse red 1e38 1e38 1e38", "tiles red 0,0 9,0 9,9 0,9 1e9 1e9",
                             "ring red 1e30 5 5 1e38", "cloud red 5 5 9 9 1e30", "box red -3e38 0 3e38 3e38 1e38"})
        Drawing::Parse(text, "test.shape").Paint(30, 30);
}

// Light leaves glowing pictures as they are, also when large pictures before them are split.
TEST(Batch, LightFallsOnAllButWhatShines) {
    Patch white{0, {}, 8, 8};
    Batch batch;
    // Every rectangle starts at 0,0, so the x of its right corners equals its size and identifies
    // the picture later.
    auto add = [&](float size) { batch.AddRect(white, {0, 0, size, size}, {}, {}, Color::White(), {0, 0, 900, 900}); };
    add(10);
    size_t first = batch.Corners().size();
    add(800);
    size_t lamp = batch.Corners().size();
    white.Page = 1;
    add(20);
    // Only the picture of 20 shines: the call covers what was added from lamp up to now, and the
    // one of 30 comes after.
    batch.Shine(lamp);
    add(30);
    // Starts at first and so leaves out the picture of 10. Half of 255 rounds to 128. Cutting the
    // large one inserts corners before the lamp, so the glowing range has to move along with it.
    batch.Light(first, 200, [](Vector2) { return Color{0.5f, 0.5f, 0.5f}; });
    std::map<float, int> brightest; // by the size of the pictures
    for (const Corner& corner : batch.Corners()) {
        int& known = brightest[corner.Position.x];
        known = std::max<int>(known, corner.Red);
    }
    EXPECT_EQ(brightest[10], 255) << "of an earlier picture";
    EXPECT_EQ(brightest[20], 255);
    EXPECT_EQ(brightest[30], 128);
    EXPECT_EQ(brightest[800], 128);
    // Uncut there would be five values of x: 0, 10, 20, 30 and 800. Pieces of 200 add 200, 400 and
    // 600.
    EXPECT_GT(brightest.size(), 6u) << "the large one was cut";
}

TEST(Drawing, SaysWhatIsWrongWithAFile) {
    // The part is what the message has to contain, for example the number of the line, the word
    // that isn't understood or the limit of 4096.
    struct {
        const char *text, *part;
    } cases[] = {{"box red 1 2 3", "1"},         {"\npolygon red 1,2 3,4", "2"}, {"size 0 5", "4096"},
                 {"box blurb 0 0 9 9", "blurb"}, {"size 99999999 1", "4096"},    {"", "no shape"},
                 {"line red 3 5,x 2,2", "x"},    {"box red 0 0 9 9 1 7", "7"}};
    for (auto c : cases) {
        try {
            Drawing::Parse(c.text, "test.shape");
            ADD_FAILURE() << c.text;
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find(c.part), std::string::npos) << error.what();
        }
    }
}

TEST_F(PictureTest, WhatLiesBehindAPopupIsBlurredAndRests) {
    Image& left = Area({0, 0, 100, side}, Unpack(red));
    Area({100, 0, 100, side}, Unpack(blue));
    Image& lens = Area({0, 0, side, side}, Color::White().WithAlpha(0.004f)); // transparent areas aren't drawn
    lens.Material = std::make_shared<Material>(Material{"Blur", {{"_Number", 1.f}, {"_Strength", 1.f}}});
    Area({0, 0, 20, 20}, Unpack(green)); // of the popup

    auto isNear = [](uint32_t pixel, Color expected) {
        Color color = Unpack(pixel);
        return std::abs(color.r - expected.r) + std::abs(color.g - expected.g) + std::abs(color.b - expected.b) < 0.2f;
    };
    // The first round captures red. The second turns the area green, but the lens must keep
    // showing red, while the popup's own green square, added after the lens, stays sharp in both.
    for (Color behind : {Unpack(red), Unpack(green)}) {
        left.Color = behind; // no longer visible once the background is captured
        Pixels picture = Take();
        EXPECT_TRUE(isNear(picture.Row(100)[10], Unpack(red)));
        EXPECT_TRUE(isNear(picture.Row(100)[100], {0.5f, 0, 0.5f, 1}));
        EXPECT_TRUE(isNear(picture.Row(100)[190], Unpack(blue)));
        EXPECT_EQ(picture.Row(10)[10], green);
    }
    lens.SetEnabled(false);
    EXPECT_EQ(Take().Row(100)[98], green);
}

// In a window no frame waits for new pictures. The last complete interface stays until they are there; the world goes on.
TEST_F(PictureTest, AWindowNeverShowsAnInterfaceWithHoles) {
    const HiddenWindow window(side);
    auto interface = [](const Pixels& pixels) { return std::span(pixels.Data).first(side * 100); };
    Image& image = Area({0, -900, 1000, 1000}, Unpack(red)); // the upper half of the window
    SpriteRenderer& ground = Square({0, -5, 0}, Unpack(blue));
    const Pixels before = window.Frame();
    EXPECT_EQ(before.Row(50)[50], red);

    image.Sprite = "sword"; // a million pixels, copied to the graphics card in several frames
    image.Color = Color::White();
    // Changed together with the image: the world has to show it in the very next frame, while the
    // interface still looks as before.
    ground.Color = Unpack(green);
    Pixels now = window.Frame();
    int waited = 0;
    for (; std::ranges::equal(interface(now), interface(before)) && waited < 100; ++waited) {
        EXPECT_EQ(now.Row(150)[100], green);
        now = window.Frame();
    }
    // Fewer frames would mean that one of them waited for the copying. The first frame that
    // differs must already be complete, which the comparison with the finished picture shows.
    EXPECT_GE(waited, 5);
    EXPECT_EQ(now.Data, window.Shown->TakePicture().Data);
}

// Boards in the world move with the camera, also while the rest of the interface waits for a picture.
TEST_F(PictureTest, BoardsInTheWorldDoNotWait) {
    const HiddenWindow window(side);
    auto& board = Object::Create("Board").Add<Canvas>();
    board.Mode = ECanvasMode::World;
    board.Transform().SizeDelta = {4, 4};
    Area({0, 0, 4, 4}, Unpack(red), &board.Owner());
    Image& image = Area({0, -900, 1000, 1000}, Unpack(blue)); // the upper half of the window
    EXPECT_NE(window.Frame().Row(150)[100], red);
    image.Sprite = "sword"; // a million pixels
    // Moves the board from row 100 to row 150 in the same frame in which the image starts to wait.
    board.Owner().SetLocalPosition({0, -5, 0});
    const Pixels now = window.Frame();
    EXPECT_EQ(now.Row(50)[50], blue) << "the picture isn't there yet";
    EXPECT_EQ(now.Row(150)[100], red);
}

// A figure whose animation shows another part for the first time, as a damaged house does, is never incomplete.
TEST_F(PictureTest, PartsThatAnAnimationShowsAreRasterisedAhead) {
    const HiddenWindow window(side);
    auto& view = Object::Create("House").Add<SkeletonView>();
    view.SetData(std::make_shared<SkeletonData>(ParseSkeleton("unit 1\nrim 0\nbone root - 0 0\n"
                                                              "shape whole root #F00 hidden box -2 -2 4 4\n"
                                                              "shape ruin root #0F0 hidden box -2 -2 4 4\n"
                                                              "animation Whole 1\n  whole show 0:1\n"
                                                              "animation Ruin 1\n  ruin show 0:1\n",
                                                              "house")));
    view.Animation().Set(0, "Whole", true);
    EXPECT_EQ(window.Frame().Row(100)[100], red);
    view.Animation().Set(0, "Ruin", true);
    // Applies the new animation at once. Only one frame follows, so the ruin must have been
    // rasterised while it was still hidden.
    view.Update();
    EXPECT_EQ(window.Frame().Row(100)[100], green);
}

// Each frame needs a letter that isn't there yet.
TEST_F(PictureTest, ATextThatIsTypedDoesNotStandStill) {
    const HiddenWindow window(side);
    auto& text = Object::Create("Text", root.Get()).Add<Text>();
    text.Transform().Pin({0, 1}, {}, {side, side});
    text.Size = 17;
    text.Value = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    text.MaxVisibleCharacters = 0;
    Pixels before = window.Frame();
    int changes = 0;
    for (; text.MaxVisibleCharacters < 60; ++text.MaxVisibleCharacters) {
        Pixels now = window.Frame();
        // Finishes all open work before the next letter, so the result doesn't depend on the speed
        // of the threads. An interface that waited for each missing letter would still not change,
        // since the next frame lacks another one.
        RasterQueue::Shared().Help();
        while (!RasterQueue::Shared().IsIdle()) std::this_thread::yield(); // a busy machine may hold up its threads
        changes += now.Data != before.Data;
        before = std::move(now);
    }
    EXPECT_GE(changes, 1);
}
