// Loaded assets stay until their scene is left; failed loads can be repeated.

#include "Kit/AssetLibrary/GameAssets.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Scene.h"

#include <gtest/gtest.h>

namespace Kit {

// Follows loaded assets by the scenes that hold them, with a counting loader that can be made to
// fail. "calm" is loaded for the active Menu and again for the Arena, yet the loader runs just
// once for it. It can be released when neither scene holds it any more.
TEST(GameAssets, KeepsThingsForTheirScene) {
    struct Tune {
        int Number;
    };
    int loads = 0;
    bool isThere = true;
    Assets::SetLoader<Tune>([&](const std::string&) -> std::shared_ptr<Tune> {
        if (!isThere) throw Error("it is still being written");
        return std::make_shared<Tune>(++loads);
    });
    Log::Capture log;
    GameAssets assets;
    Engine::Scene menu("Menu");
    menu.MakeActive();
    assets.LoadAssetAsync<Tune>("calm");
    assets.PreloadAsync<Tune>("Arena", {"calm", "wild"});
    EXPECT_EQ(loads, 2);

    assets.UnloadUnusedAssets("Menu");
    assets.UnloadUnusedAssets("Nowhere");
    EXPECT_EQ(Assets::ReleaseUnused(), 0u); // the arena needs both
    assets.UnloadUnusedAssets("Arena");
    EXPECT_EQ(Assets::ReleaseUnused(), 2u);

    isThere = false;
    EXPECT_FALSE(assets.LoadAssetAsync<Tune>("new").Succeeded());
    isThere = true;
    // The loader would succeed by now, but the failed load is remembered under its key.
    // ReleaseAsset forgets it, and the next request loads anew.
    EXPECT_FALSE(assets.LoadAssetAsync<Tune>("new").Succeeded()); // told once, not in every frame
    assets.ReleaseAsset("new");
    EXPECT_TRUE(assets.LoadAssetAsync<Tune>("new").Succeeded());
    // This release ends a successful load and is silent; the next one finds nothing under the key
    // and warns.
    assets.ReleaseAsset("new");
    EXPECT_EQ(log.Count(Log::Level::Warning), 0u);
    assets.ReleaseAsset("new");
    EXPECT_TRUE(log.Contains("[GameAssets] Cannot ReleaseAsset RuntimeKey 'new': It is not loading or loaded."));
}

} // namespace Kit
