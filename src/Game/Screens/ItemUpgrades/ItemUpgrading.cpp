/*
 * Plays the animation of an item upgrade with two cards, one for the item before and one for
 * after. ShowPending grows the first card and lets it tremble while the outcome is open.
 * PlayResult takes over from there, or starts from a hidden view, then swaps the cards or shrinks
 * the first one again, and hides the view after a delay. Both start with Begin, which resets what
 * an interrupted run has left. `playing` holds the main sequence, `trembling` the endless shake
 * and `shown` the token of the current run.
 */
#include "Game/Screens/ItemUpgrades/ItemUpgrading.h"

#include "Engine/Async/Loop.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/RectTransform.h"
#include "Game/Rules/Sound/GameSoundServices.h"

namespace Game {

namespace {

void SetScale(Object& object, float scale) { object.SetLocalScale({scale, scale, 1}); }
Tween ScaleTo(Object& object, float scale, float seconds) { return Tween::Scale(object, {scale, scale, 1}, seconds); }
// The tween holds a bare pointer to the group, so the object must live as long as the tween runs.
Tween FadeIn(Object& object, float seconds) {
    auto* group = &object.Require<CanvasGroup>();
    return Tween::Float(0, 1, seconds, [group](float alpha) { group->Alpha = alpha; });
}

} // namespace

void ItemUpgradingPresenter::OnViewReady() {
    for (auto* card : {&beforeCard, &afterCard}) {
        *card = Instantiate<BaseItemCardView>("BaseItemCardView", View->itemCardRoot);
        auto& rect = (*card)->Owner().Require<RectTransform>();
        rect.Pin({0.5f, 0.5f}, {}, rect.Size());
        (*card)->selectButton->SetEnabled(false);
    }
    // The failure text slides away from here in PlayResult; Begin needs the place to put it back.
    failedPlace = View->failedImage->Require<RectTransform>().AnchoredPosition;
    View->Owner().SetActive(false);
}

void ItemUpgradingPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    shown = {};
    if (View) End();
}

void ItemUpgradingPresenter::End() {
    // The shake loops endlessly outside of `playing`, so it has to be killed separately.
    playing.Kill();
    trembling.Kill();
    View->Owner().SetActive(false);
}

void ItemUpgradingPresenter::ShowItem(BaseItemCardView& card, const std::shared_ptr<Item>& item) const {
    BaseCardItemModel model;
    model.item = item;
    model.skipItemShape = true;
    model.useCachedPower = true; // equipped items get their power from the world, which doesn't know this copy
    SetupCard(card, model, items, synergies);
}

// Resets the layout and shows the item before the upgrade.
void ItemUpgradingPresenter::Begin(const std::shared_ptr<Item>& before, float scale) {
    // Tweens still running would overwrite the positions and scales set below.
    playing.Kill();
    trembling.Kill();
    View->Owner().SetActive(true);
    View->successImage->SetActive(false);
    View->failedImage->SetActive(false);
    View->failedImage->Require<RectTransform>().AnchoredPosition = failedPlace;
    SetScale(*View->shine, 1);
    ShowItem(*beforeCard, before);
    beforeCard->Owner().SetActive(true);
    beforeCard->Owner().Require<RectTransform>().AnchoredPosition = {};
    SetScale(beforeCard->Owner(), scale);
    afterCard->Owner().SetActive(false);
}

Tween ItemUpgradingPresenter::Tremble(float strength, float seconds, int times) {
    // Moves the card around the centre, where Begin puts it, and mostly sideways: a strength of 10
    // gives 2 vertically.
    auto* rect = beforeCard->Owner().Get<RectTransform>();
    return Tween::Shake(
        {strength, 0.2f * strength, 0}, seconds,
        [rect](Vector3 way) {
            rect->AnchoredPosition = {way.x, way.y};
        },
        times, 60, false);
}

Sequence ItemUpgradingPresenter::Grow() {
    // Growing takes only the share of the full duration that is still left. If the way from 1 to
    // 1.5 takes 0.8 s, a card already at 1.25 needs 0.4 s. The lower bounds prevent a division by
    // zero and a tween without duration.
    const float now = beforeCard->Owner().LocalScale().x, room = std::max(0.001f, FullScale() - View->itemCardScale);
    const float left = std::max(0.05f, Clamp01((FullScale() - now) / room) * View->itemCardScaleUpDuration);
    // Eight shakes per second, but at least 12, so the rate matters only above 1.5 s.
    const int times = std::max(12, static_cast<int>(std::ceil(8 * left)));
    Sequence grow = Sequence::Create();
    grow.Append(ScaleTo(beforeCard->Owner(), FullScale(), left))
        .Join(Tremble(View->itemCardShakeStrength, left, times));
    return grow;
}

