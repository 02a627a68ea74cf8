/*
 * Keeps page dots and optional buttons in step with a snapping list. Follow subscribes and builds
 * the dots; changes of count go through Init, and ended scrolls through OnSnappingEnd, which asks
 * the list for its page instead of storing one.
 */
#include "Game/Screens/Widgets/PaggingController.h"

namespace Game {

void PaggingController::Follow(RecycledList& pages) {
    list = &pages;
    // Following another list first drops the handlers of the previous one.
    subscriptions.Clear();
    subscriptions += pages.OnCountChanged.Subscribe([this](int, int count) { Init(count); });
    subscriptions += pages.OnSnapped.Subscribe([this](int) { OnSnappingEnd(); });
    if (btnNext) subscriptions += btnNext->OnClick.Subscribe([this] { ScrollToNextItem(1); });
    if (btnPrev) subscriptions += btnPrev->OnClick.Subscribe([this] { ScrollToNextItem(-1); });
    Init(pages.Count());
}

void PaggingController::Init(int count) {
    while (static_cast<int>(dotList.size()) < count) dotList.emplace_back(dot->Copy(Content).Get<Image>());
    // Surplus dots are hidden and kept for reuse: with 5 dots and 3 pages, 0 to 2 show. A single
    // page shows none.
    for (int i = 0; i < static_cast<int>(dotList.size()); ++i) dotList[i]->Owner().SetActive(i < count && count > 1);
    OnSnappingEnd();
}

void PaggingController::OnSnappingEnd() {
    const int page = list ? std::max(list->NearestToMiddle(), 0) : 0, count = list ? list->Count() : 0;
    for (int i = 0; i < static_cast<int>(dotList.size()); ++i) {
        dotList[i]->Color = i == page ? ColorOn : ColorOff;
        if (const Name picture = i == page ? DotOn : DotOff; !picture.Empty()) dotList[i]->Sprite = picture;
    }
    if (btnPrev) btnPrev->Owner().SetActive(isUseNavigationButton && page > 0);
    if (btnNext) btnNext->Owner().SetActive(isUseNavigationButton && page < count - 1);
}

void PaggingController::ScrollToNextItem(int direction) {
    if (!list || list->Count() == 0) return;
    // Clamped, so a step back from page 0 stays at 0.
    const int next = std::clamp(list->NearestToMiddle() + direction, 0, list->Count() - 1);
    // The controller may be gone when the scroll ends, hence the Ref.
    list->SmoothScrollTo(next, 0.3f, 0.5f, 0.5f, [self = Ref(this)] {
        if (self) self->OnSnappingEnd();
    });
}

} // namespace Game
