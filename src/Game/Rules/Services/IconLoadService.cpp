/*
 * Chooses between two ways to draw an asset's icon. Show asks the handlers in turn whether one
 * accepts the id and type; if so, and if there is a container, that handler's prefab is created
 * there and configured. Otherwise the picture gets a plain sprite from AssetService. Two handlers
 * are defined here, for hero shards and for tickets; they read the blueprints and fill the view
 * component found in the prefab.
 */
#include "Game/Rules/Services/IconLoadService.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/RectTransform.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/Services/AssetService.h"

namespace Game {

// The service keeps ownership of the returned handler. Null means that the asset has no composed
// icon, which is normal for plain sprites.
const IIconLoadHandler* IconLoadService::Find(const std::string& id, std::string_view type) const {
    auto found = std::ranges::find_if(handlers, [&](const auto& one) { return one->CanHandle(id, type); });
    return found == handlers.end() ? nullptr : found->get();
}

Name IconLoadService::GetSprite(const std::string& id, std::string_view type) const { return assets.GetIcon(id, type); }

void IconLoadService::LoadPrefabInto(const std::string& id, std::string_view type, Object& container,
                                     const std::string& level) const {
    // Emptied before the lookup, so an old icon disappears even if no handler accepts the new
    // asset.
    ClearContainer(&container);
    const IIconLoadHandler* handler = Find(id, type);
    if (!handler) return Log::Warning("[IconLoadService] No handler found for id={0} type={1}", id, type);
    handler->Configure(Instantiate(handler->GetPrefabAddress(), &container), id, level);
}

void IconLoadService::Show(const std::string& id, std::string_view type, Image& picture, Object* container,
                           const std::string& level) const {
    // Without a container this is false even for assets with a handler, so they fall back to their
    // sprite.
    const bool isComposed = container && HasHandler(id, type);
    // Picture and container are switched in opposite ways on each call, because a reused cell may
    // have shown the other kind before.
    picture.Owner().SetActive(!isComposed);
    if (container) container->SetActive(isComposed);
    if (isComposed) return LoadPrefabInto(id, type, *container, level);
    // Removes a prefab left by an earlier call; hiding the container alone would keep it alive.
    ClearContainer(container);
    picture.Sprite = GetSprite(id, type);
}

void HeroShardIconPrefabView::SetFrameByRarity(Rarity rarity) {
    auto frame = std::ranges::find(rarityToFrameSprites, rarity, &RarityToFrameSprite::rarity);
    // Without a usable entry the frame keeps the sprite it had.
    if (frame == rarityToFrameSprites.end() || frame->shardFrameSprite.Empty())
        return Log::Warning("[HeroShardIconPrefabView] No frame sprite found for rarity {0}", EnumText(rarity));
    shardFrame->Sprite = frame->shardFrameSprite;
}

namespace {

class HeroShardIconHandler final : public IIconLoadHandler {
public:
    explicit HeroShardIconHandler(const CharacterBlueprint& heroes) : heroes(heroes) {}
    bool CanHandle(const std::string& id, std::string_view type) const override {
        // Shards are currencies. One that no hero upgrades with is refused here and gets a plain
        // sprite.
        return type == "Currency" && HeroOf(id);
    }
    std::string_view GetPrefabAddress() const override { return "HeroShard"; }
    void Configure(Object& icon, const std::string& id, const std::string&) const override {
        auto* view = icon.GetInChildren<HeroShardIconPrefabView>(true);
        if (!view)
            return Log::Error(
                "[HeroShardIconHandler] Prefab 'HeroShard' is missing HeroShardIconPrefabView component.");
        // Relies on CanHandle having accepted the same id; for any other id HeroOf returns null.
        // LoadPrefabInto ensures this through Find.
        const CharacterRecord& hero = *HeroOf(id);
        view->heroAvatar->Sprite = hero.HeroAvatar;
        view->SetFrameByRarity(hero.HeroRarity);
        // Fills the container first, then shrinks to 85%, so a container 100 wide shows an icon 85
        // wide.
        icon.Require<RectTransform>().Stretch();
        icon.SetLocalScale({0.85f, 0.85f, 0.85f});
    }

private:
    const CharacterRecord* HeroOf(const std::string& shard) const {
        const CharacterRecord* owner = nullptr; // the last match
        for (const auto& [id, hero] : heroes) {
            // Heroes without a shard may have an empty id in the table, so an empty search must
            // not match them.
            if (!shard.empty() && hero.UpgradeShardId == shard) owner = &hero;
        }
        return owner;
    }

    const CharacterBlueprint& heroes;
};

class TicketShardIconHandler final : public IIconLoadHandler {
public:
    TicketShardIconHandler(const ExpeditionMapTicketBlueprint& tickets, const ExpeditionContentBlueprint& contents,
                           const AssetService& assets)
        : tickets(tickets), contents(contents), assets(assets) {}
    // Accepts every ticket, even an unknown id; Configure then leaves the prefab as it was made.
    bool CanHandle(const std::string&, std::string_view type) const override { return type == "Ticket"; }
    std::string_view GetPrefabAddress() const override { return "TicketShard"; }
    void Configure(Object& icon, const std::string& id, const std::string& level) const override {
        auto* view = icon.GetInChildren<TicketShardIconPrefabView>(true);
        if (!view) return Log::Error("[TicketShardIconHandler] Prefab 'TicketShard' has no TicketShardIconPrefabView");
        const auto* ticket = tickets.TryGetValue(id);
        const auto* content = ticket ? contents.TryGetValue(ticket->ContentId) : nullptr;
        if (!content) return;
        // Levels are text keys. A caller that gives none gets the frame of level "1".
        auto row = content->ContentLevel.find(level.empty() ? "1" : level);
        if (row == content->ContentLevel.end())
            return Log::Error("[TicketShardIconHandler] Missing content level '{0}' for contentId={1}", level,
                              ticket->ContentId);
        view->ticketAvatar->Sprite = ticket->Icon;
        view->shardFrame->Sprite = assets.GetAssetRarityBg(row->second.StartTicketRarity);
    }

private:
    const ExpeditionMapTicketBlueprint& tickets;
    const ExpeditionContentBlueprint& contents;
    const AssetService& assets;
};

} // namespace

// IconLoadService takes the bound handlers as a list, so a further kind of composed icon needs a
// handler bound here and its view registered, with no change to the service.
void InstallIcons(Container& project) {
    RegisterComponents<HeroShardIconPrefabView, TicketShardIconPrefabView>();
    project.BindInterfacesAndSelf<HeroShardIconHandler, IIconLoadHandler>();
    project.BindInterfacesAndSelf<TicketShardIconHandler, IIconLoadHandler>();
    project.Bind<IconLoadService>();
}

} // namespace Game
