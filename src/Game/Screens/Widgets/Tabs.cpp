/*
 * Switches contents and graphics with a toggle and tracks the open tab of a group. A change runs
 * OnTabActive, which activates the contents, updates the transitions and then notifies the
 * callbacks. TabGroup listens to the same event and reports a newly opened tab through OnChange.
 */
#include "Game/Screens/Widgets/Tabs.h"

#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Rules/Sound/GameSoundServices.h"

namespace Game {

void TabTransition::Show(bool isOn) const {
    Object& shown = Target ? Target->Owner() : Owner();
    if (auto* image = ChangeSprite ? shown.Get<Image>() : nullptr) image->Sprite = isOn ? ActiveSprite : InactiveSprite;
    if (auto* text = ChangeColor ? shown.GetInChildren<Text>(true) : nullptr)
        text->Color = isOn ? ActiveColor : InactiveColor;
}

void Tab::Awake() {
    if (!Group) Group = Owner().GetInParents<ToggleGroup>(true);
    OnChanged.AddPermanent([this](bool isOn) { OnTabActive(isOn); });
    // Applies the initial state without waiting for a change.
    OnTabActive(IsOn);
}

void Tab::OnEnable() {
    Toggle::OnEnable();
    UpdateTransition(IsOn);
}

void Tab::OnTabActive(bool isOn) {
    for (const Ref<Object>& content : contents) {
        if (content) content->SetActive(isOn);
    }
    UpdateTransition(isOn);
    if (OnTab) OnTab(isOn);
    // Runs over a copy, since a callback may alter `contents`. All objects are already switched by
    // then.
    for (const Ref<Object>& content : std::vector(contents)) {
        if (auto* page = content ? content->Get<ITabContent>() : nullptr) page->OnTab(isOn);
    }
}

void Tab::UpdateTransition(bool isOn) {
    for (TabTransition* transition : Owner().GetAllInChildren<TabTransition>(true)) {
        // Transitions of a tab nested inside this one belong to that tab.
        if (transition->Owner().GetInParents<Tab>(true) == this) transition->Show(isOn);
    }
    if (!isOn) return;
    if (bringToBottom)
        Owner().SetAsFirst();
    else if (bringToFront)
        Owner().SetAsLast();
}

void TabGroup::FindTabs() {
    if (!tabs.empty()) return;
    for (Tab* tab : Owner().GetAllInChildren<Tab>(true)) {
        // Open may run before a tab's Awake has set its Group, so the same parent search is
        // repeated here. Tabs of nested groups are left out.
        const ToggleGroup* group = tab->Group ? tab->Group.Get() : tab->Owner().GetInParents<ToggleGroup>(true);
        if (group == this) tabs.emplace_back(tab);
    }
}

void TabGroup::Open(int index) {
    FindTabs();
    for (int i = 0; i < static_cast<int>(tabs.size()); ++i) tabs[i]->Set(i == index);
}

void TabGroup::Start() {
    FindTabs();
    for (const Ref<Tab>& tab : tabs) {
        if (!tab) continue;
        subscriptions += tab->OnChanged.Subscribe([this](bool isOn) {
            if (isOn) Follow();
        });
    }
    // Reports the tab that is on from the start.
    Follow();
}

void TabGroup::Follow() {
    auto open = std::ranges::find_if(tabs, [](const Ref<Tab>& tab) { return tab && tab->IsOn; });
    if (open == tabs.end() || *open == currentTab) return;
    // `currentTab` is still null for the first tab, which therefore opens without a sound.
    if (currentTab) PlayEffect("tab");
    currentTab = *open;
    OnChange.Invoke(*currentTab);
}

} // namespace Game
