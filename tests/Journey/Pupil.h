#pragma once
// Automatic new player who does only what tutorials show: follows the pointing hand with taps and drags, moves the
// joystick, and walks along the arrow. Checks that the tutorials are sufficient.

#include "Journey/Deeds.h"

class Pupil {
public:
    Pupil(Player& player, Deeds& deeds) : player(player), deeds(deeds) {}

    // Plays the opening story until the hero is in town. `tell` is called for each part.
    void LiveThroughStory(const std::function<void(const std::string& part)>& tell);
    // Follows a tutorial to its end, and throws an Error if it stops showing what to do. `tell` is called for each hint.
    void Follow(int tutorial, const std::function<void(const std::string& shown)>& tell);
    std::optional<Engine::Vector3> Arrow(); // target of the arrow at the hero's feet

private:
    bool IsOver(int tutorial);
    std::string DoWhatIsShown(); // returns the hint, or nothing if there is none

    Player& player;
    Deeds& deeds;
};
