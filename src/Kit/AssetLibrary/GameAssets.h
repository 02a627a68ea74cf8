#pragma once
// Asset cache by scene: loaded assets stay in memory until their scene is left.
//
//     assets.PreloadAsync<Template>("1.MainScene", {"ShopView", "BagView"});     // opens without a hitch later
//     auto clip = assets.LoadAssetAsync<AudioClip>("menu_music").Result();       // for the scene that is active
//     assets.UnloadUnusedAssets("0.LoadingScene");                               // the scene director does it
//
// Releasing an asset only ends this cache's hold on it: music that still plays and screens that are still open keep
// what they use. Assets that have another owner only need Engine/Scene/Assets.h.

#include "Engine/Scene/Assets.h"

#include <any>

namespace Kit {

class GameAssets {
public:
    // Without `targetScene`, for the active scene. A failed load is not repeated until the asset is released.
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
    // All assets that `assets/addresses.txt` lists under this label.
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

    std::unordered_multimap<std::string, Kept> assets; // by address
};

} // namespace Kit
