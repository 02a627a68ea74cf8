/*
 * Shows the entry's text in the selected language, again after each change while enabled, and sets
 * the language's font.
 */
#include "Kit/Localization/TextLocalizer.h"

namespace Kit {

void TextLocalizer::OnEnable() {
    languageChanged = StringTables::Changed.Subscribe([this] { Show(); });
    // Catches up on a change missed while disabled.
    if (shownIn != StringTables::Selected().LanguageCode) Show();
}

void TextLocalizer::Bind(std::string_view table, std::string_view entry, TextArguments newArguments) {
    arguments = std::move(newArguments);
    // SetEntry passes a view of Table itself, so the text is copied before the assignment.
    Table = std::string(table);
    Entry = std::string(entry);
    Show();
}

void TextLocalizer::SetText(std::string_view plain) {
    // With an empty Entry, Show sets only the font, and later language changes leave the plain
    // text alone.
    Entry.clear();
    arguments.clear();
    Show();
    if (text) text->Value = plain;
}

void TextLocalizer::Show() {
    if (!text) text = Owner().Get<Text>();
    if (!text) return;
    const LanguageInfo& language = StringTables::Selected();
    shownIn = language.LanguageCode;
    if (!useCustomFont) {
        // Remembered for languages that name no font.
        if (!ownFont) ownFont = text->Font;
        text->Font = language.Font.empty() ? *ownFont : Name(language.Font);
    }
    if (Entry.empty()) return;
    std::string shown = StringTables::Find(Table, Entry, arguments);
    text->Value = shown.empty() ? Entry : std::move(shown);
}

} // namespace Kit
