// Compares the keys of localised texts with "Default Table" in both directions: each text that sources, templates and
// tables name exists, and each text of the table is shown. Two rules make this possible: a text with a constant in
// LocalizeKeys.h is named by it, and a key that is put together at run time is written as a pattern, such as
// Format("rarity_name_{0}", name).

#include "Engine/Async/Sources.h"

#include <gtest/gtest.h>
#include <set>

namespace Engine {
namespace {

using Files = std::map<std::string, std::string>; // texts by their paths
using Words = std::set<std::string, std::less<>>;

// Has to equal the path that ReadSources builds from "src", since it serves as a key in the map of
// sources. The test of the real table therefore has to run from the project's root.
constexpr char constantsPath[] = "src/Game/Data/Constants/LocalizeKeys.h";

std::string_view WordAt(std::string_view text, size_t begin) {
    size_t end = begin;
    while (end < text.size() && IsWord(text[end])) ++end;
    return text.substr(begin, end - begin);
}

// Calls f with the position behind each occurrence of a term.
template<class F> void ForEachMatch(std::string_view text, std::string_view term, F&& f) {
    // `at` moves behind the term before the next search, so with an empty term this would never
    // end.
    for (size_t at = 0; (at = text.find(term, at)) != text.npos;) f(at += term.size());
}

void AddWords(std::string_view text, Words& words) {
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view word = WordAt(text, i);
        if (!word.empty()) words.emplace(word);
        i += word.size();
    }
}

// First cells of all rows but the header.
Words KeysOf(std::string_view csv) {
    Words keys;
    bool isQuoted = false;
    for (size_t i = csv.find('\n'), begin = i + 1; i < csv.size(); ++i) {
        if (csv[i] == '"') isQuoted = !isQuoted;
        // A line break within quotes belongs to the cell. A doubled quote switches the state twice
        // and so changes nothing.
        if (csv[i] != '\n' || isQuoted) continue;
        if (i > begin) keys.emplace(csv.substr(begin, csv.find(',', begin) - begin));
        begin = i + 1;
    }
    return keys;
}

// String literals by their positions. `code`: the source without comments and literals.
std::map<size_t, std::string> LiteralsOf(std::string_view source, std::string_view code) {
    std::map<size_t, std::string> literals;
    for (size_t i = 0; i < code.size(); ++i) {
        // CodeOnly writes 0 over literals, so a 0 that the source lacks begins one, while a real
        // digit 0 is equal in both.
        const bool isLiteral = code[i] == '0' && source[i] != '0';
        if (!isLiteral) continue;
        size_t end = i + 1;
        if (source[i] == '"') {
            while (source[end] != '"') end += source[end] == '\\' ? 2 : 1;
            literals.emplace(i, source.substr(i + 1, end - i - 1));
        } else { // a character or a raw string
            while (end < code.size() && code[end] == '0') ++end;
        }
        i = end;
    }
    return literals;
}

// Whether a key results from a pattern when words of the project replace its placeholders.
bool Fits(std::string_view key, std::string_view pattern, const Words& words) {
    const size_t open = pattern.find('{');
    if (open == pattern.npos) return key == pattern;
    if (!key.starts_with(pattern.substr(0, open))) return false;
    const std::string_view rest = pattern.substr(pattern.find('}', open) + 1);
    // Tries each length for the placeholder's text, since a short word may fit where only a longer
    // one lets the rest match. For rarity_Epic and rarity_{0} it tests E, Ep, Epi and Epic; if
    // Epic is the word found, what is left of key and pattern is empty, and they match.
    for (size_t end = open + 1; end <= key.size(); ++end) {
        if (words.contains(key.substr(open, end - open)) && Fits(key.substr(end), rest, words)) return true;
    }
    return false;
}

// Collects words, constants and patterns on construction, then compares them with the table;
// `complaints` is the result, empty if all agrees. The constants come first because ReadSource
// looks literals up in them, and the two closing loops need the words of all files. What is kept
// is copied into strings, so the arguments may go afterwards.
class TextCheck {
public:
    TextCheck(const Files& sources, const Files& assets, std::string_view table) : keys(KeysOf(table)) {
        if (auto header = sources.find(constantsPath); header != sources.end()) ReadConstants(header->second);
        for (const auto& [path, text] : assets) ReadAsset(path, text);
        for (const auto& [path, text] : sources) {
            // The literals of the constants themselves must not count as words or as repeated
            // keys, or each constant would look used.
            if (path != constantsPath) ReadSource(path, text);
        }
        for (const auto& [key, constant] : constants) CheckConstant(key, constant);
        for (const std::string& key : keys) {
            const bool isShown = constants.contains(key) || words.contains(key) ||
                                 std::ranges::any_of(patterns, [&](auto& one) { return Fits(key, one, words); });
            if (!isShown) complaints.push_back("\"" + key + "\" is in \"Default Table\", but nothing shows it.");
        }
    }
    std::vector<std::string> complaints;

private:
    struct Constant {
        std::string Name;
        bool IsReserved; // no screen shows its text
    };

