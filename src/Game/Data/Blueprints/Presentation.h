#pragma once
// Tables for screens: communities, header bars, tooltips, haptics, sounds, deep links.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

struct CommunityRecord {
    std::string Id, IconAddressablePath, LinkAddress;
    bool DisableButtonAfterOpenLink = false;
    std::vector<PayoutRecord> Rewards; // for the first visit
    REFLECT(CommunityRecord, Id, IconAddressablePath, LinkAddress, DisableButtonAfterOpenLink, Rewards)
};
BLUEPRINT(CommunityBlueprint, "Community", std::string, CommunityRecord)

// Currencies in the header bar of a screen.
struct CurrencyHeaderRecord {
    std::string Id; // class name of the screen's presenter
    std::vector<std::string> CurrencyNames;
    bool IsShowExp = false, IsShowPowerPoint = false;
    std::vector<std::string> TextCurrencyNames;
    REFLECT(CurrencyHeaderRecord, Id, CurrencyNames, IsShowExp, IsShowPowerPoint, TextCurrencyNames)
};
BLUEPRINT(CurrencyHeaderBlueprint, "CurrencyHeader", std::string, CurrencyHeaderRecord)

struct CommonToolTipRecord {
    std::string Id, Title, Description, IconPath;
    REFLECT(CommonToolTipRecord, Id, Title, Description, IconPath)
};
BLUEPRINT(CommonToolTipBlueprint, "CommonToolTip", std::string, CommonToolTipRecord)

struct HapticPresetRecord {
    std::string Id;
    float Amplitude = 0, Frequency = 0, Duration = 0;
    REFLECT(HapticPresetRecord, Id, Amplitude, Frequency, Duration)
};
BLUEPRINT(HapticPresetBlueprint, "HapticPreset", std::string, HapticPresetRecord)

// A sound that a screen preloads.
struct SoundDataRecord {
    std::string SoundId, Address;
    bool DontDestroy = false; // kept when the screen closes
    REFLECT(SoundDataRecord, SoundId, Address, DontDestroy)
};
struct SoundLifecycleRecord {
    std::string Id, ScreenActive;
    std::vector<SoundDataRecord> SoundList;
    REFLECT(SoundLifecycleRecord, Id, ScreenActive, SoundList)
};
BLUEPRINT(SoundLifecycleBlueprint, "SoundLifecycle", std::string, SoundLifecycleRecord)

// An action of deep links.
struct DeepLinkRecord {
    std::string DeepLinkId, ActionId;
    std::string Value; // argument of the action: a text, a number or JSON
    REFLECT(DeepLinkRecord, DeepLinkId, ActionId, Value)
};
BLUEPRINT(DeepLinkBlueprint, "DeepLink", std::string, DeepLinkRecord)

// Deep link to where an asset can be obtained.
struct AssetToDeeplinkRecord {
    std::string Id, AssetType, AssetId, DeeplinkId;
    REFLECT(AssetToDeeplinkRecord, Id, AssetType, AssetId, DeeplinkId)
};
class AssetToDeeplinkBlueprint : public GenericBlueprintReaderByRow<std::string, AssetToDeeplinkRecord> {
public:
    BLUEPRINT_TABLE(AssetToDeeplinkBlueprint, "AssetToDeeplink")
    const std::string* GetDeeplinkId(std::string_view assetType, std::string_view assetId) const; // null: none
};

} // namespace Game
