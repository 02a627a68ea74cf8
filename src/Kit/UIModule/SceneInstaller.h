#pragma once
// Installs the services of a scene. The component stands in the scene's file; its container lives as long as the scene:
//
//     class MainSceneInstaller : public BaseSceneInstaller {
//         void InstallBindings(Container& container) override {
//             BaseSceneInstaller::InstallBindings(container);          // the screens of this scene
//             container.Bind<TeleportManager>();
//         }
//     };
//
// The services exist before the scene's components awake, which get them by their method OnConstructed.

#include "Engine/Inject/Container.h"
#include "Engine/Inject/CurrentContainer.h"
#include "Kit/UIModule/RootUICanvas.h"

namespace Kit {

class BaseSceneInstaller : public Component {
public:
    Ref<RootUICanvas> rootUICanvas; // default: the first one on this object or below it
    REFLECT(BaseSceneInstaller, rootUICanvas)

    virtual void InstallBindings(Container& container);
};

// Creates and destroys the container of each scene that has an installer.
class SceneContexts : public IInitializable, public IDisposable {
public:
    explicit SceneContexts(Container& project);
    void Initialize() override;
    void Dispose() override;

private:
    struct Context {
        Scene* Place;
        std::unique_ptr<Container> Services;
        CurrentContainer IsCurrent;
    };
    void Build(Scene& scene);
    void Leave(Scene& scene);

    Container& project;
    CurrentContainer projectIsCurrent; // current while no scene is loaded
    std::vector<std::unique_ptr<Context>> contexts;
    // Kept for one more scene: tasks of the last scene's screens may still wait for an answer and use its services.
    std::unique_ptr<Container> lastServices;
    Subscriptions subscriptions;
};

} // namespace Kit
