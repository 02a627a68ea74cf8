#pragma once
// Loads asset icons: one sprite, or a prefab of several images (hero shards, tickets).
//
//     icons.Show(asset.AssetId, asset.AssetType, *View->assetIcon, View->iconContainer);      // icons: an IconLoadService&

#include "Engine/Inject/Container.h"
#include "Engine/UI/Image.h"
#include "Game/Data/Blueprints/Basics.h"
#include "Kit/UIModule/ItemPresenter.h"

namespace Game {

class AssetService;

class IIconLoadHandler {
public:
    virtual ~IIconLoadHandler() = default;
    virtual bool CanHandle(const std::string& id, std::string_view type) const = 0;
    virtual std::string_view GetPrefabAddress() const = 0;
    virtual void Configure(Object& icon, const std::string& id, const std::string& level) const = 0;
};

class IconLoadService {
public:
    IconLoadService(const AssetService& assets, std::vector<std::shared_ptr<IIconLoadHandler>> handlers)
        : assets(assets), handlers(std::move(handlers)) {}

    // Uses the container for a prefab and the picture for a sprite. Without a container the picture shows everything.
    void Show(const std::string& id, std::string_view type, Image& picture, Object* container,
              const std::string& level = "") const;

    bool HasHandler(const std::string& id, std::string_view type) const { return Find(id, type) != nullptr; }
    void LoadPrefabInto(const std::string& id, std::string_view type, Object& container,
                        const std::string& level = "") const;
    Name GetSprite(const std::string& id, std::string_view type) const;
    static void ClearContainer(const Object* container) {
        if (container) container->DestroyChildren();
    }

private:
    const IIconLoadHandler* Find(const std::string& id, std::string_view type) const; // the first handler for the asset

    const AssetService& assets;
    std::vector<std::shared_ptr<IIconLoadHandler>> handlers;
};

struct RarityToFrameSprite {
    Rarity rarity = Rarity::None;
    Name shardFrameSprite;
    REFLECT(RarityToFrameSprite, rarity, shardFrameSprite)
};
class HeroShardIconPrefabView final : public TViewMono {
public:
    Ref<Image> shardFrame, heroAvatar;
    std::vector<RarityToFrameSprite> rarityToFrameSprites;
    REFLECT(HeroShardIconPrefabView, shardFrame, heroAvatar, rarityToFrameSprites)

    void SetFrameByRarity(Rarity rarity);
};
class TicketShardIconPrefabView final : public TViewMono {
public:
    Ref<Image> shardFrame, ticketAvatar;
    REFLECT(TicketShardIconPrefabView, shardFrame, ticketAvatar)
};

void InstallIcons(Container& project);

} // namespace Game
