/*
 * Places short-lived effect objects at a figure and runs its death effect. Spray and PopFigure
 * both create their objects through ShowEffect, which also sets the time after which they are
 * destroyed. PopFigure first animates the figure itself and hands over to the particles when that
 * tween completes.
 */
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Template.h"

namespace Foundation {

float HeightOf(SkeletonView& figure) {
    return figure.Data().Body.Bottom() * std::abs(figure.Scale.y) * figure.Owner().Scale().y;
}

Vector3 MiddleOf(SkeletonView& figure) {
    // Half the height, stretched for the camera angle: for a figure of 2 m this is 2 * 0.5 *
    // 1.4142, about 1.41 m above its position.
    return figure.Owner().Position() + Vector3{0, HeightOf(figure) * 0.5f * Upright, 0};
}

Object& ShowEffect(std::string_view address, Vector3 place, float seconds, Object* parent) {
    Object& object = Instantiate(address, parent);
    object.SetActive(false); // activated after it is placed, so that particles start at the right position
    // With a parent, the template's own local position is kept as an extra offset; without one it
    // is replaced.
    parent ? object.SetLocalPosition(place + object.LocalPosition()) : object.SetPosition(place);
    object.SetActive(true);
    if (seconds > 0) Tween::Timer(seconds).SetOwner(Ref(object)).OnComplete([&object] { object.Destroy(); });
    return object;
}

Object& Spray(std::string_view address, Vector3 place, Vector3 away) {
    Object& object = ShowEffect(address, place, 1);
    for (Particles* sparks : object.GetAllInChildren<Particles>(true)) {
        sparks->Direction = Normalize(Vector3{away.x, 0.9f, away.z});
        // ShowEffect has already activated the object, so the particles are restarted to use the
        // new direction.
        sparks->Stop(true);
        sparks->Play();
    }
    return object;
}

void PopFigure(SkeletonView& figure, std::function<void()> gone) {
    const Vector2 size = figure.Scale;
    // Measured before the tween, because HeightOf depends on the scale that the tween changes.
    const Vector3 middle = MiddleOf(figure);
    figure.Flash = Color::White();
    Tween::Float(1, 1.22f, 0.07f,
                 [&figure, size](float value) {
                     // The width grows to 1.22 while the height ends at 1.22 * 0.78, about 0.95 of
                     // its size.
                     figure.Scale = size * Vector2{value, value * (2 - value)};
                 })
        .SetOwner(Ref(figure.Owner()))
        .OnComplete([&figure, size, middle, gone = std::move(gone)] {
            figure.Scale = size;
            figure.Flash.a = 0;
            Object& pop = ShowEffect("Fx_Pop", middle, 1.4f);
            if (Object* pieces = pop.Find("pieces"))
                pieces->Require<Particles>().Colors = figure.Data().MainColors(figure.Skin);
            gone();
        });
}

} // namespace Foundation
