#pragma once

namespace Game {

struct RefreshElitePassSignal {};         // the elite pass was changed outside its screen
struct RefreshNewbieEventButtonSignal {}; // a newbie event has started

} // namespace Game
