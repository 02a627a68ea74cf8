/*
 * Plays a sound and dust at each "step" event of the animation, both chosen by the name of the
 * ground under the owner. The subscription is made in OnEnable and dropped in OnDisable.
 */
#include "Game/World/View/Footsteps.h"

#include "Engine/Base/Random.h"
#include "Engine/Render/Country.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Assets.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

void Footsteps::OnEnable() {
    if (!skeletonAnimation) return;
    steps = skeletonAnimation->Animation().Happened.Subscribe([this](TrackEntry&, const std::string& what) {
        if (what == "step") Step();
    });
}

void Footsteps::Step() const {
    const Vector3 place = Owner().Position();
    const Name ground = Country::FootingAt({place.x, place.z});
    // Ground without a name gives neither sound nor dust.
    if (ground.Empty()) return;
    if (AudioManager* audio = AudioManager::Instance())
        audio->PlaySound(Assets::Load<AudioClip>(Format("step_{0}", ground)).Result(),
                         Random::Shared().NextFloat(0.94f, 1.06f));
    // Dust is optional: with an inactive trail, or no child named like the ground, only the sound
    // plays.
    Object* stirred = trailObject && trailObject->IsActive() ? trailObject->Find(ground.View()) : nullptr;
    if (stirred) stirred->Require<Particles>().Play();
}

} // namespace Game
