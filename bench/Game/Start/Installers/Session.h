/*
 * Builds one running game without a window on first use and keeps it to the end of the program, so
 * a benchmark sees what earlier ones left in it. The constructor installs the services, loads the
 * tables, then creates and starts the main scene in a child container.
 */
#pragma once
// Fixture: the game with its tables and a new player, shared by all benchmarks of the program.

#include "Engine/Application/Application.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/SceneInstallers.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Utilities/InjectionUtils.h"

#include <filesystem>

namespace Game {

inline Options WithoutWindow() {
    Options options;
    options.Headless = true;
    options.Data = std::filesystem::temp_directory_path() / "wayfar-bench";
    return options;
}

struct Session {
    // Members are destroyed in reverse order, so the program outlives the scene made from its
    // services.
    Application Program{WithoutWindow()};
    std::unique_ptr<Container> Scene;
    std::optional<CurrentContainer> Current;

    Session() {
        Container& project = Program.Services();
        InstallGame(project);
        project.Rebind<LocalSaveConfig>().FromInstance(
            std::make_shared<LocalSaveConfig>(LocalSaveConfig{.Folder = ""}));
        project.Start();
        auto& data = project.Resolve<MasterDataManager>();
        // Forget() doesn't wait: the two frames after it let the loading proceed.
        data.Initialize().Forget();
        Program.Frame(0.1f), Program.Frame(0.1f);
        data.InitializeAllRegisteredDataManagers().Forget();
        Program.Frame(0.1f), Program.Frame(0.1f);
        Scene = project.CreateChild();
        Current.emplace(*Scene);
        InstallMainScene(*Scene);
        Scene->Start();
    }
    static Session& Get() {
        static Session session;
        return session;
    }
};

} // namespace Game
