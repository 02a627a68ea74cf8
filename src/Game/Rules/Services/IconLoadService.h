#pragma once
// Most things are one picture. Some are put together: a piece of a hero is his face in the frame of his rarity, a
// ticket lies on the card of what it promises. Whoever shows things has a place for either:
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

    // In the container if it is put together, else as the picture. Without a container everything is a picture.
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
    const IIconLoadHandler* Find(const std::string& id, std::string_view type) const; // the first who can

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
