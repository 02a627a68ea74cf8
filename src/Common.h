#pragma once
// Precompiled header of all sources: the common standard headers, and the namespaces of the layers. Each layer sees the
// names of the layers below it without a prefix.

// Leaves out the special math functions (Bessel and others) of <cmath>: nobody uses them, and every file would compile
// them.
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
