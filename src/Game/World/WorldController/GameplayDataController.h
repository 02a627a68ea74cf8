#pragma once
// What the mode that is being played has to know beside the world. In the open world it is who plays.

namespace Game {

struct Character;
class UserDataManager;

struct IGameplayData {
    virtual ~IGameplayData() = default;
};
struct WayfarModeData final : IGameplayData {
    explicit WayfarModeData(Character* hero) : SelectedCharacter(hero) {}
    Character* SelectedCharacter; // none before the player has one
};

class GameplayDataController {
public:
    explicit GameplayDataController(const UserDataManager& user) : user(user) {}

    const std::shared_ptr<IGameplayData>& CurrentGameplayData() const { return current; }
    // Anew for the hero who is selected now: whenever the play scene is entered, and when another hero takes over.
    std::shared_ptr<IGameplayData> InitialiseGameplayData();

private:
    const UserDataManager& user;
    std::shared_ptr<IGameplayData> current;
};

} // namespace Game
