/*
 * Drives a warning on the ground through its DangerSign and plays the sounds around it. SetSize
 * picks the shape, StartIndicator starts the warning and the rising sound, and the sign's Struck
 * event plays the landing sound. The shared pointer `heard` keeps a second rising sound out until
 * its owner lands or is disabled.
 */
#include "Game/World/View/EffectViews.h"

#include "Engine/Audio/AudioSource.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

void IndicatorView::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

void IndicatorView::SetSize(float x, float y, bool isCircle, float angle) {
    if (!sign) return;
    sign->Shape = !isCircle ? EDangerShape::Line : angle < 360 ? EDangerShape::Cone : EDangerShape::Ring;
    // Circles pass their diameter: x = 6 gives a reach of 3, and y is ignored.
    sign->Reach = isCircle ? x / 2 : y;
    sign->Width = x;
    sign->Angle = angle;
}

void IndicatorView::Awake() {
    if (!sign) return;
    struck = sign->Struck.Subscribe([this] {
        EndSound();
        if (AudioManager* audio = AudioManager::Instance()) audio->PlaySound("danger_land");
    });
}

void IndicatorView::StartIndicator(float time) {
    if (!sign) return;
    // Quick attacks have a fainter warning: those worth evading stand out.
    constexpr float quick = 0.5f;
    sign->Color.a = time < quick ? 0.45f : 1;
    sign->Warn(time);
    AudioManager* audio = AudioManager::Instance();
    if (!audio || heard) return;
    heard = this;
    audio->PlaySound(Assets::Load<AudioClip>("danger_rise").Result(), 1 / sign->Warning); // the clip lasts one second
}

void HideBulletOnLand::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

} // namespace Game
