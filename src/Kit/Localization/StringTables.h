#pragma once
// The game's texts in all its languages. The folder assets/localization belongs to the translators: a sheet for each
// table with a column for each language, and Languages.csv, which lists them.
//
//     Key,en,vi
//     shop_title,Shop,Cửa hàng
//     profile_level,Level {0},Cấp {0}
//
// What a language does not have yet is shown in the first one. Screens use TextLocalizer.h; this is for plain strings:
//
//     toast.Show(LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, "toast_full", "", itemName));

#include "Engine/Async/Event.h"
#include "Engine/Base/Format.h"

namespace Kit {

inline constexpr std::string_view DefaultTable = "Default Table";

struct LanguageInfo {
    std::string LanguageCode; // "vi", the head of its column
    int Index = 0;            // in the list of languages
    std::string DisplayName;  // as its speakers call it
    std::string Font;         // of its texts, "Japanese" for one; empty keeps theirs
};

// What takes the place of {0}, {1} … in a text, kept for when the language changes.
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
    static const LanguageInfo& Selected();               // the device's own until somebody selects another one
    static void Select(int index);
    static inline Event<> Changed;

    // Empty when nobody has written it.
    static std::string Find(std::string_view table, std::string_view key, std::span<const TextArgument> arguments = {});

    // Texts that came later than the tables, by language code and key. A table's own text goes first.
    static inline std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>> OnlineTexts;

    static std::string SystemLanguage();                            // "vi_VN"; empty when the device does not say
    static const LanguageInfo* FindLanguage(std::string_view code); // "vi_VN" finds "vi"; null when there is none
    static void Reload();                                           // the files have changed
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

// Of the default table; one that nobody has written is its own key.
template<class... Args> std::string Localized(std::string_view key, const Args&... args) {
    return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, key, key, args...);
}

} // namespace Kit
