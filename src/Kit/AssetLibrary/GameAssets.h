#pragma once
// What a scene has loaded stays at hand until the scene is left, even if nobody shows it at the moment.
//
//     assets.PreloadAsync<Template>("1.MainScene", {"ShopView", "BagView"});     // opens without a hitch later
//     auto clip = assets.LoadAssetAsync<AudioClip>("menu_music").Result();       // for the scene that is active
//     assets.UnloadUnusedAssets("0.LoadingScene");                               // the scene director does it
//
// Giving something back only means that this service no longer holds it: music that still plays, and screens that are
// still open, keep what they use. For things that somebody holds anyway Engine/Scene/Assets.h is enough.

#include "Engine/Scene/Assets.h"

#include <any>

namespace Kit {

class GameAssets {
public:
    // Without a scene, for the active one. What fails stays failed until it is released; then it can be tried again.
    template<class T> AssetHandle<T> LoadAssetAsync(std::string_view key, std::string_view targetScene = {}) {
        AssetHandle<T> handle = Assets::Load<T>(key);
        Keep(key, targetScene, handle, &Assets::Release<T>);
        return handle;
    }
    template<class T>
    std::vector<AssetHandle<T>> PreloadAsync(std::string_view targetScene, const std::vector<std::string>& keys) {
        std::vector<AssetHandle<T>> handles;
        for (const std::string& key : keys) handles.push_back(LoadAssetAsync<T>(key, targetScene));
        return handles;
    }
    // All that `assets/addresses.txt` lists under that name.
    template<class T> std::vector<AssetHandle<T>> LoadAssetsByLabelAsync(std::string_view label) {
        return PreloadAsync<T>({}, Assets::AddressesOf(label));
    }

    void ReleaseAsset(std::string_view key);
    void UnloadUnusedAssets(std::string_view sceneName);

private:
    struct Kept {
        std::string Scene;
        std::any Handle;
        void (*Release)(std::string_view key);
    };
    void Keep(std::string_view key, std::string_view scene, std::any handle, void (*release)(std::string_view));

    std::unordered_multimap<std::string, Kept> assets; // by their keys
};

} // namespace Kit
