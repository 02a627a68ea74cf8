#pragma once
// The four states that the game's world can be in. They decide which groups of systems run.

#include <string_view>

namespace Game {

struct GameStates {
    static constexpr std::string_view Loading = "Loading", InGame = "InBattle", Pause = "Pause", GameOver = "GameOver";
};

} // namespace Game
