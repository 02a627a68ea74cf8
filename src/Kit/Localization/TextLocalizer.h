#pragma once
// Component that shows a localised text and updates it when the language changes. In text files:
//
//     txtTitle  Text size=54  TextLocalizer Entry=shop_title
//
// Presenters set it with one call:
//
//     Localize(View->txtTitle, DefaultTable, "shop_title");
//     Localize(View->txtLevel, DefaultTable, "profile_level", player.Level);        // "Level {0}"
//
// An unknown entry shows its key. A null label is ignored.

#include "Engine/Base/Subscription.h"
#include "Engine/UI/Text.h"
#include "Kit/Localization/StringTables.h"

namespace Kit {

class TextLocalizer final : public Component {
public:
    Ref<Text> text; // default: the one on this object
    std::string Table{DefaultTable}, Entry;
    bool useCustomFont = false; // keeps the label's font in all languages
    REFLECT(TextLocalizer, text, Table, Entry, useCustomFont)

    template<class... Args> void SetEntry(std::string_view entry, const Args&... args) {
        Bind(Table, entry, {TextArgument(args)...});
    }
    void SetEntry(std::string_view entry, TextArguments arguments) { Bind(Table, entry, std::move(arguments)); }
    template<class... Args>
    void SetStringReference(std::string_view table, std::string_view entry, const Args&... args) {
        Bind(table, entry, {TextArgument(args)...});
    }
    template<class... Args> void SetArguments(const Args&... args) { Bind(Table, Entry, {TextArgument(args)...}); }
    void SetTable(std::string_view table) { Bind(table, Entry, std::move(arguments)); }
    void SetText(std::string_view plain); // shows a plain text, which ignores the language
    void SetStringEmpty() { SetText(""); }

    void OnEnable() override;
    void OnDisable() override { languageChanged.End(); }

private:
    void Bind(std::string_view table, std::string_view entry, TextArguments newArguments);
    void Show();

    TextArguments arguments;
    std::string shownIn; // language code of the text shown
    std::optional<Name> ownFont;
    Subscription languageChanged;
};

template<class... Args>
void Localize(Text* label, std::string_view table, std::string_view entryKey, const Args&... args) {
    if (label) label->Owner().Require<TextLocalizer>().SetStringReference(table, entryKey, args...);
}
// For a text that is localised already.
inline void SetLocalizedText(Text* label, std::string_view localizedText) {
    if (label) label->Owner().Require<TextLocalizer>().SetText(localizedText);
}

} // namespace Kit
