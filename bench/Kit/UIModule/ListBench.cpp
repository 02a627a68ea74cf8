// Fast scrolling through a long list binds hundreds of items a second. Presenters cost little compared with filling the
// cells.
#include "Engine/Async/Loop.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Register.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Ratio.h"

using namespace Kit;

namespace {

struct LineView final : TViewMono {
    Ref<Text> txtTitle;
    REFLECT(LineView, txtTitle)

    void Show(int number) { txtTitle->Value = Format("Item {0:0000}", number); }
};
// Calls the same Show as the list filled by hand, so the two sides differ only in the way a cell
// gets to its number.
struct LinePresenter final : BaseUIItemPresenter<LineView, int> {
    void BindData(const int& number) override { View->Show(number); }
};
struct LineListAdapter final : BasicListAdapter<int, LineView, LinePresenter> {};

// Holds both lists on one canvas. The pointers don't own them: each list is a component of an
// object created in Make.
struct Lists {
    Loop loop;
    Container project;
    Engine::Scene scene{"Bench"};
    LineListAdapter* adapter;
    RecycledList* plain;

    Lists() {
        RegisterInterface();
        scene.MakeActive();
        Object& canvas = Object::Create("Canvas").Add<Canvas>().Owner();
        // Each item's value equals its index, so both lists write the same text for the same
        // position.
        std::vector<int> numbers(10000);
        for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = static_cast<int>(i);
        adapter = &Make<LineListAdapter>(canvas);
        adapter->InitItemAdapter(numbers, project);
        plain = &Make<RecycledList>(canvas);
        // This list has no adapter, so it gets its cell template and the function that fills a
        // cell directly.
        plain->Template = MakeCellTemplate(*plain, "LineView", ClassOf<LineView>());
        plain->Show(10000, [](ListCell& cell) { cell.Get<LineView>()->Show(cell.Index); });
    }
    // Both lists are built here with the same size of 1000 by 1000, so that neither has more cells
    // to fill than the other.
    template<class T> T& Make(Object& canvas) {
        Object& object = Object::Create("list", &canvas);
        T& list = object.Add<T>();
        object.Require<RectTransform>().Pin({0, 1}, {}, {1000, 1000});
        Styled::Dress(object, "");
        return list;
    }
    // Jumps by three items at a time, from 0 to 9,999, which makes 3,334 calls. Every call moves
    // the list, so cells have to be bound again all the time.
    static void Scroll(RecycledList& list) {
        for (int index = 0; index < 10000; index += 3) list.ScrollTo(index);
    }
};

} // namespace

// Both sides run the same Scroll, as the adapter is itself a RecycledList. Presenters may add up
// to half of the time that plain filling takes.
RATIO("Scroll through 10,000 items with presenters, against filling the cells by hand", 1.5, [] {
    auto lists = std::make_shared<Lists>();
    return Ratio{[lists] { Lists::Scroll(*lists->adapter); }, [lists] { Lists::Scroll(*lists->plain); }};
});
