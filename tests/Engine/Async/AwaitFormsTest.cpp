// Static check for a g++ 12 bug: some temporaries in a statement with co_await are destroyed twice, which only shows as
// a crash much later. In a coroutine without variables this also happens to what a condition awaits. The check knows no
// types, so it rejects some harmless statements, too: give the temporary a name in a line of its own.

#include "Engine/Async/Sources.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

// The last character before `at` that isn't white space. The beginning of the text counts as ';',
// as if a statement had just ended there.
char Before(std::string_view code, size_t at) {
    while (at > 0 && std::isspace(static_cast<unsigned char>(code[at - 1]))) --at;
    return at ? code[at - 1] : ';';
}
// The counterpart of Before(): begins behind `at` itself, and the end of the text counts as ';'.
char After(std::string_view code, size_t at) {
    while (++at < code.size() && std::isspace(static_cast<unsigned char>(code[at]))) {}
    return at < code.size() ? code[at] : ';';
}

// The word that ends before `at`.
std::string_view WordBefore(std::string_view code, size_t at) {
    while (at > 0 && std::isspace(static_cast<unsigned char>(code[at - 1]))) --at;
    size_t end = at;
    while (at > 0 && IsWord(code[at - 1])) --at;
    return code.substr(at, end - at);
}
bool IsOneOf(std::string_view word, std::initializer_list<std::string_view> words) {
    return std::find(words.begin(), words.end(), word) != words.end();
}

// True if the brace begins a block of statements, not an initialiser.
bool BeginsBlock(std::string_view code, size_t brace) {
    if (IsOneOf(WordBefore(code, brace), {"else", "do", "try", "const", "mutable", "noexcept", "override", "final"}))
        return true;
    // These characters come before a block: the ')' of a condition or function head, the ']' of a
    // lambda without parameters, the ':' of a label, or the end or beginning of another statement
    // or block. After a name, as in `Notice{`, the brace is an initialiser.
    if (std::string_view(");{}:]").find(Before(code, brace)) != std::string_view::npos) return true;
    size_t arrow = code.substr(0, brace).rfind("->"); // return type of a lambda
    // In `[x]() -> Task<std::string> {` nothing but a type stands between arrow and brace. A
    // bracket, dot, dash, '=' or ';' there means that the arrow was a member access further back.
    return arrow != code.npos && code.substr(arrow + 2, brace - arrow - 2).find_first_of("(){};=.-") == code.npos;
}

// The statement or condition that contains a co_await.
std::string_view StatementAround(std::string_view code, size_t await) {
    size_t begin = await;
    // Number of brackets entered from behind, whose opening half is still to come. While it isn't
    // zero, a ';' belongs to something nested, such as the body of a lambda, and doesn't end the
    // walk.
    int closed = 0;
    for (; begin > 0; --begin) {
        char c = code[begin - 1];
        if (c == ')' || c == ']') ++closed;
        if (c == '}') {
            // A '}' followed by a word or '(' ends an earlier block, as in `if (ready) { … }
            // co_await Delay(…)`. Otherwise it closes an initialiser within this statement.
            if (closed == 0 && (IsWord(After(code, begin - 1)) || After(code, begin - 1) == '('))
                break; // the end of a block
            ++closed;
        }
        if (c == ';' && closed == 0) break;
        if (c != '(' && c != '[' && c != '{') continue;
        if (closed > 0) {
            --closed;
            continue;
        }
        // An opening bracket without its partner encloses the co_await. A block or the parenthesis
        // of a condition is the border; other brackets are passed, so that `throw Error(co_await
        // Name(id));` is seen from `throw` on.
        if (c == '{' && BeginsBlock(code, begin - 1)) break;
        if (c == '(' && IsOneOf(WordBefore(code, begin - 1), {"if", "while", "for", "switch"})) break;
    }
    size_t end = begin;
    for (; end < code.size(); ++end) {
        char c = code[end];
        if (c == ';' || c == ')' || c == '}') break;
        // Jumps over nested brackets, so the statement ends at its own ';' or at the ')' that
        // closes the condition.
        if (c == '(' || c == '[' || c == '{') end = Matching(code, end);
    }
    return code.substr(begin, end - begin);
}

// `statement` must be a view into `code`, because its place is computed from the distance of the
// two pointers. With an initialiser, as in `if (Answer answer = co_await Ask(); …)`, the statement
// ends at ';' instead of ')' and is no condition.
bool IsCondition(std::string_view code, std::string_view statement) {
    const size_t begin = statement.data() - code.data(), end = begin + statement.size();
    return begin > 0 && code[begin - 1] == '(' && code.substr(end).starts_with(')') &&
           IsOneOf(WordBefore(code, begin - 1), {"if", "while", "switch"});
}

