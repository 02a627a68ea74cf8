#pragma once
// Installers of scenes: services that live as long as their scene. The scene's file names the installer:
//
//     Canvas  Canvas  RootUICanvas  MainSceneInstaller
//
// A module with services of the play scene defines `InstallXScene(Container& scene)`, and its line in CMakeLists.txt
// says SCENE.

#include "Kit/UIModule/SceneInstaller.h"

namespace Game {

// Scene of the open world: the world, its factories, and everything that acts in it.
class MainSceneInstaller : public BaseSceneInstaller {
public:
    REFLECT_DERIVED(MainSceneInstaller, BaseSceneInstaller)
    void InstallBindings(Container& scene) override;

protected:
    // Binds the controller that creates the world. The opening story has its own.
    virtual void BindWayfarController(Container& scene);
};

// Scene of the opening story.
class MainStoryFTUEInstaller final : public MainSceneInstaller {
public:
    REFLECT_DERIVED(MainStoryFTUEInstaller, MainSceneInstaller)

protected:
    void BindWayfarController(Container& scene) override;
};

// Services of every scene with a game world.
void InstallMainScene(Container& scene);

void InstallSceneInstallers();

} // namespace Game
