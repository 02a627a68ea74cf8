#pragma once

namespace Game {

struct RefreshNoticeSignal {}; // something was taken, bought or made better: badges may come or go

} // namespace Game
