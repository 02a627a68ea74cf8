// The game as players get it.

#include "Game/Start/Installers/Program.h"

int main(int count, char** arguments) { return Game::RunProgram(count, arguments); }
