#pragma once

namespace Game {

struct CharacterHealthChangedSignal { // the hero's
    float NewHealth = 0;
};

} // namespace Game
