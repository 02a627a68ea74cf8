#pragma once
// Data of the current game mode; in the open world, the selected hero.

namespace Game {

struct Character;
class UserDataManager;

struct IGameplayData {
    virtual ~IGameplayData() = default;
};
struct WayfarModeData final : IGameplayData {
    explicit WayfarModeData(Character* hero) : SelectedCharacter(hero) {}
    Character* SelectedCharacter; // null before the player has a hero
};

class GameplayDataController {
public:
    explicit GameplayDataController(const UserDataManager& user) : user(user) {}

    const std::shared_ptr<IGameplayData>& CurrentGameplayData() const { return current; }
    // Called when the play scene is entered, and when another hero is selected.
    std::shared_ptr<IGameplayData> InitialiseGameplayData();

private:
    const UserDataManager& user;
    std::shared_ptr<IGameplayData> current;
};

} // namespace Game
