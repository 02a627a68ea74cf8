/*
 * Builds the map of one region anew at each BindData and handles the taps on its pins. Zones come
 * from the running world if the hero is in that region, otherwise from a temporary world loaded
 * for the purpose. Their bounds define the conversion from world to map positions, on which
 * images, pins and the hero's marker depend, so they are computed first. A pin's button leads to
 * Teleport for lamps and to Follow for other points; both act through shared services and close
 * the map by signal, except where Follow refuses or stops tracking.
 */
#include "Game/Play/Map/RegionMapScreen.h"

#include "Engine/Scene/EntityScene.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Map/Minimap.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Play/Map/ZoneLocks.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// The parts leave their own image for a layer shared by all clouds. They no longer belong to the
// image's object, which is why SetUpMapImages records them separately for destruction.
void CloudController::SetOverlayLayer(Object& parent) {
    for (auto& part : {cloud, decor}) {
        if (part) part->SetParent(&parent);
    }
}

void CloudController::Show(bool isShown) {
    for (auto& part : {cloud, decor}) {
        if (part) part->SetActive(isShown);
    }
}

void RegionMapScreenPresenter::OnViewReady() {
    subscriptions += View->openWorldMapBtn->OnClick.Subscribe([this] {
        Screens().OpenScreen<WorldMapScreenPresenter>(WorldMapScreenModel{}).Forget();
        CloseView();
    });
    // Touching the map closes the open pin button.
    subscriptions += View->mover->OnTouched.Subscribe([this] { ShowButton(nullptr); });
}

namespace {
// Moves overlapping pins apart, so that each can be read and tapped.
void SpreadPins(const std::vector<Ref<Object>>& shown) {
    constexpr Vector2 room{156, 184}; // of one pin
    std::vector<RectTransform*> pins;
    for (const auto& object : shown) {
        // The list also holds map images and cloud parts, which must keep their places.
        if (object && object->Get<WorldMapInteractivePoint>()) pins.push_back(object->Get<RectTransform>());
    }
    // Separating one pair can push a pin into a third, so the pass is repeated. Eight rounds bound
    // the work; a dense crowd may still overlap a little.
    for (int round = 0; round < 8; ++round) {
        for (size_t i = 0; i < pins.size(); ++i) {
            for (size_t k = i + 1; k < pins.size(); ++k) {
                const Vector2 way = pins[k]->AnchoredPosition - pins[i]->AnchoredPosition;
                const Vector2 missing{room.x - std::abs(way.x), room.y - std::abs(way.y)};
                if (missing.x <= 0 || missing.y <= 0) continue;
                // Pushes along the axis with the smaller overlap, half for each pin. Pins 100
                // apart in x and 20 in y lack 56 and 164, so each moves 28 sideways. Pins at the
                // same spot count as positive and are parted too.
                const Vector2 push = missing.x < missing.y ? Vector2{way.x < 0 ? -missing.x : missing.x, 0}
                                                           : Vector2{0, way.y < 0 ? -missing.y : missing.y};
                pins[i]->AnchoredPosition = pins[i]->AnchoredPosition - push / 2;
                pins[k]->AnchoredPosition = pins[k]->AnchoredPosition + push / 2;
            }
        }
    }
}
} // namespace

Task<> RegionMapScreenPresenter::BindData(const RegionMapScreenModel& model) {
    regionId = model.RegionId.empty() ? common.CurrentRegionId() : model.RegionId;
    subscriptions += Signals().Subscribe<CloseWorldMapSignal>([this] { CloseView(); });
    Localize(View->regionNameTxt, DefaultTable, regions.GetDataById(regionId).RegionName);
    // Also clears the list, so the pins and images made below start a fresh one. An entry may
    // already be gone, hence the test.
    for (auto& object : std::exchange(shown, {})) {
        if (object) object->Destroy();
    }
    World& world = *worlds.WorldInstance();
    World abroad("Abroad"); // a world of its own: all regions use the coordinates around 0,0
    if (!IsHere()) LoadEntityScene(abroad, SceneId::Of(regions.GetDataById(regionId).RegionSceneName), false);
    // Zones hold copies of places and points, because the temporary world ends with this method.
    const std::vector<Zone> zones = ReadZones(IsHere() ? world : abroad);
    worldMapBound = {};
    // Locked zones count as well: the map covers the whole region, and the bounds must be complete
    // before anything is placed.
    for (const Zone& zone : zones) worldMapBound.Add(zone.Place);
    SetUpMapImages(zones);
    // Comes before the centring on hero or lamp, which it would otherwise undo.
    View->mover->Reset();
    for (const Zone& zone : zones) {
        if (!zone.IsOpen) continue;
        for (const InteractivePointBlob& point : zone.Points) CreatePointView(zone, point);
    }
    // Runs before ShowHero, so the hero's marker stays at his exact position.
    SpreadPins(shown);
    if (IsHere()) {
        ShowHero(world);
    } else {
        // The hero is elsewhere, so the view starts at the first unlocked lamp in zone order. If
        // there is none, it stays in the middle, where Reset has put it.
        for (const Zone& zone : zones) {
            auto lamp = std::ranges::find_if(zone.Points, [&](const InteractivePointBlob& point) {
                return point.PointType == PointTypeOption::Teleport && common.IsPointUnlock(point.PointId.ToString());
            });
            if (lamp == zone.Points.end()) continue;
            View->mover->CenterOn(worldMapBound.Convert3DTo2D(lamp->Position, View->mapImageHolder->Size()));
            break;
        }
    }
    return {};
}

