#pragma once
// Pages of which one is open. A tab is a switch that shows its page while it is on and looks different then:
//
//     tabs  TabGroup
//         tabBag  Tab IsOn=true contents=bag bringToFront=true  Image
//             + TabTransition ChangeSprite=true ActiveSprite=tab_on InactiveSprite=tab_off
//         tabStore  Tab contents=store,scales  Image
//
//     tabs->OnChange.Add([this](Tab& tab) { … });
//     tabs->Open(1);

#include "Engine/UI/Toggle.h"

namespace Game {

// One thing that changes with its tab: the picture of an image, the colour of a text. It lies on the tab or below it.
class TabTransition final : public Component {
public:
    Ref<Graphic> Target; // without one, that of the same object
    bool ChangeSprite = false, ChangeColor = false;
    Name ActiveSprite, InactiveSprite;
    Color ActiveColor, InactiveColor;
    REFLECT(TabTransition, Target, ChangeSprite, ChangeColor, ActiveSprite, InactiveSprite, ActiveColor, InactiveColor)

    void Show(bool isOn) const;
};

// A page that wants to know whether it is open.
struct ITabContent {
    virtual ~ITabContent() = default;
    virtual void OnTab(bool isOn) = 0;
};

class Tab final : public Toggle {
public:
    std::vector<Ref<Object>> contents;
    bool bringToBottom = false, bringToFront = false; // among its siblings, when it comes on
    REFLECT_DERIVED(Tab, Toggle, contents, bringToBottom, bringToFront)

    std::function<void(bool)> OnTab;

    void Awake() override;
    void OnEnable() override;

private:
    void OnTabActive(bool isOn);
    void UpdateTransition(bool isOn);
};

class TabGroup final : public ToggleGroup {
public:
    std::vector<Ref<Tab>> tabs; // without any, those below it
    REFLECT_DERIVED(TabGroup, ToggleGroup, tabs)

    Tab* CurrentTab() const { return currentTab; }
    void Open(int index);     // also before the group is in sight
    Listeners<Tab&> OnChange; // another one is open; also the first one, when the group starts

    void Start() override;

private:
    void FindTabs();
    void Follow();

    Ref<Tab> currentTab;
    Subscriptions subscriptions;
};

} // namespace Game
