#pragma once

namespace Game {

struct BattlePassRolloverStartedSignal {}; // a season is closed: what was earned in it is paid, and the next one begins
struct BattlePassRolloverCompletedSignal {};

} // namespace Game