Sequence ItemUpgradingPresenter::Bounce(Object& object, float factor, float up, float down) const {
    // The after card rests at full scale, other objects at 1. With a full scale of 1.5, a factor
    // of 1.06 peaks at 1.59 and returns to 1.5.
    const float scale = &object == &afterCard->Owner() ? FullScale() : 1;
    Sequence bounce = Sequence::Create();
    bounce.Append(ScaleTo(object, scale * factor, up)).Append(ScaleTo(object, scale, down).SetEase(Ease::OutBack));
    return bounce;
}

void ItemUpgradingPresenter::ShowPending(const std::shared_ptr<Item>& item) {
    shown = {};
    isGrown = false;
    Begin(item, View->itemCardScale);
    playing = Sequence::Create();
    playing.SetUnscaled().SetOwner(View);
    playing.Append(Grow()).AppendCallback([this] {
        // Set only once the card has its full size, so that PlayResult knows whether it still has
        // to grow. The weaker shake then fills the time until the result.
        isGrown = true;
        trembling = Tremble(0.6f * View->itemCardShakeStrength, View->itemCardShakeDuration, 8);
        trembling.SetLoops(-1).SetUnscaled().SetOwner(View);
    });
}

Task<> ItemUpgradingPresenter::PlayResult(std::shared_ptr<Item> before, std::shared_ptr<Item> after, bool isSuccess,
                                          bool isStar) {
    // Has to be read before Begin, which activates the view and sets the scale anew. If the view
    // is already visible, the card goes on from its present size instead of jumping back.
    const bool isPending = View->Owner().IsSetActive(), hasGrown = isPending && isGrown;
    const float scale = isPending ? beforeCard->Owner().LocalScale().x : View->itemCardScale;
    // Each run gets its own token, so that an older run still waiting is told apart from this one.
    shown = {};
    const CancelToken token = shown.Token();
    Begin(before, scale);
    ShowItem(*afterCard, after);

    Object &card = beforeCard->Owner(), &better = afterCard->Owner();
    Object& words = isSuccess ? *View->successImage : *View->failedImage;
    playing = Sequence::Create();
    playing.SetUnscaled().SetOwner(View);
    if (!isPending) playing.Append(FadeIn(View->Owner(), 0.12f));
    // Grow measures the scale that Begin has just set, so an interrupted growth is completed, not
    // repeated.
    if (!hasGrown) playing.Append(Grow());
    playing.AppendInterval(View->transitionDelay);
    if (isSuccess) {
        // The swap is a step of the sequence, so the old card stays visible through the growth and
        // the delay.
        playing.AppendCallback([this, &card, &better] {
            card.SetActive(false);
            better.SetActive(true);
            SetScale(better, FullScale());
        });
    } else {
        playing.Append(ScaleTo(card, View->itemCardScale, 0.2f).SetEase(Ease::OutBack));
    }
    const char* sound = !isSuccess ? "tea_lost" : isStar ? "star_won" : "tea_won";
    playing.AppendCallback([&words, sound] {
        words.SetActive(true);
        PlayEffect(sound);
    });
    if (isSuccess) {
        // Joined tweens start together with the one appended last, so words, card and stars move
        // at the same time.
        playing.Append(FadeIn(words, 0.12f)).Join(Bounce(words, 1.16f, 0.13f, 0.18f));
        playing.Join(Bounce(better, 1.06f, 0.12f, 0.16f));
        if (isStar) playing.Join(Bounce(afterCard->starController->Owner(), 1.25f, 0.08f, 0.12f));
    } else {
        auto* rect = words.Get<RectTransform>();
        playing.Append(FadeIn(words, 0.16f))
            .Join(Tween::Value(failedPlace, failedPlace - Vector2{0, View->failedResultSlideDistance},
                               View->failedResultSlideDuration,
                               [rect](Vector2 place) { rect->AnchoredPosition = place; }));
    }
    // Two yoyo loops of 0.22 s take the shine to 1.12 and back to the 1 set by Begin, for either
    // outcome.
    playing.Join(ScaleTo(*View->shine, 1.12f, 0.22f).SetLoops(2, ELoop::Yoyo).SetEase(Ease::InOutSine));
    co_await playing.Wait(token);
    co_await DelayReal(View->autoHideDelay, token);
    End();
}

} // namespace Game
