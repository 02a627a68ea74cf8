#pragma once
// Tabs: a tab is a toggle that shows its content while it is on.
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

// Changes a graphic with its tab: the sprite of an image, the colour of a text. On the tab's object or below it.
class TabTransition final : public Component {
public:
    Ref<Graphic> Target; // null: the graphic of this object
    bool ChangeSprite = false, ChangeColor = false;
    Name ActiveSprite, InactiveSprite;
    Color ActiveColor, InactiveColor;
    REFLECT(TabTransition, Target, ChangeSprite, ChangeColor, ActiveSprite, InactiveSprite, ActiveColor, InactiveColor)

    void Show(bool isOn) const;
};

// Content that is notified when its tab opens or closes.
struct ITabContent {
    virtual ~ITabContent() = default;
    virtual void OnTab(bool isOn) = 0;
};

class Tab final : public Toggle {
public:
    std::vector<Ref<Object>> contents;
    bool bringToBottom = false, bringToFront = false; // draw order when the tab opens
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
    std::vector<Ref<Tab>> tabs; // empty: all tabs below the group
    REFLECT_DERIVED(TabGroup, ToggleGroup, tabs)

    Tab* CurrentTab() const { return currentTab; }
    void Open(int index);     // also works before the group is active
    Listeners<Tab&> OnChange; // the open tab has changed; also called for the first one

    void Start() override;

private:
    void FindTabs();
    void Follow();

    Ref<Tab> currentTab;
    Subscriptions subscriptions;
};

} // namespace Game
