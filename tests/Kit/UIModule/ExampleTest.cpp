// The examples for saved data, a screen and a test in docs/architecture.md compile and work.

#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/UIModule/ScreenPresenter.h"
#include "Support/Screens.h"

namespace Kit {
namespace {

// Takes one number from saved data to the screen and back. A press on the button lets the
// presenter raise the floor in the manager and then write the label again. InstallTower has to run
// before the screen is opened, since it binds the manager and registers the presenter.
struct TowerData {
    int Floor = 1;
    REFLECT(TowerData, Floor)
};
class TowerManager : public BaseDataManager<TowerData> {
public:
    void Climb() { ++Data->Floor; }
    int Floor() const { return Data->Floor; }
};

class TowerView : public BaseView {
public:
    Ref<Text> txtFloor;
    Ref<Button> btnClimb;
    REFLECT_DERIVED(TowerView, BaseView, txtFloor, btnClimb)
};
class TowerPresenter : public BaseScreenPresenter<TowerView> {
public:
    explicit TowerPresenter(TowerManager& tower) : tower(tower) {}
    void OnViewReady() override {
        subscriptions += View->btnClimb->OnClick.Subscribe([this] {
            tower.Climb();
            // The label does not watch the data, so each change has to be shown explicitly.
            ShowFloor();
        });
    }
    Task<> BindData() override {
        // Fills the label on opening, before any press.
        ShowFloor();
        return {};
    }

private:
    void ShowFloor() { View->txtFloor->Value = std::to_string(tower.Floor()); }
    TowerManager& tower;
};

void InstallTower(Container& container) {
    container.Bind<TowerManager>().NonLazy();
    RegisterScreens<TowerPresenter>();
}

TEST_F(ScreensTest, TheTowerIsClimbed) {
    InstallTower(project);
    Open<TowerPresenter>();
    // The floor starts at 1, so a single press gives 2.
    Press("btnClimb");
    EXPECT_EQ(TextOf("txtFloor"), "2");
}

} // namespace
} // namespace Kit
