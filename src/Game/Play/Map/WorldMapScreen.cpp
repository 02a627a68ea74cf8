/*
 * Fills the world map with the player's progress and turns clicks into region maps. BindData
 * refreshes the notes one by one through BindNoteData, which combines the region table with the
 * user's unlocks. Clicks on the notes and on the close button both end in OpenRegionMap, the one
 * place where this screen is left.
 */
#include "Game/Play/Map/WorldMapScreen.h"

#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Map/RegionMapScreen.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void WorldMapScreenPresenter::OnViewReady() {
    subscriptions += View->closeButton->OnClick.Subscribe([this] { OpenRegionMap(common.CurrentRegionId()); });
    for (RegionNote* note : Notes())
        subscriptions +=
            note->Owner().Get<Button>()->OnClick.Subscribe([this, note] { OpenRegionMap(note->RegionId); });
}

Task<> WorldMapScreenPresenter::BindData(const WorldMapScreenModel& model) {
    Localize(View->worldMapTitle, DefaultTable, Texts::WorldMapTitle);
    // Comes before CenterOn below, so that the reset can't undo the centring. If no note has the
    // focus id, the map stays as the reset left it.
    View->mover->Reset();
    const std::string focus = model.FocusRegionId.empty() ? common.CurrentRegionId() : model.FocusRegionId;
    for (RegionNote* note : Notes()) {
        BindNoteData(*note);
        if (note->RegionId == focus) View->mover->CenterOn(note->Owner().Get<RectTransform>()->AnchoredPosition);
    }
    return {};
}

void WorldMapScreenPresenter::BindNoteData(const RegionNote& note) {
    const RegionRecord& region = regions.GetDataById(note.RegionId);
    const bool isOpen = common.CheckRegionUnlock(note.RegionId);
    const bool isHere = note.RegionId == common.CurrentRegionId();
    note.Owner().Get<Button>()->Interactable = isOpen;
    note.NoteImage->Sprite = isOpen ? region.RegionIconPath : View->lockRegionSprite;
    note.LandImage->Color = isOpen ? Color{1, 1, 1, 1} : Color{0.62f, 0.7f, 0.86f, 1};
    note.markCurrent->SetActive(isHere);
    ShowSelectedHero(*note.face, user);
    // With levels 5 and 10, a region where the hero isn't reads "<color=white>Name</color>", then
    // "(5 - 10)" on the next line.
    SetLocalizedText(note.NoteText, Format("<color={0}>{1}</color>\n({2} - {3})", isHere ? "#8FE0A0" : "white",
                                           StringTables::Find(DefaultTable, region.RegionName),
                                           region.MinLevelRecommend, region.MaxLevelRecommend));
}

void WorldMapScreenPresenter::OpenRegionMap(const std::string& regionId) {
    // Locked notes aren't interactable, but the close button gets here without such a check.
    if (!common.CheckRegionUnlock(regionId)) return;
    Screens().OpenScreen<RegionMapScreenPresenter>(RegionMapScreenModel{regionId}).Forget();
    CloseView();
}

} // namespace Game
