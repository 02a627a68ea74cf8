#pragma once
// Parses deep links and runs their actions in order. `Game/Rules/Services/DeepLinks.h` describes the format.

#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

class DeepLinkProcessing final : public IInitializable, public ITickable {
public:
    static constexpr std::string_view UrlHost = "rucktrail://open?";

    DeepLinkProcessing(SignalBus& signals, const DeepLinkBlueprint& blueprint, ScreenManager& screens,
                       std::vector<std::shared_ptr<IActionHandle>> handlers);
    void Initialize() override;
    void Tick() override; // runs external links that had to wait

    // Runs the actions of a link in order, in the background; stops at the first that fails.
    void OnDeepLinkActivated(std::string_view link);
    // The handler of an action; null when it is unknown.
    IActionHandle* GetMiddleware(std::string_view actionId) const;

private:
    static constexpr size_t MostSteps = 20; // actions of an external link

    void Arrive(const std::string& link);
    void FollowStranger(const std::string& link);
    bool CanPlay() const; // in the open world, without a boss fight
    Task<> Run(std::vector<std::string> ids);

    const DeepLinkBlueprint& blueprint;
    ScreenManager& screens;
    std::unordered_map<std::string, std::shared_ptr<IActionHandle>> middlewares;
    std::vector<std::string> waiting; // external links, until CanPlay()
    Subscriptions subscriptions;
};

void InstallLinks(Container& project);

} // namespace Game
