#pragma once
// What exists only while its scene is loaded. The scene's file names the installer:
//
//     Canvas  Canvas  RootUICanvas  MainSceneInstaller
//
// A module that has things of the play scene offers `InstallXScene(Container& scene)`, and its line in CMakeLists.txt says
// SCENE.

#include "Kit/UIModule/SceneInstaller.h"

namespace Game {

// The scene in which the hero lives: the world, its factories, everything that acts in it.
class MainSceneInstaller : public BaseSceneInstaller {
public:
    REFLECT_DERIVED(MainSceneInstaller, BaseSceneInstaller)
    void InstallBindings(Container& scene) override;

protected:
    // What starts the world. The opening story starts it in its own way.
    virtual void BindWayfarController(Container& scene);
};

// The scene of the opening story.
class MainStoryFTUEInstaller final : public MainSceneInstaller {
public:
    REFLECT_DERIVED(MainStoryFTUEInstaller, MainSceneInstaller)

protected:
    void BindWayfarController(Container& scene) override;
};

// What every scene has in which the world plays.
void InstallMainScene(Container& scene);

void InstallSceneInstallers();

} // namespace Game
