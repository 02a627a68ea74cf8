/*
 * Reads the language list and each table from CSV on first use and keeps them in one cache until
 * Reload empties it. Find passes a key to FindRaw, which picks the text by the selected language's
 * index and falls back to online texts and then to the first language.
 */
#include "Kit/Localization/StringTables.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Csv.h"
#include "Engine/Scene/Assets.h"

#include <cstdlib>

namespace Kit {

namespace {

using Table = std::map<std::string, std::vector<std::string>, std::less<>>; // texts by key, in the order of languages

struct Known {
    std::vector<LanguageInfo> Languages;
    std::map<std::string, Table, std::less<>> Tables;
    int Selected = 0;
};
std::optional<Known> known;

// Empty after a failure, which is logged; the callers go on without the sheet.
std::optional<CsvTable> ReadSheet(std::string_view name) {
    try {
        std::string file = Assets::FindFile(Format("localization/{0}", name), {"csv"});
        if (file.empty()) throw Error("there is no such file");
        return CsvTable(Assets::ReadText(file), file);
    } catch (const std::exception& error) {
        Log::Error("The texts \"{0}\" cannot be read: {1}", name, error.what());
        return {};
    }
}

Known& All() {
    if (known) return *known;
    // Must come before the rest: FindLanguage below calls All again through Languages, and would
    // otherwise recurse without end.
    known.emplace();
    if (auto sheet = ReadSheet("Languages")) {
        for (size_t row = 0; row < sheet->RowCount(); ++row)
            known->Languages.push_back(
                {sheet->Cell(row, "Code"), static_cast<int>(row), sheet->Cell(row, "Name"), sheet->Cell(row, "Font")});
    }
    // Keeps the list non-empty, so that index 0 and the front of a row's texts exist.
    if (known->Languages.empty()) known->Languages.push_back({"en", 0, "English", ""});
    if (auto* own = StringTables::FindLanguage(StringTables::SystemLanguage())) known->Selected = own->Index;
    return *known;
}

Table ReadTable(std::string_view name) {
    Table table;
    auto sheet = ReadSheet(name);
    if (!sheet) return table;
    std::vector<int> columns;
    for (auto& language : All().Languages) columns.push_back(sheet->FindColumn(language.LanguageCode));
    int keys = sheet->FindColumn("Key");
    for (size_t row = 0; row < sheet->RowCount(); ++row) {
        const std::string& key = sheet->Cell(row, keys);
        if (key.empty()) continue; // a blank line, or a heading between the texts
        auto [entry, isNew] = table.try_emplace(key);
        // The later row wins: its texts replace the earlier ones.
        if (!isNew) Log::Error("The texts \"{0}\" have {1} twice", name, key);
        entry->second.clear();
        // A language without a column gets an empty text, so that positions still match the
        // language indexes.
        for (int column : columns) entry->second.push_back(column < 0 ? "" : sheet->Cell(row, column));
    }
    return table;
}

std::string_view FindRaw(std::string_view tableName, std::string_view key) {
    Known& all = All();
    auto table = all.Tables.find(tableName);
    // An unreadable table is kept as an empty one, so its file is not tried again at every lookup.
    if (table == all.Tables.end()) table = all.Tables.emplace(tableName, ReadTable(tableName)).first;
    auto texts = table->second.find(key);
    if (texts != table->second.end() && !texts->second[all.Selected].empty()) return texts->second[all.Selected];

    auto online = StringTables::OnlineTexts.find(all.Languages[all.Selected].LanguageCode);
    if (online != StringTables::OnlineTexts.end()) {
        if (auto text = online->second.find(key); text != online->second.end()) return text->second;
    }
    return texts == table->second.end() ? std::string_view() : texts->second.front();
}

} // namespace

const std::vector<LanguageInfo>& StringTables::Languages() { return All().Languages; }
const LanguageInfo& StringTables::Selected() { return All().Languages[All().Selected]; }

void StringTables::Select(int index) {
    if (index < 0 || index >= static_cast<int>(Languages().size())) throw Error("There is no language {0}", index);
    // The index is stored before Changed fires, so that subscribers already read the new language.
    if (std::exchange(All().Selected, index) != index) Changed();
}

std::string StringTables::Find(std::string_view table, std::string_view key, std::span<const TextArgument> arguments) {
    std::string_view text = table.empty() || key.empty() ? "" : FindRaw(table, key);
    // Without arguments the text isn't formatted: "Level {0}" comes back with its braces.
    if (arguments.empty()) return std::string(text);
    std::vector<FormatArg> list(arguments.begin(), arguments.end());
    return FormatArgs(text, list);
}

std::string StringTables::SystemLanguage() {
    for (const char* name : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        std::string_view language = value ? value : "";
        // "vi_VN.UTF-8" becomes "vi_VN", and "C.UTF-8" becomes "C", which is skipped like an unset
        // variable.
        language = language.substr(0, language.find_first_of(".:@"));
        if (!language.empty() && language != "C" && language != "POSIX") return std::string(language);
    }
    return "";
}

const LanguageInfo* StringTables::FindLanguage(std::string_view code) {
    // The full code is tried on all languages before the short one, so "pt_BR" prefers its own
    // entry to "pt".
    for (std::string_view wanted : {code, code.substr(0, code.find_first_of("_-"))}) {
        for (const LanguageInfo& language : Languages()) {
            if (!wanted.empty() && language.LanguageCode == wanted) return &language;
        }
    }
    return nullptr;
}

// Files are read again at the next access. References and pointers to languages obtained before
// are invalid from here on.
void StringTables::Reload() { known.reset(); }

} // namespace Kit
