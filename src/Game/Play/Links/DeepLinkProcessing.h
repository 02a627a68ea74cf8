#pragma once
// Runs links: `Game/Rules/Services/DeepLinks.h` says what they are.

#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

class DeepLinkProcessing final : public IInitializable {
public:
    static constexpr std::string_view UrlHost = "wayfar://open?";

    DeepLinkProcessing(SignalBus& signals, const DeepLinkBlueprint& blueprint, ScreenManager& screens,
                       std::vector<std::shared_ptr<IActionHandle>> handlers);
    void Initialize() override;

    // Its parts one after the other; it ends at the first that fails, and nobody waits for it.
    void OnDeepLinkActivated(std::string_view link);
    // For those who run an action by themselves; none when nobody knows it.
    IActionHandle* GetMiddleware(std::string_view actionId) const;

private:
    static constexpr size_t MostSteps = 20; // of a link from outside

    void Arrive(const std::string& link);
    void FollowStranger(const std::string& link);
    bool CanPlay() const;
    Task<> Run(std::vector<std::string> ids);

    const DeepLinkBlueprint& blueprint;
    ScreenManager& screens;
    std::unordered_map<std::string, std::shared_ptr<IActionHandle>> middlewares;
    std::vector<std::string> waiting; // from outside, until the game can be played
    Subscriptions subscriptions;
};

void InstallLinks(Container& project);

} // namespace Game
