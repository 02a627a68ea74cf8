#pragma once
// Two scenes and some views in temporary files.

#include "Engine/Scene/SceneManager.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"
#include "Support/Screens.h"

namespace Kit {

struct ScenesTest : ScreensTest {
    ScenesTest();
    // Into the folder that stands for the game's assets.
    void AddAsset(std::string_view name, std::string_view text) const;
};

} // namespace Kit
