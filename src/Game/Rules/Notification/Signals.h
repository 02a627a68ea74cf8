#pragma once

namespace Game {

struct RefreshNoticeSignal {}; // fired after a claim, a purchase or an upgrade: badges may change

} // namespace Game
