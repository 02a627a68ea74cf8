/*
 * Builds ready-made animations from the engine's Tween and Sequence: a number that counts up in a
 * text, a colour fade of a skeleton view and a jump along z. The callbacks hold plain references
 * to the object they change, so it must live as long as its tween runs. Each tween also names that
 * object as its owner.
 */
#include "Game/Screens/Widgets/TweenExtension.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/Text.h"
#include "Game/Rules/Services/CurrenciesHelper.h"

namespace Game {

Sequence DoCounting(Text& text, int from, int to, const CountAnimationParameter& how, std::function<void()> onUpdate) {
    // The format and the callback are kept by value, because the caller's parameters may be gone
    // when the tween writes its next number.
    auto write = [&text, format = how.TextFormat, onUpdate = std::move(onUpdate)](int now) {
        text.Value = Format(format, CurrenciesHelper::NumberFormat(now));
        if (onUpdate) onUpdate();
    };
    Sequence counting = Sequence::Create();
    counting.SetOwner(Ref(text)).SetUnscaled();
    counting.Append(Tween::Value<int>(from, to, how.Duration, write).SetEase(how.Ease));
    return counting.Join(
        Tween::PunchScale(text.Owner(), how.Punch, how.Duration, how.Vibrato, how.Elasticity).SetEase(how.Ease));
}

Tween DOColor(SkeletonView& figure, Color to, float seconds) {
    return Tween::To<Color>([&figure] { return figure.Tint; }, to, seconds,
                            [&figure](Color color) { figure.Tint = color; })
        .SetOwner(Ref(figure))
        .SetTarget(&figure.Owner());
}

Tween DOJumpZ(Object& object, Vector3 to, float power, int jumps, float seconds, bool snapping) {
    const float halves = 2 * static_cast<float>(std::max(jumps, 1)); // up and down
    auto move = [&object, from = object.Position(), to, power, halves, snapping](float way) {
        // With 2 jumps there are 4 halves: at way 0.3, half is 1.2 and share 0.2, so the second
        // half is under way and the height is eased from 0.8. At way 1 the share is 0 and nothing
        // is added to the target's z.
        const float half = way * halves, share = half - std::floor(half);
        const bool isComingBack = static_cast<int>(half) % 2 == 1;
        Vector3 place = from + (to - from) * way;
        place.z = from.z + (to.z - from.z) * Evaluate(Ease::OutQuad, way) +
                  power * Evaluate(Ease::OutQuad, isComingBack ? 1 - share : share);
        if (snapping) place = {std::round(place.x), std::round(place.y), std::round(place.z)};
        object.SetPosition(place);
    };
    return Tween::Float(0, 1, seconds, move).SetOwner(Ref(object)).SetTarget(&object);
}

} // namespace Game
