#pragma once
// The whole program, from its arguments to its exit code.

namespace Game {

int RunProgram(int count, char** arguments, void (*installTools)() = nullptr);

} // namespace Game
