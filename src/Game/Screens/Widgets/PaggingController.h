#pragma once
// Page indicator: one dot for each page of a snapping list, with optional next and previous buttons.
//
//     View->pages->Follow(*View->abilityList);

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/RecycledList.h"

namespace Game {

class PaggingController final : public Component {
public:
    Ref<Object> Content, dot; // parent of the dots, template of a dot
    Name DotOn, DotOff;       // sprites; empty: the dot's own one
    Color ColorOn{1, 0.82f, 0.4f, 1}, ColorOff{0.36f, 0.42f, 0.56f, 1};
    bool isUseNavigationButton = false;
    Ref<Button> btnNext, btnPrev;
    REFLECT(PaggingController, Content, dot, DotOn, DotOff, ColorOn, ColorOff, isUseNavigationButton, btnNext, btnPrev)

    void Follow(RecycledList& pages); // starts following the list

private:
    void Init(int count);
    void OnSnappingEnd();
    void ScrollToNextItem(int direction);

    Ref<RecycledList> list;
    std::vector<Ref<Image>> dotList;
    Subscriptions subscriptions;
};

} // namespace Game
