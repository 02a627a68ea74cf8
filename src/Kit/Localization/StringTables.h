#pragma once
// String tables: the game's texts in all languages, from assets/localization. One CSV file for each table with a column
// per language; Languages.csv lists the languages.
//
//     Key,en,vi
//     shop_title,Shop,Cửa hàng
//     profile_level,Level {0},Cấp {0}
//
// A missing translation falls back to the first language. Screens use TextLocalizer.h; these functions return plain
// strings:
//
//     toast.Show(LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, "toast_full", "", itemName));

#include "Engine/Async/Event.h"
#include "Engine/Base/Format.h"

namespace Kit {

inline constexpr std::string_view DefaultTable = "Default Table";

struct LanguageInfo {
    std::string LanguageCode; // "vi", also the title of its column
    int Index = 0;            // in the list of languages
    std::string DisplayName;  // in the language itself
    std::string Font;         // font for its texts, such as "Japanese"; empty: the screen's own font
};

// Value of {0}, {1} … in a text, kept until the language changes.
class TextArgument {
public:
    template<std::integral T> TextArgument(T value) : value(static_cast<int64_t>(value)) {}
    TextArgument(float value) : value(value) {}
    TextArgument(double value) : value(value) {}
    template<class T>
    requires std::is_convertible_v<const T&, std::string_view> TextArgument(const T& value)
        : value(std::string(std::string_view(value))) {}

    operator FormatArg() const {
        return std::visit([](const auto& value) { return FormatArg(value); }, value);
    }

private:
    std::variant<int64_t, float, double, std::string> value;
};
using TextArguments = std::vector<TextArgument>;

class StringTables {
public:
    static const std::vector<LanguageInfo>& Languages(); // never empty
    static const LanguageInfo& Selected();               // default: the device's language
    static void Select(int index);
    static inline Event<> Changed;

    // Empty when there is no such text.
    static std::string Find(std::string_view table, std::string_view key, std::span<const TextArgument> arguments = {});

    // Texts that were downloaded, by language code and key. The tables' own texts take precedence.
    static inline std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>> OnlineTexts;

    static std::string SystemLanguage();                            // "vi_VN"; empty when unknown
    static const LanguageInfo* FindLanguage(std::string_view code); // "vi_VN" finds "vi"; null when there is none
    static void Reload();                                           // reads changed files
};

namespace LocalizationHelper {

template<class... Args> std::string GetLocalizedStringWithFallback(std::string_view table, std::string_view key,
                                                                   std::string_view fallback = "",
                                                                   const Args&... args) {
    std::array<TextArgument, sizeof...(Args)> arguments{TextArgument(args)...};
    std::string text = StringTables::Find(table, key, arguments);
    return text.empty() ? std::string(fallback) : text;
}

} // namespace LocalizationHelper

// Text of the default table; returns the key when there is none.
template<class... Args> std::string Localized(std::string_view key, const Args&... args) {
    return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, key, key, args...);
}

} // namespace Kit
