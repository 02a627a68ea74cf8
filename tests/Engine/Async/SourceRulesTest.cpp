// Static checks of the sources for mistakes that neither compiler nor linker reports: systems in no list, two types of
// the same name, modules that use others without declaring it.

#include "Engine/Async/Sources.h"

#include <gtest/gtest.h>
#include <set>

namespace Engine {
namespace {

using Sources = std::map<std::string, std::string>; // texts by their paths

// ---- Reading

std::vector<std::string> WordsOf(std::string_view text) {
    // A word begins where a word character follows another character, so `Add<Kit::Walker>` gives
    // Add, Kit and Walker.
    std::vector<std::string> words;
    for (size_t i = 0; i < text.size(); ++i) {
        if (!IsWord(text[i])) continue;
        if (i == 0 || !IsWord(text[i - 1])) words.emplace_back();
        words.back() += text[i];
    }
    return words;
}

std::string_view Trim(std::string_view text) {
    size_t begin = std::min(text.find_first_not_of(" \n"), text.size());
    // For blank text `begin` is the size, and the length, npos + 1 - begin, wraps to a huge number
    // or is 0. substr() cuts it to an empty view.
    return text.substr(begin, text.find_last_not_of(" \n") + 1 - begin);
}

// Index of the '>' that closes the '<' at `open`, or the size of the code if there is none, so
// callers limit what they add to it. Parentheses are skipped, as a '>' in them may be a
// comparison.
size_t MatchingAngle(std::string_view code, size_t open) {
    int depth = 0;
    for (size_t i = open; i < code.size(); ++i) {
        if (code[i] == '(') i = Matching(code, i);
        if (code[i] == '<') ++depth;
        if (code[i] == '>' && --depth == 0) return i;
    }
    return code.size();
}

// Code without literals, comments and preprocessor lines.
std::string PlainCode(const std::string& text) {
    std::string code = CodeOnly(text);
    bool directive = false, lineBegins = true;
    for (size_t i = 0; i < code.size(); ++i) {
        if (code[i] == '\n') {
            // Looks into the original text at the same index, which relies on CodeOnly() keeping
            // the position of every character.
            directive &= i > 0 && text[i - 1] == '\\'; // a backslash continues the directive
            lineBegins = true;
            continue;
        }
        directive |= lineBegins && code[i] == '#';
        // Stays true while a line has had nothing but spaces, so a '#' further inside a line
        // begins no directive.
        lineBegins &= code[i] == ' ';
        // Blanks instead of erasing, so positions and line breaks remain.
        if (directive) code[i] = ' ';
    }
    // Expands the BLUEPRINT macro, which defines a class.
    for (size_t at = 0; (at = code.find("\nBLUEPRINT(", at)) != code.npos;) {
        size_t end = std::min(code.find(')', at), code.size() - 1);
        // `BLUEPRINT(Hits, …)` becomes `class Hits {};`, which TypesIn() can read like other
        // types. 11 is the length of the searched text with its line break. `at` needn't advance,
        // because the replacement doesn't match the search again.
        code.replace(at, end + 1 - at, "\nclass " + code.substr(at + 11, code.find(',', at) - at - 11) + " {};");
    }
    return code;
}

struct Type {
    std::string Name, Space;        // "Enemy", "Game::Detail::"
    std::vector<std::string> Bases; // without their namespaces
    bool Hidden = false;            // in an unnamed namespace
};

// Parses the text before a brace, if it begins a type.
std::optional<Type> ReadTypeHead(std::string_view head) {
    // Removes macros, attributes and template lists from the front until a type keyword appears.
    // Another word there means a function, a variable or the like, and gives no type.
    Type type;
    for (head = Trim(head); !head.empty(); head = Trim(head)) {
        size_t word = 0;
        while (word < head.size() && IsWord(head[word])) ++word;
        std::string_view first = head.substr(0, word);
        // A word with a bracket right behind it counts as a macro if its second letter isn't lower
        // case: `REFLECT_ENUM(A, B)` is skipped, while a function such as `Make(` ends the search.
        if (head.starts_with("[[") || (word > 1 && word < head.size() && head[word] == '(' && !islower(first[1]))) {
            head.remove_prefix(std::min(Matching(head, head.starts_with("[[") ? 0 : word) + 1, head.size())); // a macro
        } else if (first == "template") {
            head.remove_prefix(std::min(MatchingAngle(head, head.find('<')) + 1, head.size()));
        } else if (first == "struct" || first == "class" || first == "union" || first == "enum") {
            head = Trim(head.substr(word));
            if (head.starts_with("[[")) head = Trim(head.substr(std::min(Matching(head, 0) + 1, head.size())));
            if (first == "enum" && (head.starts_with("class ") || head.starts_with("struct ")))
                head = Trim(head.substr(head.find(' ')));
            size_t end = 0;
            for (; end < head.size() && head[end] != ' ' && head[end] != '\n'; ++end) {
                // Template arguments stay part of the name, so `Of<int>` and `Of<char>` are two
                // types and not one defined twice.
                if (head[end] == '<') end = MatchingAngle(head, end);
                // A single ':' begins the base classes; a double one belongs to a qualified name.
                if (head[end] == ':' && head[end + 1] != ':' && head[end - 1] != ':') break;
            }
            end = std::min(end, head.size());
            type.Name = head.substr(0, end);
            // Searched from the end of the name on, which also passes over `final`.
            size_t colon = head.find(':', end);
            while (colon < head.size()) {
                size_t next = colon + 1;
                while (next < head.size() && head[next] != ',')
                    next = head[next] == '<' ? MatchingAngle(head, next) : next + 1;
                std::string_view base = head.substr(colon + 1, next - colon - 1);
                auto words = WordsOf(base.substr(0, base.find('<')));
                // The last word before a '<' is the class itself: `public Kit::Sync<T>` gives
                // Sync, without access or namespace.
                if (!words.empty()) type.Bases.push_back(words.back());
                colon = next;
            }
            // A type without a name, such as that of a table in a test, can't clash with another.
            if (type.Name.empty()) return std::nullopt;
            return type;
        } else {
            return std::nullopt;
        }
    }
    return std::nullopt;
}

// All types that a file defines outside of classes and functions.
std::vector<Type> TypesIn(std::string_view code) {
    // Walks over the code at the level of namespaces. `begin` is where the current declaration
    // starts, so the text from there to a '{' is the head that tells what the brace opens.
    std::vector<Type> types;
    std::vector<std::string> spaces; // enclosing namespaces; unnamed ones are empty
    size_t begin = 0;
    for (size_t i = 0; i < code.size(); ++i) {
        // Parameters may mention types, as in `Make(struct Hit& a)`, or contain braces. Neither
        // may count as a definition.
        if (code[i] == '(' || code[i] == '[') i = Matching(code, i);
        if (i >= code.size()) break;
        // Bodies of types and functions are jumped over below, so a '}' met here can only end a
        // namespace.
        if (code[i] == '}' && !spaces.empty()) spaces.pop_back();
        if (code[i] == '{') {
            std::string_view head = Trim(code.substr(begin, i - begin));
            if (head.starts_with("namespace") || head.starts_with("inline namespace")) {
                // `namespace Game::Kit` is one entry and two nested namespaces are two, but both
                // give "Game::Kit::" when joined. 9 is the length of "namespace".
                spaces.emplace_back(Trim(head.substr(head.find("namespace") + 9)));
            } else {
                if (auto type = ReadTypeHead(head)) {
                    for (const std::string& space : spaces) {
                        // One unnamed namespace among those around the type is enough to hide it
                        // from other files.
                        type->Hidden |= space.empty();
                        type->Space += space + "::";
                    }
                    types.push_back(*type);
                }
                // Jumps to the closing brace, so nested and local types aren't reported, and the
                // next declaration begins behind the body.
                i = Matching(code, i);
            }
        }
        if (i >= code.size()) break;
        if (code[i] == '{' || code[i] == '}' || code[i] == ';') begin = i + 1;
    }
    return types;
}

// ---- The rules

std::vector<std::string> SystemsWithoutList(const Sources& sources) {
    // Names that need no complaint. They are compared without namespaces, so a listed type also
    // covers another one of the same name.
    std::set<std::string> listed = {"RootGroup"}; // created by the world itself
    std::set<std::string> kinds = {"System", "Group", "PlaybackPoint"};
    std::vector<std::pair<std::string, Type>> types;
    for (auto& [path, text] : sources) {
        std::string code = PlainCode(text);
        for (size_t at = 0; (at = code.find("Add<", at)) != code.npos; at += 4) {
            // Takes all words between the angle brackets, also those of nested arguments:
            // `Add<Runner, Sync<Lost*>>` lists Runner, Sync and Lost.
            for (auto& word : WordsOf(std::string_view(code).substr(at, MatchingAngle(code, at + 3) - at)))
                listed.insert(word);
        }
        for (Type& type : TypesIn(code)) types.emplace_back(path, std::move(type));
    }
    // Classes derived from systems are systems, too; base classes are created through those.
    for (size_t known = 0; known != kinds.size();) {
        known = kinds.size();
        for (auto& [path, type] : types) {
            for (auto& base : type.Bases) {
                if (!kinds.contains(base)) continue;
                kinds.insert(type.Name);
                // A base class needs no entry of its own, even if the class derived from it is
                // missing in the lists and gets the complaint.
                listed.insert(base);
            }
        }
    }
    std::vector<std::string> complaints;
    for (auto& [path, type] : types) {
        if (!kinds.contains(type.Name) || listed.contains(type.Name)) continue;
        complaints.push_back(path + ": " + type.Name + " is in no list of systems and never runs. Add it where its " +
                             "module installs its systems: systems.Add<" + type.Name + ">();");
    }
    return complaints;
}

std::vector<std::string> TypesOfOneName(const Sources& sources) {
    // The layers whose types must differ in name even across layers. The comparison is exact, so a
    // type in `Debug::Detail::` isn't held against one in `Game::`.
    const std::set<std::string> rooms = {"Engine::", "Kit::", "Platform::", "Foundation::", "Game::", "Debug::"};
    std::map<std::string, std::string> known;
    std::map<std::string, std::string> inRooms; // name of a type → its layer
    std::vector<std::string> complaints;
    for (auto& [path, text] : sources) {
        for (const Type& type : TypesIn(PlainCode(text))) {
            // A hidden type belongs to its file alone, so the same name elsewhere is another type
            // and no conflict.
            if (type.Hidden) continue;
            if (rooms.contains(type.Space)) {
                // emplace() keeps an existing entry. `room` is therefore the layer that was read
                // first with this name, and a different one is a conflict.
                auto room = inRooms.emplace(type.Name, type.Space).first;
                if (room->second != type.Space)
                    complaints.push_back(path + ": " + type.Space + type.Name + " and " + room->second + type.Name +
                                         " are two types. One hides the other, and a system that looks for one never " +
                                         "finds the other. Use that of the upper room, or give yours another name.");
            }
            auto [first, isNew] = known.emplace(type.Space + type.Name, path);
            // The same name twice in one file is left alone, such as alternatives in an #if, whose
            // directives are blanked and whose branches are both read.
            if (isNew || first->second == path) continue;
            complaints.push_back(path + ": " + first->first + " is also defined in " + first->second +
                                 ", and the program keeps only one of them. What no other file names belongs into an " +
                                 "unnamed namespace; else give one of them another name, or both one header.");
        }
    }
    return complaints;
}

// The modules and programs of CMakeLists.txt, each with all modules it uses, directly and indirectly.
struct Modules {
    explicit Modules(const std::string& text) {
        std::string line, plain;
        // Comments go first, so a module that is commented out isn't found and a ')' in a comment
        // doesn't end a call.
        for (std::istringstream lines(text); std::getline(lines, line);) plain += line.substr(0, line.find('#')) + "\n";
        for (std::string_view call : {"\nmodule(", "\nprogram("}) {
            for (size_t at = 0; (at = plain.find(call, at)) != plain.npos; ++at) {
                size_t begin = at + call.size();
                std::istringstream words(plain.substr(begin, plain.find(')', begin) - begin));
                std::string name, word;
                words >> name;
                if (call == "\nprogram(") {
                    // The first word of a program is its name, the second its source file. The
                    // file becomes the key, so that Of("src/Main.cpp") finds it directly.
                    words >> name;
                } else {
                    name = "src/" + name;
                }
                auto& all = uses[name];
                // A module may include its own files, so it is among those it uses.
                all.insert(name);
                bool isUse = false;
                while (words >> word) {
                    if (word == "USES" || word == "LIBS") {
                        // LIBS names libraries from outside, which own no includes under src; its
                        // words are ignored until USES comes again.
                        isUse = word == "USES";
                    } else if (isUse && word.find('/') == word.npos) { // "Game" means all modules above
                        // Finds the modules read so far, so the order of the calls in
                        // CMakeLists.txt matters here.
                        for (auto& [other, used] : uses)
                            if (other.starts_with("src/" + word + "/")) all.insert(other);
                    } else if (isUse) {
                        all.insert("src/" + word);
                    }
                }
            }
        }
        // Adds the modules used by used modules until the sum of all sizes stops growing. If Loot
        // uses Kit/Data and that uses Engine/Base, Loot gets Engine/Base as well. Cycles do no
        // harm, as a set takes a name once.
        for (size_t before = 0, after = 1; before != after;) {
            before = std::exchange(after, 0);
            for (auto& [name, all] : uses) {
                // Walks a copy, because `all` grows inside the loop.
                for (auto& other : std::set(all)) {
                    if (auto found = uses.find(other); found != uses.end())
                        all.insert(found->second.begin(), found->second.end());
                }
                after += all.size();
            }
        }
    }

