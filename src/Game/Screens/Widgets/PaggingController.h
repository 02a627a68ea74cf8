#pragma once
// One dot for each page of a list that snaps, the present one lit; with buttons to its neighbours where the template has
// them.
//
//     View->pages->Follow(*View->abilityList);

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/RecycledList.h"

namespace Game {

class PaggingController final : public Component {
public:
    Ref<Object> Content, dot; // where they stand, and what they are copied from
    Name DotOn, DotOff;       // pictures; none keeps that of the dot
    Color ColorOn{1, 0.82f, 0.4f, 1}, ColorOff{0.36f, 0.42f, 0.56f, 1};
    bool isUseNavigationButton = false;
    Ref<Button> btnNext, btnPrev;
    REFLECT(PaggingController, Content, dot, DotOn, DotOff, ColorOn, ColorOff, isUseNavigationButton, btnNext, btnPrev)

    void Follow(RecycledList& pages); // from now on

private:
    void Init(int count);
    void OnSnappingEnd();
    void ScrollToNextItem(int direction);

    Ref<RecycledList> list;
    std::vector<Ref<Image>> dotList;
    Subscriptions subscriptions;
};

} // namespace Game
