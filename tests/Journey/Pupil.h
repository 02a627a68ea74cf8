#pragma once
// A new player who does what he is shown, and nothing else: he lives through the opening story, holds the stick as the
// hand does, presses where it taps, carries what it carries, and follows the arrow at his feet.

#include "Journey/Deeds.h"

class Pupil {
public:
    Pupil(Player& player, Deeds& deeds) : player(player), deeds(deeds) {}

    // From the first start to Nan's fire. `tell` hears of each part.
    void LiveThroughStory(const std::function<void(const std::string& part)>& tell);
    // Until that tutorial has ended by what he has done; throws when he is left alone with it. `tell` hears of each thing that he is shown.
    void Follow(int tutorial, const std::function<void(const std::string& shown)>& tell);
    std::optional<Engine::Vector3> Arrow(); // where the one at his feet leads him

private:
    bool IsOver(int tutorial);
    std::string DoWhatIsShown(); // what it was; empty: nothing

    Player& player;
    Deeds& deeds;
};
