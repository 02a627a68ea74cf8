/*
 * Parses console text, finds the commands and runs them in order. RunCommands splits a line into
 * commands and words, waits until the game is playable, and awaits each command before the next;
 * TypeCommands wraps it for callers that don't wait. Help and completion search the same command
 * list. InstallConsole binds the services that commands resolve later, so it has to come before
 * them.
 */
#include "Debug/Console/Console.h"

#include "Debug/Console/CheatToolServices.h"
#include "Debug/Console/Commands.h"
#include "Debug/Console/ConsoleView.h"
#include "Debug/Console/UserProfilePreset.h"
#include "Engine/Async/Loop.h"
#include "Engine/Entities/Worlds.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/DataManager/Blueprints.h"

namespace Debug {

namespace {

constexpr std::string_view Prefix = "ruk.";

// Built on first use and not changed afterwards, so the pointers that FindCommand returns stay
// valid.
const Commands& AllCommands() {
    static const Commands all = [] {
        Commands commands;
        for (auto part : {ScreenCommands, HeroCommands, ThingCommands, QuestCommands, ProfileCommands, PassCommands,
                          ModeCommands, DropCommands})
            std::ranges::move(part(), std::back_inserter(commands));
        return commands;
    }();
    return all;
}

// The prefix is optional, but the rest must match exactly, including case.
const Command* FindCommand(std::string_view name) {
    if (name.starts_with(Prefix)) name.remove_prefix(Prefix.size());
    const auto found = std::ranges::find(AllCommands(), name, &Command::Name);
    return found == AllCommands().end() ? nullptr : &*found;
}

// "a 'b c'; d" → {a, b c}, {d}
std::vector<std::vector<std::string>> ReadLine(std::string_view text) {
    // Starts with one empty command, so that back() is valid from the first character.
    std::vector<std::vector<std::string>> commands(1);
    bool isInWord = false;
    char quote = 0;
    for (char c : text) {
        auto& words = commands.back();
        // Within quotes only the same kind of quote ends them, so "it's" in double quotes keeps
        // its apostrophe.
        if (quote ? c == quote : c == '"' || c == '\'') {
            quote = quote ? 0 : c;
            // An opening quote starts a word even if nothing follows: '' is an empty argument. A
            // closing quote doesn't end the word, so a'b c' is the single word "ab c".
            if (quote && !std::exchange(isInWord, true)) words.emplace_back();
        } else if (!quote && c == ';') {
            isInWord = false;
            commands.emplace_back();
        } else if (!quote && c == ' ') {
            isInWord = false;
        } else {
            if (!std::exchange(isInWord, true)) words.emplace_back();
            words.back() += c;
        }
    }
    if (quote) throw Error("A quote is not closed: {0}", text);
    // Stray semicolons leave empty commands. Without them, callers can rely on words[0].
    std::erase_if(commands, [](const auto& words) { return words.empty(); });
    return commands;
}

// The hero exists, and the main screen was shown; other screens may cover it by now.
bool IsPlaying() {
    World* world = DefaultWorld();
    return world && world->Any<With<CharacterTag>>() && !Get<CheatToolServices>().IsLoading &&
           std::ranges::any_of(Get<ScreenManager>().ActiveScreens(), [](const ScreenManager::AnyScreen& screen) {
               return dynamic_cast<IInGameScreen*>(screen.get()) != nullptr;
           });
}

} // namespace

World& PlayedWorld() {
    if (World* world = DefaultWorld()) return *world;
    throw Error("There is no world yet");
}

Entity PlayedHero() {
    if (Entity hero = PlayedWorld().SingleOrNone<With<CharacterTag>>()) return hero;
    throw Error("There is no hero yet");
}

std::vector<std::string> DescribeCommands(std::string_view word) {
    if (word.starts_with(Prefix)) word.remove_prefix(Prefix.size());
    const auto isSame = [](char a, char b) { return std::tolower(a) == std::tolower(b); };
    std::vector<std::string> usages;
    for (const Command& command : AllCommands()) {
        // An empty word needs its own test, since a search for nothing returns an empty range,
        // just like a failed one.
        if (!std::ranges::search(command.Name, word, isSame).empty() || word.empty()) usages.push_back(command.Usage());
    }
    return usages;
}

// Looks only at the command after the last semicolon. For "ruk.ResourceAdd ge" the last word is
// "ge" and there is one space, so argument 0 is asked for its ids, and those starting with "ge"
// remain. Without a space after the name, command names are offered.
std::vector<std::string> ChoicesFor(std::string_view text) {
    text.remove_prefix(text.rfind(';') + 1); // without a semicolon: npos + 1 is 0
    const size_t last = text.rfind(' ') + 1;
    const std::string_view begun = text.substr(last);
    std::vector<std::string> choices;
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    if (text.size() > begun.size()) {
        const Command* command = FindCommand(text.substr(0, text.find(' ')));
        if (command) choices = command->ChoicesOf(static_cast<size_t>(std::ranges::count(text, ' ')) - 1);
    } else {
        for (const Command& command : AllCommands()) choices.push_back(Format("{0}{1}", Prefix, command.Name));
    }
    std::erase_if(choices, [&](const std::string& choice) { return !choice.starts_with(begun); });
    return choices;
}

// The whole text is parsed first, so an unclosed quote stops it before any command runs. An
// unknown name further on is noticed only when its turn comes.
Task<> RunCommands(std::string text) {
    const auto commands = ReadLine(text);
    for (const std::vector<std::string>& words : commands) {
        if (words[0] == "help") {
            for (const std::string& usage : DescribeCommands(words.size() > 1 ? words[1] : "")) Log::Info("{0}", usage);
            continue;
        }
        const Command* command = FindCommand(words[0]);
        if (!command) throw Error("There is no command \"{0}\"; \"help\" tells them all", words[0]);
        const std::function<bool()> isPlaying = &IsPlaying;
        // Waits before each command, because the one before may have started loading another
        // scene. "help" is handled above and works without a hero.
        co_await Until(isPlaying);
        const std::span<const std::string> arguments(words.begin() + 1, words.end());
        co_await command->Run(arguments);
    }
}

void TypeCommands(std::string text) {
    // Nobody awaits this task, so errors have to be caught and logged in here.
    RunTask([text = std::move(text)]() -> Task<> {
        try {
            co_await RunCommands(text);
        } catch (const Cancelled&) { // the program ends
        } catch (const std::exception& mistake) { Log::Error("{0}", mistake.what()); }
    }).Forget();
}

void InstallConsole(Container& project) {
    RegisterComponents<CommandLine, ConsoleView>();
    project.DeclareSignal<CheatItemSignal>();
    BindBlueprints<UserProfilePresetBlueprint>(project);
    project.Bind<MovedGameTime>();
    // Both bindings lead to the same clock, so time that a command sets through MovedGameTime is
    // seen by users of the interface.
    project.Rebind<IGameTimeProvider>().FromResolve<MovedGameTime>();
    project.Bind<CheatToolServices>();
}

} // namespace Debug
