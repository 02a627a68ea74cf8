/*
 * Maps the service's levels to those of the engine's log; the helpers of the interface all end in
 * the virtual Log.
 */
#include "Kit/Utilities/LogService.h"

#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"

namespace Kit {

void ILogService::LogWithColor(std::string_view text, Color color) {
    // Clamped, as 2.0 would give 510 and thus three hex digits. Fractions are cut off: 0.5 becomes
    // 127, or 7F.
    auto byte = [](float channel) { return static_cast<int>(std::clamp(channel, 0.0f, 1.0f) * 255); };
    Log(Format("<color=#{0:X2}{1:X2}{2:X2}>{3}</color>", byte(color.r), byte(color.g), byte(color.b), text));
}

void ILogService::Failure(const std::exception& error, std::string_view text) {
    // Any level other than Warning is logged as an error.
    Log(text, Engine::Log::LevelOf(error) == Engine::Log::Level::Warning ? LogLevel::WARNING : LogLevel::ERROR);
}

void LogService::Log(std::string_view text, LogLevel level) {
    switch (level) {
    case LogLevel::LOG: return Engine::Log::Write(Engine::Log::Level::Info, text);
    case LogLevel::WARNING: return Engine::Log::Write(Engine::Log::Level::Warning, text);
    case LogLevel::ERROR: return Engine::Log::Write(Engine::Log::Level::Error, text);
    case LogLevel::EXCEPTION: return;
    }
    // Reached only by a number cast to LogLevel that is none of its values.
    throw Engine::Error("There is no logLevel {0}", level);
}

void LogService::Exception(const std::exception& error) { Engine::Log::Write(Engine::Log::Level::Error, error.what()); }

} // namespace Kit
