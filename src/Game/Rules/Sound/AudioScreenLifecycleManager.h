#pragma once
// Preloads the sounds of the screen in front (table "SoundLifecycle") and releases those of the previous one.

#include "Engine/Base/Subscription.h"
#include "Engine/Inject/Hooks.h"
#include "Engine/Scene/Assets.h"
#include "Game/Data/Blueprints/Presentation.h"

namespace Engine {
class AudioClip;
}
namespace Kit {
class ScreenManager;
}

namespace Game {

class AudioScreenLifecycleManager final : public IInitializable {
public:
    AudioScreenLifecycleManager(ScreenManager& screens, const SoundLifecycleBlueprint& table)
        : screens(screens), table(table) {}
    void Initialize() override;

private:
    void CheckToLoadOrUnloadSound(std::string_view screen);

    ScreenManager& screens;
    const SoundLifecycleBlueprint& table;
    std::map<std::string, AssetHandle<AudioClip>> loadedAddresses;
    Subscription screenChanged;
};

} // namespace Game
