/*
 * Turns links into lists of ids and runs the action behind each id, one after another. Links from
 * a DeepLinkSignal start at once. External links pass through Arrive, which keeps them in
 * `waiting` until Tick finds that CanPlay holds, and then through the filter in FollowStranger.
 * Both ways end in Run, which finds the record of an id and then the handler of its action.
 */
#include "Game/Play/Links/DeepLinkProcessing.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Services/Links.h"
#include "Foundation/ToolsCollection/Registry.h"
#include "Game/Play/Bosses/Components.h"
#include "Game/Play/Links/Handlers.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

namespace {
// Splits a link into its ids. Empty ones are kept, so that they are reported as unknown.
std::vector<std::string> PartsOf(std::string_view link) {
    std::string rest(link);
    // Removes the host wherever it occurs, not just at the start.
    for (size_t at; (at = rest.find(DeepLinkProcessing::UrlHost)) != std::string::npos;)
        rest.erase(at, DeepLinkProcessing::UrlHost.size());
    std::vector<std::string> parts;
    // With `<=` a trailing slash gives an empty last part: "a/" yields "a" from 0 and an empty
    // part from 2, then `from` is 3 and the loop ends.
    for (size_t from = 0, to; from <= rest.size(); from = to + 1) {
        to = std::min(rest.find('/', from), rest.size());
        parts.push_back(rest.substr(from, to - from));
    }
    return parts;
}
} // namespace

DeepLinkProcessing::DeepLinkProcessing(SignalBus& signals, const DeepLinkBlueprint& blueprint, ScreenManager& screens,
                                       std::vector<std::shared_ptr<IActionHandle>> handlers)
    : blueprint(blueprint), screens(screens), middlewares(Foundation::MapByKey(handlers, &IActionHandle::Type)) {
    subscriptions += signals.Subscribe<DeepLinkSignal>(
        [this](const DeepLinkSignal& signal) { OnDeepLinkActivated(signal.DeeplinkUri); });
}

void DeepLinkProcessing::Initialize() {
    subscriptions += Links::Opened.Subscribe([this](const std::string& link) { Arrive(link); });
    if (!Links::First().empty()) Arrive(Links::First());
}

void DeepLinkProcessing::Tick() {
    if (waiting.empty() || !CanPlay()) return;
    // The queue is emptied first, so links added during the loop go to a fresh list. A link does
    // not wait for the actions of the one before it.
    for (const std::string& link : std::exchange(waiting, {})) FollowStranger(link);
}

void DeepLinkProcessing::Arrive(const std::string& link) { CanPlay() ? FollowStranger(link) : waiting.push_back(link); }

bool DeepLinkProcessing::CanPlay() const {
    const IInGameScreen* front = nullptr; // runs and boss fights have gameplay screens of their own
    // The last gameplay screen that is not closed counts, so a run's screen listed after the main
    // one holds links back. Without any, the cast below yields null and links wait.
    for (const auto& screen : screens.ActiveScreens()) {
        auto* gameplay = dynamic_cast<const IInGameScreen*>(screen.get());
        if (gameplay && screen->ScreenStatus() != ScreenStatus::Closed) front = gameplay;
    }
    if (!dynamic_cast<const IMainPlayScreen*>(front)) return false;

    World* world = DefaultWorld(); // knows of them before their screens open
    if (!world) return true;
    const Entity fight = world->SingleOrNone<Present<BossStateTag>>();
    return GameModeManager::CurrentGameMode == EGameMode::Normal && GameModeManager::IsOpenWorld(*world) &&
           !(fight && world->Get<BossStateTag>(fight).IsInBossState);
}

void DeepLinkProcessing::OnDeepLinkActivated(std::string_view link) { Run(PartsOf(link)).Forget(); }

// External links are untrusted input: unknown ids and excess steps are dropped with a warning, not an error.
void DeepLinkProcessing::FollowStranger(const std::string& link) {
    std::vector<std::string> ids = PartsOf(link);
    const size_t asked = ids.size();
    // Unknown ids go first, so they use up none of the 20 steps: 25 ids with 3 unknown leave 22,
    // which are cut to 20 with a warning.
    std::erase_if(ids, [this](const std::string& id) { return !blueprint.TryGetValue(id); });
    ids.resize(std::min(ids.size(), MostSteps));
    if (ids.size() != asked) Log::Warning("A link from outside is followed only in part: {0}", link.substr(0, 200));
    Run(std::move(ids)).Forget();
}

IActionHandle* DeepLinkProcessing::GetMiddleware(std::string_view actionId) const {
    auto found = middlewares.find(std::string(actionId));
    return found == middlewares.end() ? nullptr : found->second.get();
}

// `ids` is taken by value because callers do not wait: the coroutine needs its own copy after they
// return.
Task<> DeepLinkProcessing::Run(std::vector<std::string> ids) {
    for (const std::string& id : ids) {
        const DeepLinkRecord* row = blueprint.TryGetValue(id);
        if (!row) {
            Log::Error("DeepLinkProcessing: No record found for {0}", id);
            // A step without a record or handler is skipped, while an exception from Process ends
            // the whole link.
            continue;
        }
        IActionHandle* action = GetMiddleware(row->ActionId);
        if (!action) {
            Log::Warning("The link {0} asks for \"{1}\", which nobody does", id, row->ActionId);
            continue;
        }
        co_await action->Process(row->Value);
    }
}

void InstallLinks(Container& project) {
    project.DeclareSignal<DeepLinkSignal, NextTargetSignal>();
    InstallScreenLinks(project);
    InstallWorldLinks(project);
    InstallTownLinks(project);
    // NonLazy, because the constructor makes the DeepLinkSignal subscription and must run even if
    // nobody asks for the service.
    project.Bind<DeepLinkProcessing>().NonLazy();
}

} // namespace Game
