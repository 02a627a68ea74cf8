/*
 * Leads the hero through what a new player meets: the cut scenes with the first fight, then single
 * tutorials. Follow repeats one cycle until the tutorial is among the completed ones:
 * DoWhatIsShown looks for a hint, acts on it through Player or Deeds and returns its name, and
 * Follow watches names and time to notice when the hints lead nowhere. Whatever fails to appear or
 * to end is thrown as an Error.
 */
#include "Journey/Pupil.h"

#include "Engine/Entities/Transform.h"
#include "Engine/UI/Testing.h"
#include "Foundation/TaskModule/TaskBase.h"
#include "Foundation/TutorialSystem/TutorialManager.h"
#include "Game/Play/Story/HandSteps.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/POIModule/Components.h"

using namespace Game;
using Engine::Testing::FindControl;

void Pupil::LiveThroughStory(const std::function<void(const std::string& part)>& tell) {
    auto comes = [&](std::string_view control, float seconds) {
        if (!player.Until([&] { return player.Sees(control); }, seconds))
            throw Error("The story shows no {0}", control);
    };
    comes("timeLine1", 5);
    player.Wait(6);
    tell("the Long Road at dusk");
    comes("timeLine2", 10);
    player.Wait(4);
    tell("the lamps go out");
    if (!player.Until([&] { return !player.Sees("timeLine2"); }, 10)) throw Error("The cut scenes do not end");
    tell("is somebody");
    bool hasMet = false;
    // The limit of 500 turns, each at least half a second long, ends a fight that nobody wins.
    for (int steps = 0; !player.Sees("timeLine3"); ++steps) {
        if (steps == 500) throw Error("The King does not come, or does not win");
        // He advances in steps of 3, but not beyond z = 84: from 82 the goal is 84, not 85. While
        // an enemy is near he stays where he is.
        if (!player.World().IsOn<EnemyNearCharacterTag>(player.Hero()))
            player.WalkTo({0, 0, std::min(player.Place().z + 3, 84.f)}, 0.5f, 1);
        player.Wait(0.5f);
        if (hasMet || !player.Sees("CombatBossScreenView")) continue;
        hasMet = true;
        player.Wait(2);
        tell("meets a hedge");
    }
    player.Wait(4);
    tell("flies past the moon");
    comes("btnFinishComic", 30);
    player.Wait(2);
    tell("dropped this");
    player.Tap("btnFinishComic");
    comes("MainScreenView", 20);
}

bool Pupil::IsOver(int tutorial) {
    const auto& over = player.Get<TutorialManager>().GetCompletedTutorialQuestIds();
    return std::ranges::find(over, tutorial) != over.end();
}

void Pupil::Follow(int tutorial, const std::function<void(const std::string& shown)>& tell) {
    player.Wait(1); // he looks around first
    std::string before;
    int times = 0;
    for (float lastDeed = player.Minutes(); !IsOver(tutorial);) {
        // The clock counts minutes, so 0.4 means 24 seconds without a hint.
        if (player.Minutes() > lastDeed + 0.4f)
            throw Error("He is left alone with tutorial {0}, after {1}", tutorial, before);
        const std::string shown = DoWhatIsShown();
        player.Wait(0.2f);
        // A turn without a hint leaves `before` and `times` alone, so the same hint after a pause
        // still counts as repeated. `tell` hears the first of a row, and the eighth throws.
        if (shown.empty()) continue;
        lastDeed = player.Minutes();
        times = shown == before ? times + 1 : 1;
        if (times == 1) tell(shown);
        if (times == 8) throw Error("He is shown {0} again and again, and it does not help", shown);
        before = shown;
    }
}

std::optional<Vector3> Pupil::Arrow() {
    std::optional<Vector3> arrow;
    player.World().ForEach<With<TrackingIndicatorTargetTag>>(
        [&](const WorldTransform& place) { arrow = place.Position(); });
    return arrow;
}

std::string Pupil::DoWhatIsShown() {
    if (player.Sees("FTUEHandTap")) {
        // The name is copied before the tap, because the tap may take the hand and its parent
        // away.
        const std::string name = FindControl("FTUEHandTap").Parent()->Name;
        player.TapWhatLiesOn("FTUEHandTap");
        return name;
    }
    if (player.Sees("FTUEHand/objHand")) {
        const auto [from, to] = FindControl("FTUEHand").Get<FTUEHandController>()->FindWay();
        // A hand without a start counts as no hint, so the 24 seconds in Follow run on.
        if (!from) return {};
        const std::string shown = from == to ? from->Name : from->Name + " to " + to->Name;
        if (from == to)
            player.Tap(*from);
        else
            player.Carry(*from, *to);
        return shown;
    }
    if (player.Sees("GuideJoyStick")) {
        player.WalkTo(player.Place() - Vector3{0, 0, 2}, 0.5f, 2);
        return "the stick";
    }
    const auto arrow = Arrow();
    // An arrow within 3 units asks for nothing more; otherwise he would be sent to a place where
    // he already is.
    if (arrow && Length(*arrow - player.Place()) > 3) {
        deeds.GoTo(*arrow, 3);
        return "an arrow";
    }
    return {};
}
