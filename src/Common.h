#pragma once
// What every source file of the project sees without asking: the everyday parts of the standard library,
// and the rule that a room sees the names of the rooms below it. It is the precompiled header.

// Each file would compile the standard library's Bessel functions and their like, which nobody here calls.
#include <cstddef>
#undef _GLIBCXX_USE_STD_SPEC_FUNCS

#include <algorithm>
#include <array>
#include <cassert>
#include <chrono>
#include <cmath>
#include <compare>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <functional>
#include <initializer_list>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

namespace Engine {}
namespace Kit {
using namespace Engine;
}
namespace Platform {
using namespace Engine;
using namespace Kit;
} // namespace Platform
namespace Foundation {
using namespace Engine;
using namespace Kit;
using namespace Platform;
} // namespace Foundation
namespace Game {
using namespace Engine;
using namespace Kit;
using namespace Platform;
using namespace Foundation;
} // namespace Game
namespace Debug {
using namespace Engine;
using namespace Kit;
using namespace Platform;
using namespace Foundation;
using namespace Game;
} // namespace Debug
