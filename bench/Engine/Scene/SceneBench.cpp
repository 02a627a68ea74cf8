// Instantiating a screen, and frames of a scene with many idle objects.

#include "Engine/Base/Name.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"
#include "Ratio.h"

using namespace Engine;

namespace {

// As large as the components of real controls.
struct Place : Component {
    Vector2 AnchorMin, AnchorMax, Pivot, Position, Size;
    REFLECT(Place, AnchorMin, AnchorMax, Pivot, Position, Size)
};
struct Paint : Component {
    Color Tint;
    bool Touchable = true, KeepAspect = false, Sliced = false;
    Name Sprite;
    Vector4 Border;
    float Radius = 0, Fill = 1;
    // Whoever adds a `Paint` also gets a `Place`, which is why `BuildByHand` can use
    // `Get<Place>()` without adding one or testing for null.
    void OnAdded() override { Owner().Require<Place>(); }
    REFLECT(Paint, Tint, Touchable, KeepAspect, Sliced, Sprite, Border, Radius, Fill)
};
struct Words : Component {
    std::string Value;
    float Size = 36;
    Color Tint;
    Name Font;
    Ref<Paint> Back;
    void OnAdded() override { Owner().Require<Place>(); }
    REFLECT(Words, Value, Size, Tint, Font, Back)
};

// Builds the same tree as the template text below, with the same values; a change to one needs the
// same change in the other, or the two sides no longer do equal work.
Object& BuildByHand() {
    Object& screen = Object::Create("Screen");
    // Switched off while it grows and on again at the end, so the objects become active together,
    // with their values set.
    screen.SetActive(false);
    for (int i = 0; i < 50; ++i) {
        Object& panel = Object::Create("panel", &screen);
        auto& paint = panel.Add<Paint>();
        paint.Radius = 8;
        paint.Sprite = "button";
        panel.Get<Place>()->Size = {100, 50};
        auto& words = Object::Create("label", &panel).Add<Words>();
        words.Value = "Buy it now, please";
        words.Size = 40;
    }
    screen.SetActive(true);
    return screen;
}

// Both sides end with this, so that no run leaves its screen behind to slow down the next. The
// destruction is therefore part of both times.
void Close(Object& screen) {
    screen.DestroyNow();
    Scene::EndFrame();
}

RATIO("Open a screen of 100 controls from its template, against building it by hand", 3, [] {
    // The components have to be registered before the text is parsed, since it refers to them by
    // name.
    RegisterComponents<Place, Paint, Words>();
    std::string text = "Screen\n";
    // The indentation makes the tree: a panel is a child of the screen and a label a child of its
    // panel. Fifty pairs make the 100 controls.
    for (int i = 0; i < 50; ++i) {
        text += "    panel  Paint radius=8 sprite=button  Place size=100,50\n        label  Words value=\"Buy it now, "
                "please\" size=40\n";
    }
    auto screen = Template::Parse(text, "Screen");
    return Ratio{[=] { Close(screen->Instantiate()); }, [] { Close(BuildByHand()); }};
});

// Overrides `Update`, unlike `Place`, so these are the only components of the scene with something
// to do in a frame.
struct Busy : Component {
    float Angle = 0;
    void Update() override { Angle += Scene::Delta(); }
};

RATIO("A frame of 1,000 moving components among 10,000 quiet ones, against 1,000 plain calls", 5, [] {
    auto scene = std::make_shared<Scene>("Bench");
    scene->MakeActive();
    auto angles = std::make_shared<std::vector<std::function<void()>>>();
    auto sum = std::make_shared<float>();
    for (int i = 0; i < 1000; ++i) {
        Object::Create("Busy").Add<Busy>();
        // Ten quiet objects follow each busy one, so the 1,000 that move are scattered among
        // 10,000 others and not next to each other.
        for (int k = 0; k < 10; ++k) Object::Create("Quiet").Add<Place>();
        angles->push_back([sum] { *sum += 0.1f; });
    }
    // The update is static and works on the active scene; the lambda captures `scene` only to keep
    // it alive.
    return Ratio{[scene] { Scene::Update(0.1f); },
                 [=] {
                     for (auto& call : *angles) call();
                     Bench::Use(*sum);
                 }};
});

} // namespace
