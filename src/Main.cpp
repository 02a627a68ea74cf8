// The program.

#include "Debug/Arena/Arena.h"
#include "Engine/Application/Application.h"
#include "Foundation/REDIzar/ViewSystems/TestBattle.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/GameSceneDirector.h"

#include <cstdio>

int main(int count, char** arguments) {
    Engine::Options options;
    try {
        options = Engine::Options::Read({arguments + 1, static_cast<size_t>(count - 1)});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
    if (options.Help) {
        std::fputs(Engine::Options::Usage().c_str(), stdout);
        return 0;
    }
    try {
        Engine::Application application(options);
        Foundation::RegisterTestBattle();
        Debug::RegisterArena();
        Game::InstallGame(application.Services());
        return application.Run(Game::GameSceneDirector::LoadingScene);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
