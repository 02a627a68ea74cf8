#pragma once
// Developers' console, in WayfarDev only (`./play --dev`). F1 opens it, or a tap with three fingers. It runs commands
// in the game:
//
//     ruk.SpawnEnemy Slime 3 Top
//     ruk.LoadUserProfile 4; ruk.OpenElitePass
//
// It suggests commands while one types; `help WORD` lists those with WORD in their names. Tests and the option
// `--console` run the same commands:
//
//     Finish(RunCommands("ruk.ResourceAdd gem 50"));

#include "Engine/Async/Task.h"
#include "Engine/Inject/Container.h"

namespace Debug {

// Runs commands one after the other, each when the one before is done and the hero exists. An invalid command throws,
// does nothing, and ends the sequence.
Task<> RunCommands(std::string text);
// Runs commands without waiting; errors are logged.
void TypeCommands(std::string text);

// Usage of all commands whose names contain `word`.
std::vector<std::string> DescribeCommands(std::string_view word);
// Completions for the last word: command names, or ids of the table that the argument names.
std::vector<std::string> ChoicesFor(std::string_view text);

void InstallConsole(Container& project);

} // namespace Debug
