// Ambient sound and music by the hero's position: the land's tune, birds, wind, a brook nearby.

#include "Engine/Audio/AudioSource.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Render/Country.h"
#include "Engine/Render/Land.h"
#include "Engine/Scene/Assets.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/View/View.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

// Five times a second it finds the hero's land, chooses the music and mixes the land's voices.
// Targets are first set to 0, Listen raises those that can be heard, and then each source moves
// one step towards its target.
class HearLandSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    explicit HearLandSystem(AudioManager& audio) : audio(audio) {}

    void OnUpdate() override {
        wait -= Time().Delta;
        if (wait > 0) return;
        // Set, not added: after a long frame the missed updates are not made up for.
        wait = 0.2f;
        const WorldTransform* hero = world.Find<WorldTransform>(world.SingleOrNone<Present<CharacterTag>>());
        const Vector2 place = hero ? Vector2{hero->Position().x, hero->Position().z} : Vector2();
        // Without a hero or a land the music stays as it is, while the voices fade out.
        const Land* land = hero ? Country::At(place) : nullptr;
        if (land) ChangeMusic(*land, place);
        for (Voice& voice : voices) voice.Volume = 0;
        // Strokes are measured from the land's middle, so Listen gets a relative place;
        // ChangeMusic takes the world position.
        if (land) Listen(*land, place - land->Middle());
        const float step = 0.1f; // per update, five times a second: a fade takes 2 s
        std::erase_if(voices, [&](Voice& voice) {
            // The source was destroyed elsewhere. Listen begins a new one if the sound is still
            // heard.
            if (!voice.Source) return true;
            // The last step is the exact remainder: 0.25 goes to 0.15, 0.05 and then 0, where the
            // source is destroyed. A new voice survives its first pass, because Listen adds only
            // voices with a target above 0.
            voice.Heard += std::clamp(voice.Volume - voice.Heard, -step, step);
            voice.Source->Volume = voice.Heard * audio.SoundVolume();
            if (voice.Heard > 0) return false;
            voice.Source->Owner().Destroy();
            return true;
        });
    }

    void OnDestroy() override {
        for (Voice& voice : voices) {
            if (voice.Source) voice.Source->Owner().Destroy();
        }
        audio.PlayList().RemoveAllContextBGM(); // also that of POIs, runs and boss fights
    }

private:
    static constexpr int RunPriority = BGMPriority::DungeonBgm + 1; // the land's own tune, not the one of all dungeons

    struct Voice {
        Name Sound;
        Ref<AudioSource> Source;
        float Volume = 0, Heard = 0; // target and current volume
    };

    // The tune changes 3 m behind a border, so that it doesn't alternate when the hero walks along it.
    void ChangeMusic(const Land& land, Vector2 place) {
        const Name next = land.Data().Music;
        const int wanted = GameModeManager::IsOpenWorld(world) ? BGMPriority::ZoneBgm : RunPriority;
        // A land without a tune lets the previous one go on.
        if (next.Empty()) return;
        if (next == music) {
            // The same tune is not pushed again; only its priority follows a switch between the
            // open world and a run.
            if (std::exchange(priority, wanted) != wanted) audio.AdjustContextPriority(music.View(), wanted);
            return;
        }
        // The distance is negative inside the land: at -2 the old tune stays, at -4 the new one
        // starts. The very first tune doesn't wait for this.
        if (!music.Empty() && land.Distance(place) > -3) return;
        audio.PushContextBGM(next.View(), wanted, 2);
        // The old tune stays on the playlist at priority 0, below the new one.
        if (!music.Empty()) audio.AdjustContextPriority(music.View(), 0);
        music = next;
        priority = wanted;
    }

    void Listen(const Land& land, Vector2 place) {
        for (const LandPlan::Voice& heard : land.Data().Voices) {
            // A voice without a stroke is heard everywhere in the land. Otherwise it fades with
            // distance: volume 0.8 and reach 20 give 0.6 at a distance of 5.
            const float far = heard.Stroke.empty() ? 0 : land.Data().Distance(heard.Stroke, place);
            const float volume = heard.Volume * Clamp01(1 - far / heard.Reach);
            if (volume <= 0) continue;
            auto known = std::ranges::find(voices, heard.Sound, &Voice::Sound);
            // The iterator must be taken from insert, since the vector may have moved its
            // elements.
            if (known == voices.end()) known = voices.insert(known, {heard.Sound, Begin(heard.Sound)});
            // Several strokes with the same sound share one source, and the loudest counts.
            known->Volume = std::max(known->Volume, volume);
        }
    }

    static AudioSource& Begin(Name sound) {
        auto& source = Object::Create(sound.View()).Add<AudioSource>();
        source.Clip = Assets::Load<AudioClip>(sound.View()).Result();
        source.Loop = true;
        // Starts silent; OnUpdate raises the volume step by step.
        source.Volume = 0;
        source.Play();
        return source;
    }

    AudioManager& audio;
    std::vector<Voice> voices;
    Name music;
    int priority = 0; // of the music
    float wait = 0;
};

} // namespace

void RegisterLandSounds(SystemList& systems) { systems.Add<HearLandSystem>(); }

} // namespace Game
