#pragma once
// What a scene brings to the game: its services, and a place for its screens. The component stands in the scene's file,
// and its bindings live as long as the scene:
//
//     class MainSceneInstaller : public BaseSceneInstaller {
//         void InstallBindings(Container& container) override {
//             BaseSceneInstaller::InstallBindings(container);          // the screens of this scene
//             container.Bind<TeleportManager>();
//         }
//     };
//
// When the scene's components awake its services are there: InjectionUtils::GetCurrentContainer().Resolve<…>().

#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

class BaseSceneInstaller : public Component {
public:
    Ref<RootUICanvas> rootUICanvas; // the one of this object unless another is named
    REFLECT(BaseSceneInstaller, rootUICanvas)

    virtual void InstallBindings(Container& container);
};

// Gives each scene that has an installer a container of its own, as long as it is loaded.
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
    CurrentContainer projectIsCurrent; // between the scenes
    std::vector<std::unique_ptr<Context>> contexts;
    // Tasks of the last scene's screens may still wait for an answer, and use its services when it comes.
    std::unique_ptr<Container> lastServices;
    Subscriptions subscriptions;
};

} // namespace Kit
