#pragma once
// Texts of screens that follow the player's language, also while the game runs. Text files name an entry:
//
//     txtTitle  Text size=54  TextLocalizer Entry=shop_title
//
// and presenters do the same in a line:
//
//     Localize(View->txtTitle, DefaultTable, "shop_title");
//     Localize(View->txtLevel, DefaultTable, "profile_level", player.Level);        // "Level {0}"
//
// An entry that no table has shows its key. A missing label is left alone.

#include "Engine/Base/Subscription.h"
#include "Engine/UI/Text.h"
#include "Kit/Localization/StringTables.h"

namespace Kit {

class TextLocalizer final : public Component {
public:
    Ref<Text> text; // the one of this object unless another is named
    std::string Table{DefaultTable}, Entry;
    bool useCustomFont = false; // also in languages that have a font of their own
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
    void SetText(std::string_view plain); // and follows the language no more
    void SetStringEmpty() { SetText(""); }

    void OnEnable() override;
    void OnDisable() override { languageChanged.End(); }

private:
    void Bind(std::string_view table, std::string_view entry, TextArguments newArguments);
    void Show();

    TextArguments arguments;
    std::string shownIn; // the language's code
    std::optional<Name> ownFont;
    Subscription languageChanged;
};

template<class... Args>
void Localize(Text* label, std::string_view table, std::string_view entryKey, const Args&... args) {
    if (label) label->Owner().Require<TextLocalizer>().SetStringReference(table, entryKey, args...);
}
// A text that is in the player's language already.
inline void SetLocalizedText(Text* label, std::string_view localizedText) {
    if (label) label->Owner().Require<TextLocalizer>().SetText(localizedText);
}

} // namespace Kit
