/*
 * Declares the screen's data, its view and its presenter, and the component that ties a button on
 * the map to a region. The view has no list of regions: the presenter collects the RegionNote
 * components among its children, so the scene decides which regions appear.
 */
#pragma once
// World map: all regions. A tap on an unlocked region opens its map.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Play/Map/MapMover.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class RegionBlueprint;
class UserCommonManager;
class UserDataManager;

struct WorldMapScreenModel {
    std::string FocusRegionId; // empty: the current region
    REFLECT(WorldMapScreenModel, FocusRegionId)
};

class RegionNote final : public Component { // on the region's button
public:
    // Key for the region table, the unlock check and the comparison with the focused and the
    // current region.
    std::string RegionId;
    Ref<Text> NoteText;
    Ref<Image> NoteImage, LandImage;
    Ref<Object> markCurrent; // pin of the hero
    Ref<Image> face;         // the hero's, on the pin
    REFLECT(RegionNote, RegionId, NoteText, NoteImage, LandImage, markCurrent, face)
};

class WorldMapScreenView final : public BaseView {
public:
    Ref<RectTransform> viewPort, mapImageHolder;
    // Replaces the region's own icon while the region is locked.
    std::string lockRegionSprite;
    Ref<Button> closeButton;
    Ref<Text> worldMapTitle;
    Ref<MapMover> mover;
    REFLECT_DERIVED(WorldMapScreenView, BaseView, viewPort, mapImageHolder, lockRegionSprite, closeButton,
                    worldMapTitle, mover)
};

class WorldMapScreenPresenter final : public BaseScreenPresenter<WorldMapScreenView, WorldMapScreenModel> {
public:
    WorldMapScreenPresenter(UserCommonManager& common, const RegionBlueprint& regions, const UserDataManager& user)
        : common(common), regions(regions), user(user) {}
    void OnViewReady() override;
    Task<> BindData(const WorldMapScreenModel& model) override;

private:
    // Searches anew on each call. The click handlers keep the pointers they got, so the notes must
    // live as long as the subscriptions.
    std::vector<RegionNote*> Notes() const { return View->Owner().GetAllInChildren<RegionNote>(true); }
    void BindNoteData(const RegionNote& note);
    void OpenRegionMap(const std::string& regionId);

    // These three are references to objects owned elsewhere, which must outlive the presenter.
    UserCommonManager& common;
    const RegionBlueprint& regions;
    const UserDataManager& user;
};

} // namespace Game
