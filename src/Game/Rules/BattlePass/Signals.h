#pragma once

namespace Game {

struct BattlePassRolloverStartedSignal {}; // a season has ended; its rewards are being granted
struct BattlePassRolloverCompletedSignal {};

} // namespace Game