    // Braces count only next to an underscore: rarity_{0} is a pattern, {0} alone is not.
    static bool IsPattern(std::string_view key) { return key.find("_{") != key.npos || key.find("}_") != key.npos; }

    // A plain key is looked up at once. A pattern waits until the constructor has read all files,
    // as its words may come from a later one.
    void Use(const std::string& path, std::string_view key) {
        if (IsPattern(key))
            patterns.emplace(key);
        else if (!keys.contains(key))
            complaints.push_back(path + ": \"" + std::string(key) + "\" is not in \"Default Table\".");
    }

    void ReadConstants(std::string_view header) {
        // Without this marker the position is npos, and no constant counts as reserved.
        const size_t reserved = header.find("// ---- Reserved");
        ForEachMatch(header, "constexpr char ", [&](size_t at) {
            const size_t quote = header.find('"', at) + 1;
            const std::string key(header.substr(quote, header.find('"', quote) - quote));
            constants[key] = {std::string(WordAt(header, at)), at > reserved};
        });
    }

    void ReadAsset(const std::string& path, std::string_view text) {
        AddWords(text, words);
        ForEachMatch(text, " Entry=", [&](size_t at) { Use(path, WordAt(text, at)); });
        if (path.ends_with("TutorialBlueprint.json"))
            ForEachMatch(text, "\"Content\": \"", [&](size_t at) { Use(path, WordAt(text, at)); });
    }

    void ReadSource(const std::string& path, std::string_view text) {
        // Has the same positions as `text`, so a literal found in one can be placed within a call
        // in the other.
        const std::string code = CodeOnly(std::string(text));
        AddWords(code, words);
        ForEachMatch(code, "Texts::", [&](size_t at) { usedConstants.emplace(WordAt(code, at)); });
        const std::map<size_t, std::string> literals = LiteralsOf(text, code);
        for (const auto& [at, literal] : literals) {
            AddWords(literal, words);
            words.insert(literal);
            if (auto found = constants.find(literal); found != constants.end())
                complaints.push_back(path + ": \"" + literal + "\" has a constant: Texts::" + found->second.Name);
        }
        for (std::string_view call : {"Localize(", "Localized(", "GetLocalizedStringWithFallback(", "ShowText("}) {
            ForEachMatch(code, call, [&](size_t at) {
                // at - 1 is the opening bracket of the call, as each term ends in one. The range
                // takes in nested calls and both branches of a conditional, such as isOpen ?
                // "shop_open" : "shop_title".
                const auto end = literals.lower_bound(Matching(code, at - 1));
                for (auto literal = literals.lower_bound(at); literal != end; ++literal) {
                    const std::string& key = literal->second; // or another argument
                    auto belongs = [](char c) { return IsWord(c) || c == '{' || c == '}'; };
                    // Only literals with an underscore that consist of word characters and braces
                    // are taken for keys; a text with a blank in it is passed over.
                    if (key.find('_') != key.npos && std::ranges::all_of(key, belongs)) Use(path, key);
                }
            });
        }
    }

