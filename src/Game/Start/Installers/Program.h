#pragma once
// The whole program, from command line to exit code.

namespace Engine {
class Container;
}

namespace Game {

int RunProgram(int count, char** arguments, void (*installTools)(Engine::Container& project) = nullptr);

} // namespace Game
