#pragma once
// The exception for unreadable data, missing records and wrong set-up. Game rules never throw.

#include "Engine/Base/Format.h"

namespace Engine {

struct Error : std::runtime_error {
    explicit Error(const std::string& message) : std::runtime_error(message) {}
    template<class First, class... Rest> Error(std::string_view format, const First& first, const Rest&... rest)
        : std::runtime_error(Format(format, first, rest...)) {}
};

// The network, an external service or the disk has failed: nothing is wrong with the program or its data, so the log has
// it as a warning (Log::Failure).
struct Unavailable : Error {
    using Error::Error;
};

} // namespace Engine
