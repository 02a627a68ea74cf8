// Virtualised lists: scrolling doesn't depend on the length of the list.
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/RecycledList.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Text.h"
#include "Ratio.h"

using namespace Engine;

namespace {

struct Screen {
    Scene scene{"Bench"};
    Object* canvas;
    Screen() {
        scene.MakeActive();
        canvas = &Object::Create("Root").Add<Canvas>().Owner();
    }
    static void Frame() {
        Scene::Update(0.016f);
        Interface::Layout();
        Interface::Draw();
        Scene::EndFrame();
    }
};

RecycledList& MakeList(Object& canvas, int count) {
    auto& rect = Styled::Box(canvas, "list");
    auto& list = rect.Owner().Add<RecycledList>();
    Styled::Dress(rect.Owner(), "");
    Object& cell = Styled::Area(rect.Owner(), "cell", {}).Owner();
    cell.Get<RectTransform>()->Pin({0, 1}, {}, {1000, 120});
    Styled::Label(cell, "text", "");
    list.Template = cell;
    list.Show(count, [](ListCell& cell) { cell.Get<Text>()->Value = std::to_string(cell.Index % 100); });
    Screen::Frame();
    return list;
}

// A hundred steps through the whole list, or through the part of it that is as long as the short list.
std::function<void()> Scroll(int count) {
    auto screen = std::make_shared<Screen>();
    auto* list = &MakeList(*screen->canvas, count);
    screen->canvas->SetActive(false); // the other list must not be laid out and drawn
    return [screen, list] {
        screen->canvas->SetActive(true);
        for (int i = 0; i < 100; ++i) {
            list->SetPosition({0, 95.f * i});
            Screen::Frame();
        }
        screen->canvas->SetActive(false);
    };
}

} // namespace

RATIO("Scroll a list of 10,000 rows, against 100 rows", 1.2, [] { return Ratio{Scroll(10000), Scroll(100)}; });
