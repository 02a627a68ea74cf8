// The game with developers' tools: `./play --dev`.

#include "Debug/Arena/Arena.h"
#include "Debug/Console/Console.h"
#include "Debug/RegionTools/ConvertPointsToMesh.h"
#include "Debug/RegionTools/RegionDraft.h"
#include "Game/Start/Installers/GameInitializer.h"
#include "Game/Start/Installers/Program.h"

#include <cstdio>

// Starts the game with the debug tools added. Options meant for the tools are taken out of the
// argument list, the rest goes to Game::RunProgram, and the tools are registered in the callback
// it gets.
static constexpr auto Usage =
    "  --console TEXT  with --dev: runs these console commands at the start; 'help' lists them\n";

static std::string commands;

int main(int count, char** arguments) {
    std::vector<char*> others; // options of the game itself
    for (int i = 0; i < count; ++i) {
        if (std::string_view(arguments[i]) == "--draft-region") // see tools/region
            return Debug::WriteRegionDraft(i + 1 < count ? arguments[i + 1] : "");
        // The ++i takes the text along, so neither reaches the game: "--dev --console help" leaves
        // --dev. Without a text, the command is "help".
        if (std::string_view(arguments[i]) == "--console")
            commands = i + 1 < count ? arguments[++i] : "help";
        else
            others.push_back(arguments[i]);
    }
    const int result = Game::RunProgram(static_cast<int>(others.size()), others.data(), [](Engine::Container& project) {
        Debug::RegisterArena();
        Engine::RegisterComponents<Debug::ConvertPointsToMesh>();
        Debug::InstallConsole(project);
        Game::GameInitializer::ChecksTables = true;
        if (!commands.empty()) Debug::TypeCommands(commands);
    });
    // --help stays among the game's options, so this text is added after RunProgram has returned.
    if (std::ranges::find(others, std::string_view("--help")) != others.end()) std::fputs(Usage, stdout);
    return result;
}
