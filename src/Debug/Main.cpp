// The game with the tools of development: `./play --dev`.

#include "Debug/Arena/Arena.h"
#include "Debug/TestBattle/TestBattle.h"
#include "Game/Start/Installers/GameInitializer.h"
#include "Game/Start/Installers/Program.h"

int main(int count, char** arguments) {
    return Game::RunProgram(count, arguments, [] {
        Debug::RegisterArena();
        Debug::RegisterTestBattle();
        Game::GameInitializer::ChecksTables = true;
    });
}