    // The module of a file: the innermost folder that is one.
    std::string Of(std::string_view path) const {
        // Cuts off one folder after the other: src/Game/World/Loot/Deep/Loot.cpp ends at
        // src/Game/World/Loot. Without a match the result is empty.
        while (!uses.contains(path)) {
            size_t slash = path.rfind('/');
            if (slash == path.npos) return "";
            path = path.substr(0, slash);
        }
        return std::string(path);
    }

    // The comparison std::less<> allows a search by string_view without making a string.
    std::map<std::string, std::set<std::string>, std::less<>> uses;
};

// The sub-layers of `src/Game`; each uses only those before it.
constexpr std::string_view Floors[] = {"Data", "Rules", "World", "Screens", "Play", "Start"};

// Index of a file's sub-layer; -1 outside `src/Game`.
ptrdiff_t FloorOf(std::string_view path) {
    constexpr std::string_view Room = "src/Game/";
    if (!path.starts_with(Room)) return -1;
    path.remove_prefix(Room.size());
    // A folder that isn't in the list gives 6, the number of floors, and so lies behind the last
    // one.
    return std::ranges::find(Floors, path.substr(0, path.find('/'))) - std::begin(Floors);
}

std::vector<std::string> ForeignIncludes(const Sources& sources, const std::string& cmakeLists) {
    const Modules modules(cmakeLists);
    std::vector<std::string> complaints;
    for (auto& [path, text] : sources) {
        std::string module = modules.Of(path);
        // Without a module there is nothing to compare with. A source file is reported for that, a
        // header is passed over.
        if (module.empty()) {
            if (path.ends_with(".cpp"))
                complaints.push_back(path + ": No module of CMakeLists.txt holds this file, so nobody builds it. Add " +
                                     "its folder there.");
            continue;
        }
        // Searches the original text, because stripped code has lost its literals and with them
        // the paths.
        for (size_t at = 0; (at = text.find("#include \"", at)) != text.npos; ++at) {
            // Has to stand at the beginning of a line, which leaves out includes in comments and
            // strings that don't.
            if (at > 0 && text[at - 1] != '\n') continue;
            std::string file = text.substr(at + 10, text.find('"', at + 10) - at - 10),
                        other = modules.Of("src/" + file);
            // Files outside of the known modules are no concern of this rule.
            if (other.empty() || modules.uses.at(module).contains(other)) continue;
            // Comes before the exception for plain types, so Game/World/Loot may not even include
            // Game/Screens/Pack/Signals.h: World is floor 2, Screens floor 3.
            if (FloorOf(path) >= 0 && FloorOf("src/" + file) > FloorOf(path)) {
                complaints.push_back(path + ": \"" + file + "\" lies on a floor further on. Let it hear a signal, or " +
                                     "move what both need to the earlier floor.");
                continue;
            }
            std::string name = file.substr(file.rfind('/') + 1);
            bool plainTypes = name == "Components.h" || name == "Signals.h" || name == "Types.h";
            // The second slash ends the room: src/Game/World/Loot gives "src/Game/". Components.h
            // of Game/World/Enemies is open to it, but not to Kit/Data.
            if (plainTypes && ("src/" + file).starts_with(module.substr(0, module.find('/', 4) + 1))) continue;
            complaints.push_back(path + ": \"" + file + "\" belongs to " + other.substr(4) + ", which " +
                                 module.substr(4) +
                                 " does not use. Name it after USES in CMakeLists.txt; where two modules of a room " +
                                 "need each other, move plain types into a Components.h, Signals.h or Types.h, which " +
                                 "the whole room may include.");
        }
    }
    return complaints;
}

// ForEach loops with a Switch parameter that don't say whether they also visit components that are off.
std::vector<std::string> SilentSwitches(const Sources& sources) {
    std::vector<std::string> complaints;
    for (auto& [path, text] : sources) {
        const std::string code = CodeOnly(text);
        for (size_t at = 0; (at = code.find("ForEach", at)) != code.npos;) {
            // Moves behind the word ForEach, whose length is 7, and past explicit template
            // arguments to the bracket of the call.
            const size_t begin = at += 7, call = code[at] == '<' ? MatchingAngle(code, at) + 1 : at;
            const size_t lambda = code.find("](", call);
            // Skips calls that aren't given a lambda on the spot. Without one, `lambda` is npos or
            // lies behind the end of the call.
            if (call >= code.size() || code[call] != '(' || lambda > Matching(code, call)) continue;
            // From the template arguments to the end of the lambda's parameters. The body is left
            // out, since what it mentions selects nothing.
            const std::string walk = code.substr(begin, Matching(code, lambda + 1) - begin);
            const auto words = WordsOf(walk);
            for (size_t i = 0; i + 1 < words.size(); ++i) {
                // If the component's name occurs once, it stands in the Switch alone. A second
                // mention, as in `Present<Awake>` or `const Awake& since`, says which ones are
                // visited.
                if (words[i] == "Switch" && std::ranges::count(words, words[i + 1]) == 1)
                    complaints.push_back(path + ": A walk is given Switch<" + words[i + 1] + "> and would visit all " +
                                         "who have it. Say With, Off or Present.");
            }
        }
    }
    return complaints;
}

// Types in After<…> and Before<…> that no system can have: the system of that name is hidden in another file's unnamed
// namespace, or doesn't exist. Such an order has no effect.
std::vector<std::string> OrdersWithoutEffect(const Sources& sources) {
    std::map<std::string, std::string> codes;
    std::set<std::string> visible;
    for (auto& [path, text] : sources) {
        // The first pass has to see all files before an order can be judged, as the named system
        // may be defined in a later one. The stripped code is kept for the second pass.
        for (const Type& type : TypesIn(codes[path] = PlainCode(text)))
            if (!type.Hidden) visible.insert(type.Name);
    }
    std::vector<std::string> complaints;
    for (auto& [path, code] : codes) {
        std::set<std::string> known;
        // Within its own file a hidden system can be named, so hidden types count here.
        for (const Type& type : TypesIn(code)) known.insert(type.Name);
        // With the dot, so the terms are found where they continue an order, as in
        // `In<A>.Before<Run>()`.
        for (std::string_view term : {".After<", ".Before<"}) {
            for (size_t at = 0; (at = code.find(term, at)) != code.npos;) {
                at += term.size();
                for (const std::string& name : WordsOf(std::string_view(code).substr(at, code.find('>', at) - at))) {
                    if (visible.contains(name) || known.contains(name)) continue;
                    complaints.push_back(path + ": The order names " + name + ", which is in another file's unnamed " +
                                         "namespace, or doesn't exist, and has no effect. Define it outside of one.");
                }
            }
        }
    }
    return complaints;
}

void ExpectNone(const std::vector<std::string>& complaints) {
    for (auto& complaint : complaints) ADD_FAILURE() << complaint;
}

// Fliers is the one complaint: `In<Fliers>` names it but puts it in no list. Walker is excused as
// the base of Runner and Lost.
TEST(SourceRules, FindSystemsThatNeverRun) {
    Sources sources = {{"src/A.h", "struct Walker : System {\n void F() {} };\nstruct Fliers : Group { };"},
                       {"src/B.cpp", R"(
namespace Game {
namespace {
template<class T> class Sync final : public System {};
struct Runner final : Walker {}; // systems.Add<Lost>();
struct Lost final : Walker {
    static constexpr auto Order = In<Fliers>;
};
} // namespace
void Install(SystemList& systems) { systems.Add<Runner, Sync<Lost*>>(); }
}
)"}};
    auto complaints = SystemsWithoutList(sources);
    ASSERT_EQ(complaints.size(), 1u);
    EXPECT_TRUE(complaints[0].starts_with("src/A.h: Fliers is in no list")) << complaints[0];
    // Now Fliers is listed, and Sync and Lost are named nowhere but in a comment, which must not
    // count. 13 is the length of the text replaced.
    sources["src/B.cpp"].replace(sources["src/B.cpp"].find(", Sync<Lost*>"), 13, ", Fliers");
    EXPECT_EQ(SystemsWithoutList(sources).size(), 2u); // Sync and Lost
}

TEST(SourceRules, FindTypesOfOneName) {
    // A row holds the texts of two files and whether they may exist together. Forward
    // declarations, nested types, comments and macro definitions are no second definition.
    struct {
        const char *one, *other;
        bool refused;
    } cases[] = {
        {"namespace Game {\nstruct Hit { int a; };\n}", "namespace Game {\nvoid F() {}\nclass Hit final : B {};\n}",
         true},
        {"namespace Game::Kit { enum class Hit { A }; }", "namespace Game { namespace Kit { struct Hit {}; } }", true},
        {"BLUEPRINT(Hits, \"Hit\", int, Hit)", "\nBLUEPRINT(Hits, \"Hit\", int, Hit)\nstruct A {};", false},
        {"\nBLUEPRINT(Hits, \"Hit\", int, Hit)", "\nBLUEPRINT(Hits, \"Hit\", int, Hit)\nstruct A {};", true},
        {"namespace Game { struct Hit { int a; }; }", "namespace Game { namespace { struct Hit {}; } }", false},
        {"namespace Game { struct Hit { int a; }; }", "namespace Debug { struct Hit {}; }", true},
        {"namespace Game { struct Hit { int a; }; }", "namespace Debug::Detail { struct Hit {}; }", false},
        {"struct Hit { int a; };", "struct Hit; struct Miss { struct Hit {}; }; Hit Make(struct Hit& a) { return a; }",
         false},
        {"template<> struct Of<int> {};", "template<class T = A<B>> struct Of {}; template<> struct Of<char> {};",
         false},
        {"struct Hit {};", "// struct Hit {};\n#define HIT \\\n struct Hit {};\nREFLECT_ENUM(A, B)\nstruct Miss {};",
         false},
        {"struct Miss {};", "#define HIT \\\n struct Hit {};\nREFLECT_ENUM(A, B)\nstruct [[nodiscard]] Miss {};", true},
    };
    for (auto& c : cases)
        EXPECT_EQ(!TypesOfOneName({{"src/A.cpp", c.one}, {"src/B.cpp", c.other}}).empty(), c.refused) << c.other;
}

TEST(SourceRules, FindModulesThatAreNotNamed) {
    // Has a module in a comment, a list over two lines with a comment behind it, and a LIBS entry.
    // Loot names Kit/Data alone, so its access to Engine/Base shows that indirect uses count.
    const std::string cmake = R"(
# module(Game/Nothing)
module(Engine/Base LIBS Threads)
module(Kit/Data USES Engine/Base)
module(Game/World/Enemies USES
    Kit/Data) # as they come
module(Game/World/Loot USES Kit/Data)
module(Game/Screens/Pack USES Game/World/Loot)
program(Play src/Main.cpp USES Game/World/Loot)
)";
    struct {
        const char *path, *include;
        bool refused;
    } cases[] = {
        {"src/Game/World/Loot/Loot.cpp", "Engine/Base/Log.h", false},
        {"src/Game/World/Loot/Deep/Loot.cpp", "Game/World/Loot/Loot.h", false},
        {"src/Game/World/Loot/Loot.cpp", "Game/World/Enemies/Enemy.h", true},
        {"src/Game/World/Loot/Loot.cpp", "Game/World/Enemies/Components.h", false},
        {"src/Kit/Data/Data.cpp", "Game/World/Enemies/Components.h", true},
        {"src/Game/Screens/Pack/Pack.cpp", "Game/World/Enemies/Components.h", false},
        {"src/Game/World/Loot/Loot.cpp", "Game/Screens/Pack/Signals.h", true},
        {"src/Main.cpp", "Kit/Data/Data.h", false},
        {"src/Main.cpp", "Game/World/Enemies/Enemy.h", true},
        {"src/Game/World/World.cpp", "Engine/Base/Log.h", true}, // belongs to no module
    };
    for (auto& c : cases) {
        std::string text = "#include \"" + std::string(c.include) + "\"\n";
        EXPECT_EQ(!ForeignIncludes({{c.path, text}}, cmake).empty(), c.refused) << c.path << " " << c.include;
    }
}

TEST(SourceRules, FindWalksThatVisitWhoeverIsOff) {
    struct {
        const char* code;
        bool refused;
    } cases[] = {
        {"ForEach([&](const Wolf& wolf, Switch<Awake> awake) { awake.Off(); });", true},
        {"ForEach<With<Hungry>>([](Switch<Awake> awake) {});", true},
        {"ForEach<Present<Awake>>([](Switch<Awake> awake) {});", false},
        {"ForEach([](const Awake& since, Switch<Awake> awake) {});", false},
        {"ForEach(wake); auto sleep = [](Switch<Awake> awake) {};", false}, // the loop that uses it names the terms
    };
    for (auto& c : cases) EXPECT_EQ(!SilentSwitches({{"src/A.cpp", c.code}}).empty(), c.refused) << c.code;
}

TEST(SourceRules, FindOrdersWithoutEffect) {
    // A type in an unnamed namespace satisfies an order in its own file, as the last row shows,
    // but not one in the other file, as the first does.
    const std::string hidden = "namespace Game { namespace { struct Run final : System { int a; }; } }",
                      visible = "namespace Game { struct Run final : System { int a; }; }",
                      order = "struct Run; struct Fly : System { static constexpr auto Order = In<A>.Before<Run>(); };";
    struct {
        std::string one, other;
        bool refused;
    } cases[] = {{hidden, order, true}, {visible, order, false}, {"", order, true}, {"", hidden + order, false}};
    for (auto& c : cases)
        EXPECT_EQ(!OrdersWithoutEffect({{"src/A.cpp", c.one}, {"src/B.cpp", c.other}}).empty(), c.refused) << c.other;
}

// The table check knows exactly those quest requirements that some code reports.
TEST(SourceRules, TheTableCheckKnowsEveryDeed) {
    // `told` collects the deeds that game code reports, `known` those in the list of the table
    // check.
    std::set<std::string> told, known;
    for (const auto& [path, text] : ReadSources({"src/Game"})) {
        std::string code = CodeOnly(text);
        const bool isCheck = path.ends_with("TableCheck.cpp");
        if (isCheck) code = code.substr(code.find("toldDeeds[] = {"), code.find("};", code.find("toldDeeds[] = {")));
        const bool isTelling = code.find("TrackingQuestSignal{") != code.npos || code.find("towns.Track(") != code.npos;
        if (!isCheck && !isTelling) continue;
        const std::vector<std::string> words = WordsOf(code);
        for (size_t i = 0; i + 1 < words.size(); ++i) {
            // In `Deed::X` the words Deed and X follow each other, so the name is the word behind.
            // A lower-case word there is no deed.
            const bool isDeed = words[i] == "Deed" || words[i] == "RequirementQuestStaticValue";
            const std::string& name = words[i + 1]; // or, after "namespace Deed =", the namespace above
            if (isDeed && std::isupper(static_cast<unsigned char>(name[0])) && name != "StaticValue")
                (isCheck ? known : told).insert(name);
        }
    }
    // Equality works both ways: a deed reported but missing in the check fails, and so does one in
    // the check that no code reports.
    EXPECT_EQ(known, told);
}

// Templates of screens are read ahead, also while the start waits for an answer of the player. A component that only the
// play scene registers would be missing in them for good.
TEST(SourceRules, NoSceneRegistersComponents) {
    for (const auto& [path, text] : ReadSources({"src"})) {
        const std::string code = CodeOnly(text);
        // Finds scene functions by the exact spelling of their parameter. One that is written
        // differently isn't checked.
        for (size_t at = 0; (at = code.find("(Container& scene) {", at)) != code.npos;) {
            const size_t begin = code.find('{', at);
            // Continues behind the body; `code.substr` below then covers this one function.
            at = Matching(code, begin);
            EXPECT_EQ(code.substr(begin, at - begin).find("RegisterComponents<"), std::string::npos) << path;
        }
    }
}

TEST(SourceRules, HoldInAllSources) {
    // Read once and shared by the rules, which take the texts as constants and strip them as they
    // need.
    Sources sources = ReadSources({"src"});
    ExpectNone(SystemsWithoutList(sources));
    ExpectNone(TypesOfOneName(sources));
    ExpectNone(SilentSwitches(sources));
    ExpectNone(OrdersWithoutEffect(sources));
    ExpectNone(ForeignIncludes(sources, ReadText("CMakeLists.txt")));
}

} // namespace
} // namespace Engine
