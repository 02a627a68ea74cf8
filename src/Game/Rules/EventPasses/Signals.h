#pragma once

namespace Game {

struct RefreshElitePassSignal {};         // the elite pass was changed outside its screen
struct RefreshNewbieEventButtonSignal {}; // an event has started or ended

} // namespace Game
