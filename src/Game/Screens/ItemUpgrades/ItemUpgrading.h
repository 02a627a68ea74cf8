#pragma once
// Overlay that animates an item upgrade: waiting, then success or failure.
//
//     upgrading->ShowPending(before);                                 // until the result is known
//     co_await upgrading->PlayResult(before, after, isBetter, true);  // Cancelled when the page is left

#include "Engine/Animation/Tween.h"
#include "Game/Screens/InventoryScreens/ItemCard.h"

namespace Game {

class ItemUpgradingView final : public TViewMono {
public:
    Ref<Object> successImage, failedImage, shine, itemCardRoot;
    float itemCardScale = 1.35f, itemCardUpgradeScaleMultiplier = 1.25f; // at rest; factor at the end of growing
    float itemCardScaleUpDuration = 2.3f, transitionDelay = 0.05f, autoHideDelay = 1.1f; // seconds
    float itemCardShakeStrength = 13, itemCardShakeDuration = 0.32f;
    float failedResultSlideDistance = 32, failedResultSlideDuration = 0.55f;
    REFLECT(ItemUpgradingView, successImage, failedImage, shine, itemCardRoot, itemCardScale,
            itemCardUpgradeScaleMultiplier, itemCardScaleUpDuration, transitionDelay, autoHideDelay,
            itemCardShakeStrength, itemCardShakeDuration, failedResultSlideDistance, failedResultSlideDuration)
};

class ItemUpgradingPresenter final : public BaseUIItemPresenter<ItemUpgradingView> {
public:
    ItemUpgradingPresenter(ItemService& items, const SynergyBlueprint& synergies)
        : items(items), synergies(synergies) {}

    void BindData() override {}
    void Dispose() override; // cancels a running animation
    void ShowPending(const std::shared_ptr<Item>& item);
    Task<> PlayResult(std::shared_ptr<Item> before, std::shared_ptr<Item> after, bool isSuccess, bool isStar);

protected:
    void OnViewReady() override;

private:
    void Begin(const std::shared_ptr<Item>& before, float scale);
    void End();
    Sequence Grow();
    Tween Tremble(float strength, float seconds, int times);
    Sequence Bounce(Object& object, float factor, float up, float down) const; // from the current scale and back
    void ShowItem(BaseItemCardView& card, const std::shared_ptr<Item>& item) const;
    float FullScale() const { return View->itemCardScale * std::max(1.f, View->itemCardUpgradeScaleMultiplier); }

    ItemService& items;
    const SynergyBlueprint& synergies;
    Ref<BaseItemCardView> beforeCard, afterCard;
    Vector2 failedPlace;
    bool isGrown = false;
    Sequence playing;
    Tween trembling;
    CancelSource shown;
};

} // namespace Game