bool RegionMapScreenPresenter::IsHere() const { return regionId == common.CurrentRegionId(); }

std::vector<RegionMapScreenPresenter::Zone> RegionMapScreenPresenter::ReadZones(World& world) const {
    const auto& rows = regions.GetDataById(regionId).ZoneRecords;
    std::vector<Zone> zones;
    world.ForEach([&](Entity section, const ZoneBlobComponent& place) {
        auto row = rows.find(place.ZoneId.ToString());
        // Sections of other regions and zones without a blueprint row are skipped, so Row is set
        // in every zone returned.
        if (place.RegionId != Name(regionId) || row == rows.end()) return;
        Zone& zone = zones.emplace_back();
        zone.Place = place;
        zone.Row = &row->second;
        zone.IsOpen = common.IsZoneUnlock(row->first, regionId);
        if (auto* points = world.Find<InteractivePointBlob>(section)) zone.Points = {points->begin(), points->end()};
    });
    return zones;
}

void RegionMapScreenPresenter::SetUpMapImages(const std::vector<Zone>& zones) {
    const Vector3 size = worldMapBound.Max - worldMapBound.Min;
    const float height = View->regionMapImg->Height();
    // Keeps the height and fits the width to the region's proportions: 300 by 200 metres at height
    // 1000 gives a width of 1500. A depth of zero leaves the size alone instead of dividing by it.
    if (size.z > 0) View->regionMapImg->SetSize({height * size.x / size.z, height});
    // Several zones may share an image, which is dark while one of them is locked.
    OrderedMap<std::string, bool> pictures;
    // A new entry starts as false, and one locked zone is enough to turn it true for good.
    for (const Zone& zone : zones) pictures[zone.Row->MapImageAddressable] |= !zone.IsOpen;
    for (const auto& [address, isDark] : pictures) {
        auto& clouds = Instantiate<CloudController>(address, &View->mapImageHolder->Owner());
        clouds.SetOverlayLayer(View->overLayLayer->Owner());
        clouds.Show(isDark);
        shown.insert(shown.end(), {&clouds.Owner(), clouds.cloud, clouds.decor});
    }
    View->overLayLayer->Owner().SetAsLast();
}

// Centred anchors and pivot make AnchoredPosition an offset from the holder's centre, which
// ShowButton's edge limit relies on. Adding the pin to the list here also ensures that the next
// BindData destroys it.
void RegionMapScreenPresenter::Place(Object& pin, Vector3 place) {
    auto& rect = pin.Require<RectTransform>();
    rect.AnchorMin = rect.AnchorMax = rect.Pivot = {0.5f, 0.5f};
    rect.AnchoredPosition = worldMapBound.Convert3DTo2D(place, View->mapImageHolder->Size());
    shown.emplace_back(&pin);
}

void RegionMapScreenPresenter::CreatePointView(const Zone& zone, const InteractivePointBlob& point) {
    const bool isKnown = common.IsPointUnlock(point.PointId.ToString());
    // Undiscovered points stay off the map unless their data marks them as seen from the start.
    if (!point.DefaultSeen && !isKnown) return;
    const bool isLamp = point.PointType == PointTypeOption::Teleport;
    const std::string address = Format("{0}Point", EnumText(point.PointType));
    auto* pin = &Instantiate<WorldMapInteractivePoint>(address, &View->mapImageHolder->Owner());
    Place(pin->Owner(), point.Position);
    // A point without a title of its own carries the zone's name.
    if (pin->txtZoneName)
        Localize(pin->txtZoneName, DefaultTable, point.Title.Empty() ? zone.Row->ZoneName : point.Title.ToString());
    if (isLamp) pin->btnPoint->Owner().SetActive(isKnown); // an unlit lamp has no button
    if (!isLamp && pin->label) {
        // The label names what a tap will do now, as Follow toggles the tracking.
        Localize(pin->label, DefaultTable,
                 tracking.HasTrackPoint(point.PointId.ToString()) ? Texts::WorldMapTrackableUnfollow
                                                                  : Texts::WorldMapTrackableFollow);
    }
    if (!pin->btnInteract) return;
    // A second tap on the open pin closes it.
    pin->btnPoint->OnClick.Add([this, pin] { ShowButton(open.Get() == pin ? nullptr : pin); });
    // The point is captured by value, since the zones it comes from are gone when BindData
    // returns.
    pin->btnInteract->OnClick.Add([this, point, isLamp] { isLamp ? Teleport(point) : Follow(point); });
}

