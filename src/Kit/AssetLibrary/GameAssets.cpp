/*
 * Records which scene holds which loaded asset, one entry per address, scene and release function;
 * the function differs by asset type. ReleaseAsset gives an address up for every scene,
 * UnloadUnusedAssets drops one scene's entries.
 */
#include "Kit/AssetLibrary/GameAssets.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Scene.h"

namespace Kit {

void GameAssets::Keep(std::string_view key, std::string_view scene, std::any handle,
                      void (*release)(std::string_view)) {
    if (scene.empty()) scene = Scene::Active().Name;
    auto [first, last] = assets.equal_range(std::string(key));
    for (auto at = first; at != last; ++at) {
        if (at->second.Scene == scene && at->second.Release == release) {
            // Loading again for the same scene renews the handle and adds no second entry.
            at->second.Handle = std::move(handle);
            return;
        }
    }
    assets.emplace(key, Kept{std::string(scene), std::move(handle), release});
}

void GameAssets::ReleaseAsset(std::string_view key) {
    auto [first, last] = assets.equal_range(std::string(key));
    if (first == last)
        return Log::Warning("[GameAssets] Cannot ReleaseAsset RuntimeKey '{0}': It is not loading or loaded.", key);
    // Must precede the erase, which destroys the stored function pointers.
    for (auto at = first; at != last; ++at) at->second.Release(key);
    assets.erase(first, last);
}

void GameAssets::UnloadUnusedAssets(std::string_view sceneName) {
    // Drops the handles without calling Release.
    std::erase_if(assets, [&](const auto& item) { return item.second.Scene == sceneName; });
}

} // namespace Kit
