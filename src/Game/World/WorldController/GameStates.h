#pragma once
// The four states of the game world. They decide which system groups run.

#include <string_view>

namespace Game {

struct GameStates {
    static constexpr std::string_view Loading = "Loading", InGame = "InBattle", Pause = "Pause", GameOver = "GameOver";
};

} // namespace Game
