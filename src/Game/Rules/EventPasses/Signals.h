#pragma once

namespace Game {

struct RefreshElitePassSignal {};         // the elite pass was changed from outside its screen
struct RefreshNewbieEventButtonSignal {}; // another first week began

} // namespace Game