// Names the first temporary that could be destroyed twice, or returns an empty text. It judges by
// characters alone, so the order of the checks matters: the body of a lambda is skipped before its
// braces could be taken for an object.
std::string Danger(std::string_view statement) {
    for (size_t i = 0; i < statement.size(); ++i) {
        char c = statement[i];
        auto rest = statement.substr(i);
        if ((rest.starts_with("new ") || rest.starts_with("throw ")) && (i == 0 || !IsWord(statement[i - 1])))
            return "an object made by new or throw";
        if (c == '{') {
            if (i > 0 && BeginsBlock(statement, i)) {
                i = Matching(statement, i); // skips the body of a lambda
                continue;
            }
            auto inside = statement.substr(i + 1, Matching(statement, i) - i - 1);
            // Braces with nothing but numbers pass, such as `{1, 2.5f, 0}`. Empty ones are refused
            // like `{title, text}`, since they may construct an object, too.
            if (inside.empty() || inside.find_first_not_of("0123456789.f,- \n") != inside.npos)
                return "an object made with braces";
        }
        // After a word, ')' or ']' the bracket is an index; otherwise it begins the captures of a
        // lambda.
        if (c == '[' && !IsWord(Before(statement, i)) && Before(statement, i) != ')' && Before(statement, i) != ']') {
            std::stringstream captures{std::string(statement.substr(i + 1, Matching(statement, i) - i - 1))};
            for (std::string capture; std::getline(captures, capture, ',');) {
                capture.erase(0, capture.find_first_not_of(" \n"));
                // Accepts `&`, `&x` and `this`, which copy no object. `=`, `view` or `*this` are
                // refused.
                if (capture[0] != '&' && capture != "this") return "a lambda that captures by copy";
            }
        }
        if (c == '?') {
            size_t end = i;
            // Looks for a call or braces up to the next ',' or ')'. `fast ? 0.1f : 0.5f, token`
            // ends at the comma and passes, `loud ? std::string(a) : b` meets a bracket.
            while (++end < statement.size() && statement[end] != ')' && statement[end] != ',') {
                if (statement[end] == '(' || statement[end] == '{') return "an object made in a branch of ? :";
            }
        }
    }
    return "";
}

// Returns "line: reason" for what it finds. Lines are counted in the stripped code, which works
// because CodeOnly() keeps the line breaks.
std::vector<std::string> Complaints(const std::string& text) {
    std::vector<std::string> found;
    std::string code = CodeOnly(text);
    for (size_t at = 0; (at = code.find("co_await", at)) != code.npos; at += 8) {
        if (std::string_view(code).substr(0, at).ends_with("operator ")) continue;
        std::string_view statement = StatementAround(code, at);
        std::string danger = IsCondition(code, statement) ? "a condition that awaits" : Danger(statement);
        if (!danger.empty())
            found.push_back(std::to_string(std::count(code.begin(), code.begin() + at, '\n') + 1) + ": " + danger);
    }
    // Default arguments of plain structs are constructed in the awaiting statement.
    for (size_t at = 0; (at = code.find("= {}", at)) != code.npos; at += 4) {
        size_t begin = code.find_last_of(";{}", at);
        begin = begin == code.npos ? 0 : begin;
        std::string_view declaration = std::string_view(code).substr(begin, at - begin);
        size_t task = declaration.find("Task<");
        // Concerns functions that return a task: "Task<" has to come before the parameter list,
        // not within it.
        if (task == declaration.npos || task > declaration.find('(')) continue;
        // Cuts off the parameter's name, then `&` and blanks: `Task<> Open(int id, const Options&
        // options` ends in `Options` and is reported. Types that end in no word, such as
        // `List<int>`, CancelToken and types of std pass.
        std::string_view type = declaration.substr(0, declaration.rfind(WordBefore(declaration, declaration.size())));
        type = type.substr(0, type.find_last_not_of("& \n") + 1);
        if (type.empty() || !IsWord(type.back()) || WordBefore(type, type.size()) == "CancelToken" ||
            type.find("std::", type.find_last_of("(,")) != type.npos)
            continue;
        found.push_back(std::to_string(std::count(code.begin(), code.begin() + at, '\n') + 1) +
                        ": a default argument with braces");
    }
    return found;
}

TEST(AwaitForms, AreToldApart) {
    struct {
        const char* statement;
        bool dangerous;
    } cases[] = {
        {"co_await Open(Notice{title, text});", true},
        {"co_await Open({title, text});", true},
        {"Notice notice{co_await Title(), text};", true},
        {"co_await Until([view] { return view->Ready(); });", true},
        {"co_await RunTask([=]() -> Task<> { co_await NextFrame(); });", true},
        {"co_await Say(loud ? std::string(a) : b);", true},
        {"auto name = known ? co_await Name(id) : fallback;", true},
        {"throw Error(co_await Name(id));", true},
        {"Task<> Open(int id, const Options& options = {});", true},
        {"Task<> Open(int id, Options options = Options(), const CancelToken& token = {});", false},
        {"co_await Until([&] { return view->Ready(); });", false},
        {"co_await Until([this] { return Notice{a, b}.Ready(); });", false},
        {"Notice notice{title, text}; co_await Open(notice);", false},
        {"if (ready) { auto x = std::vector<int>{a}; } co_await Delay(fast ? 0.1f : 0.5f, token);", false},
        {"for (auto& item : co_await Load(list[i])) { use(Notice{item}); }", false},
        {"if (co_await Ask()) return;", true},
        {"while (!co_await Connect()) co_await NextTry(token);", true},
        {"do Wait(); while (list[co_await Next()]);", true},
        {"switch (co_await Ask()) {}", true},
        {"if (Answer answer = co_await Ask(); answer.IsYes()) { return Notice{title}; }", false},
        {"while (!IsDone()) co_await NextFrame();", false},
        {"co_await Move({1, 2.5f, 0}); // Notice{title}", false},
        {"Task<> F() { co_await Say(\"{really?(x)}\"); }", false},
        {"[x]() -> Task<std::string> { co_await NextFrame(); }", false},
    };
    // The function around the statement gives it a block to begin in, as in real code.
    for (auto& c : cases)
        EXPECT_EQ(!Complaints("void F() {\n" + std::string(c.statement) + "\n}").empty(), c.dangerous) << c.statement;
}

TEST(AwaitForms, AreSafeInAllSources) {
    for (auto& [path, text] : ReadSources({"src", "tests", "bench"})) {
        if (path.ends_with("AwaitFormsTest.cpp") || text.find("co_await") == text.npos) continue;
        // ADD_FAILURE doesn't end the test, so one run lists the complaints of all files.
        for (auto& complaint : Complaints(text)) ADD_FAILURE() << path << ":" << complaint;
    }
}

} // namespace
} // namespace Engine
