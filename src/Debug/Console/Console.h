#pragma once
// The developers' console, in WayfarDev only (`./play --dev`). F1 opens it, or a tap with three fingers; what is typed is
// done in the running game:
//
//     ruk.SpawnEnemy Slime 3 Top
//     ruk.LoadUserProfile 4; ruk.OpenElitePass
//
// It lists its commands while one types, and `help WORD` tells all that have the word in their names. Tests and the option
// `--console` do the same commands:
//
//     Finish(RunCommands("ruk.ResourceAdd gem 50"));

#include "Engine/Async/Task.h"
#include "Engine/Inject/Container.h"

namespace Debug {

// One after the other, each as soon as the one before is done and the hero is in his world. An Error says what is wrong
// with a command; it has done nothing then, and what follows is left.
Task<> RunCommands(std::string text);
// The same for whoever does not wait: the log tells what is wrong.
void TypeCommands(std::string text);

// Of all commands whose names have this word in them.
std::vector<std::string> DescribeCommands(std::string_view word);
// What could stand in the place of the last word: names of commands, or rows of the table that the argument asks for.
std::vector<std::string> ChoicesFor(std::string_view text);

void InstallConsole(Container& project);

} // namespace Debug