    void CheckConstant(const std::string& key, const Constant& constant) {
        Use(constantsPath, key);
        const bool isUsed = usedConstants.contains(constant.Name) || words.contains(key);
        // Equal values are the two mismatches: used though reserved, and unused though not
        // reserved.
        if (isUsed == constant.IsReserved)
            complaints.push_back(std::string(constantsPath) + ": " + constant.Name +
                                 (isUsed ? " is used: move it above the reserved constants."
                                         : " is not used: remove it, or move it to the reserved constants."));
    }

    const Words keys;
    Words words;                                            // of all assets and sources
    Words patterns;                                         // keys with placeholders
    Words usedConstants;                                    // by name
    std::map<std::string, Constant, std::less<>> constants; // by key
};

TEST(TextKeys, TheCheckNamesTheFault) {
    // Together these texts give no complaint: the code uses Full and supplies Epic for {0}, the
    // screen shows shop_title, and Old is reserved and unused. The row of pack_full has a line
    // break within quotes that must not begin a new row.
    const std::string header =
                          "constexpr char Full[] = \"pack_full\";\n// ---- Reserved\nconstexpr char Old[] = \"old\";",
                      table = "Key,en\nold,Old\npack_full,\"Full,\nreally\"\nrarity_Epic,Epic\nshop_title,Shop\n",
                      code = "ShowText(Texts::Full); Localized(Format(\"rarity_{0}\", name)); enum { Epic };",
                      screen = "txtTitle  Text  TextLocalizer Entry=shop_title";
    // Each case adds to the texts above and expects one complaint that contains `told`, or none if
    // that is empty. In the case with Find, "old" stands in a comment and must not make Old count
    // as used.
    struct {
        std::string code, screen, table, told;
    } cases[] = {
        {"", "", "", ""},
        {"Localize(label, isOpen ? \"shop_open\" : \"shop_title\");", "", "", "src/A.cpp: \"shop_open\" is not in"},
        {"", "\ntxtHint  TextLocalizer Entry=shop_hint", "", "Shop.template: \"shop_hint\" is not in"},
        {"", "", "shop_hint,Come in\n", "\"shop_hint\" is in \"Default Table\", but nothing shows it"},
        {"", "", "rarity_Odd,Odd\n", "\"rarity_Odd\" is in \"Default Table\", but nothing shows it"},
        {"Find(\"pack_full\"); // \"old\"", "", "", "src/A.cpp: \"pack_full\" has a constant: Texts::Full"},
        {"ShowText(Texts::Old);", "", "", "Old is used: move it"},
    };
    for (auto& c : cases) {
        const TextCheck check({{constantsPath, header}, {"src/A.cpp", code + c.code}},
                              {{"Shop.template", screen + c.screen}}, table + c.table);
        ASSERT_EQ(check.complaints.size(), c.told.empty() ? 0u : 1u) << c.told;
        for (const std::string& complaint : check.complaints)
            EXPECT_NE(complaint.find(c.told), std::string::npos) << complaint;
    }
}

TEST(TextKeys, FitTheTable) {
    Files assets = ReadSources({"assets"}, ".template .scene .csv .json");
    // Takes the table out of the assets; left in, its own keys would be among the words and so
    // count as shown.
    const std::string table = assets.extract("assets/localization/Default Table.csv").mapped();
    // The loop's reference to a member keeps the temporary TextCheck alive until the last
    // complaint.
    for (const std::string& complaint : TextCheck(ReadSources({"src"}), assets, table).complaints)
        ADD_FAILURE() << complaint;
}

} // namespace
} // namespace Engine
