/*
 * Renders a clip's score once on another thread, while callers poll for the samples without
 * blocking.
 */
#include "Engine/Audio/AudioClip.h"

namespace Engine {

AudioClip::AudioClip(std::string name, Score notes)
    : Name(std::move(name)), Length(notes.Length()), score(std::move(notes)) {}

void AudioClip::Prepare() const {
    std::call_once(begun, [this] {
        samples = std::async(std::launch::async, [this] { return Render(score); }).share();
        preparing = true;
    });
}

const std::vector<int16_t>* AudioClip::Samples() const {
    // The flag is tested first because the future has no state before Prepare.
    if (!preparing || samples.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return nullptr;
    return &samples.get();
}

} // namespace Engine