void RegionMapScreenPresenter::ShowHero(World& world) {
    world.ForEach<With<CharacterTag>>([&](const WorldTransform& hero) {
        Object& pin = Instantiate("PlayerPoint", &View->mapImageHolder->Owner());
        Place(pin, hero.Position());
        ShowSelectedHero(*pin.Find("pin/face")->Get<Image>(), user);
        View->mover->CenterOn(pin.Get<RectTransform>()->AnchoredPosition);
    });
}

void RegionMapScreenPresenter::ShowButton(WorldMapInteractivePoint* point) {
    // At most one button is open. The reference can be empty after a rebind has destroyed the pin,
    // and null as argument just closes.
    if (open) open->btnInteract->Owner().SetActive(false);
    open = point;
    if (!point) return;
    auto& button = point->btnInteract->Owner().Require<RectTransform>();
    const float pin = point->Owner().Require<RectTransform>().AnchoredPosition.x;
    const float limit = (View->mapImageHolder->Width() - button.Width()) / 2 - 20; // from the map's centre
    // The clamp is done in map coordinates, then turned back into an offset from the pin. On a map
    // 1000 wide with a button of 300 the limit is 330, so a pin at 400 shifts its button by -70.
    button.AnchoredPosition.x = std::clamp(pin, -limit, limit) - pin;              // whole even at the map's edge
    button.Owner().SetActive(true);
    point->Owner().SetAsLast();
    View->mover->GlideTo(point->Owner().Get<RectTransform>()->AnchoredPosition); // so that no other button covers it
}

void RegionMapScreenPresenter::Teleport(const InteractivePointBlob& point) {
    Signals().Fire(CloseWorldMapSignal{});
    const Vector3 place = point.Position + BesideLamp;
    // The map is told to close before the teleport begins, so the callback captures the services
    // and copies of region and place, not this presenter.
    auto changeRegion = [&common = common, &tracking = tracking, &worlds = worlds, region = regionId, place] {
        // Within the same region, tracking and spawn point stay as they are.
        if (region == common.CurrentRegionId()) return;
        // The tracked point belongs to the region being left.
        tracking.RemoveTrackingPoint(*worlds.WorldInstance());
        common.SetCurrentRegionId(region);
        // In a region without a town the hero respawns beside the lamp at which he arrived.
        if (common.GetLastTeleportPosition() == Vector3()) common.SetLastSpawnPoint(place);
    };
    teleports.Teleport(place, {.OnComplete = [&teleports = teleports] { teleports.ForgetPortal(); },
                               .OnBeforeChangePos = changeRegion});
}

void RegionMapScreenPresenter::Follow(const InteractivePointBlob& point) {
    // Tracking works on the running world, which holds only the current region's points here, so
    // for another region a toast sends the player there first.
    if (!IsHere()) {
        const std::string& name = regions.GetDataById(regionId).RegionName;
        return toasts.ShowText(Texts::ToastMesGoToRegionToTrackZone, StringTables::Find(DefaultTable, name));
    }
    const std::string id = point.PointId.ToString();
    World& world = *worlds.WorldInstance();
    // Stopping keeps the map open and binds it again, which renews the pins' labels; starting
    // closes it so that the player can set off.
    if (tracking.HasTrackPoint(id)) {
        tracking.RemoveTrackingPoint(world);
        Screens().OpenScreen<RegionMapScreenPresenter>(RegionMapScreenModel{regionId}).Forget(); // binds again
        return;
    }
    tracking.AddTrackingPoint(world, {id, point.Position, EnumText(point.PointType)});
    Signals().Fire(CloseWorldMapSignal{});
}

// Covers the zone locks and both map screens with their components; the region gate has its own
// RegisterRegionGate.
void InstallMap(Container& project) {
    InstallZoneLocks(project);
    RegisterComponents<CloudController, IndicatorHandler, MapMover, MinimapHandler, RegionMapScreenView, RegionNote,
                       WorldMapInteractivePoint, WorldMapScreenView>();
    RegisterScreens<RegionMapScreenPresenter, WorldMapScreenPresenter>();
}

} // namespace Game
