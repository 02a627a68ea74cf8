/*
 * Reads the options, installs all services and runs the loading scene, turning exceptions on the
 * way into a message and an exit code.
 */
#include "Game/Start/Installers/Program.h"

#include "Engine/Application/Application.h"
#include "Engine/Services/HttpNetwork.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/GameSceneDirector.h"

#include <cstdio>

int Game::RunProgram(int count, char** arguments, void (*installTools)(Container& project)) {
    Options options;
    try {
        // Leaves out the program's own name, so `count` must be at least 1.
        options = Options::Read({arguments + 1, static_cast<size_t>(count - 1)});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        // Tells a wrong command line from a failure while installing or running, which gives 1.
        return 2;
    }
    if (options.Help) {
        std::fputs(Options::Usage().c_str(), stdout);
        return 0;
    }
    try {
        Application application(options);
        InstallGame(application.Services());
        InstallHttpNetwork(application.Services());
        // Tools come last and can therefore use or rebind the game's services.
        if (installTools) installTools(application.Services());
        return application.Run(GameSceneDirector::LoadingScene);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
