#pragma once
// Log as an injectable service, so that tests can replace it. Everything goes to Engine/Base/Log.h.

#include "Engine/Base/Math.h"

namespace Kit {

enum class LogLevel { LOG = 1, WARNING, ERROR, EXCEPTION };

class ILogService {
public:
    virtual ~ILogService() = default;
    virtual void Log(std::string_view text, LogLevel level = LogLevel::LOG) = 0; // EXCEPTION: use Exception()
    void Warning(std::string_view text) { Log(text, LogLevel::WARNING); }
    void Error(std::string_view text) { Log(text, LogLevel::ERROR); }
    void Failure(const std::exception& error, std::string_view text); // the level is that of Engine::Log::Failure
    virtual void Exception(const std::exception& error) = 0;
    // Wraps the text in a colour tag, for consoles that support it.
    void LogWithColor(std::string_view text, Color color = Color::White());
};

class LogService final : public ILogService {
public:
    void Log(std::string_view text, LogLevel level) override;
    void Exception(const std::exception& error) override;
};

} // namespace Kit
