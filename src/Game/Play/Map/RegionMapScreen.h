#pragma once
// Map of one region: its zones, clouds over locked ones, the hero, and the map points that he has discovered. Lit lamps
// are teleport targets; other points can be tracked.

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Game/Play/Map/MapMover.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/WorldMap/WorldMap.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class RegionBlueprint;
class ToastMessageService;
class UserCommonManager;
class UserDataManager;
struct ZoneRecord;

struct RegionMapScreenModel {
    std::string RegionId; // empty: the current region
    REFLECT(RegionMapScreenModel, RegionId)
};

class RegionMapScreenView final : public BaseView {
public:
    Ref<RectTransform> regionMapImg, viewPort, mapImageHolder, overLayLayer;
    Ref<Button> closeBtn, openWorldMapBtn;
    Ref<Text> regionNameTxt;
    Ref<MapMover> mover;
    REFLECT_DERIVED(RegionMapScreenView, BaseView, regionMapImg, viewPort, mapImageHolder, overLayLayer, closeBtn,
                    openWorldMapBtn, regionNameTxt, mover)
};

// Clouds over the map image of a locked zone.
class CloudController final : public Component {
public:
    Ref<Object> cloud, decor;
    REFLECT(CloudController, cloud, decor)

    void SetOverlayLayer(Object& parent);
    void Show(bool isShown);
};

// Map pin. A tap shows its button, which teleports the hero or tracks the point.
class WorldMapInteractivePoint final : public Component {
public:
    Ref<Button> btnPoint, btnInteract;
    Ref<Text> label, txtZoneName;
    REFLECT(WorldMapInteractivePoint, btnPoint, btnInteract, label, txtZoneName)
};

class RegionMapScreenPresenter final : public BaseScreenPresenter<RegionMapScreenView, RegionMapScreenModel> {
public:
    RegionMapScreenPresenter(WayfarWorldController& worlds, UserCommonManager& common, const RegionBlueprint& regions,
                             TeleportManager& teleports, WorldMapRuntimeManager& tracking, ToastMessageService& toasts,
                             const UserDataManager& user)
        : worlds(worlds), common(common), regions(regions), teleports(teleports), tracking(tracking), toasts(toasts),
          user(user) {}
    void OnViewReady() override;
    Task<> BindData(const RegionMapScreenModel& model) override;

private:
    struct Zone {
        ZoneBlobComponent Place;
        std::vector<InteractivePointBlob> Points;
        const ZoneRecord* Row = nullptr;
        bool IsOpen = false;
    };
    bool IsHere() const; // shows the current region
    std::vector<Zone> ReadZones(World& world) const;
    void SetUpMapImages(const std::vector<Zone>& zones);
    void CreatePointView(const Zone& zone, const InteractivePointBlob& point);
    void ShowHero(World& world);
    void ShowButton(WorldMapInteractivePoint* point);
    void Teleport(const InteractivePointBlob& point);
    void Follow(const InteractivePointBlob& point);
    void Place(Object& pin, Vector3 place);

    WayfarWorldController& worlds;
    UserCommonManager& common;
    const RegionBlueprint& regions;
    TeleportManager& teleports;
    WorldMapRuntimeManager& tracking;
    ToastMessageService& toasts;
    const UserDataManager& user;

    std::string regionId;
    WorldMapBoundCalculator worldMapBound;
    std::vector<Ref<Object>> shown; // pins and images; the next BindData destroys them
    Ref<WorldMapInteractivePoint> open;
};

void InstallMap(Container& project);

} // namespace Game
