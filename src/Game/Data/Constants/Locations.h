/*
 * Names the places that rewards come from and payments go to, and tells which of them yield loot.
 * IsLooted reads the same constants that callers pass as tags, so both sides agree on the
 * spelling.
 */
#pragma once
// Location tags of transactions (source of a reward, purpose of a payment), for analytics.

namespace Game::StaticValue::Location {

// The two prefixes end in an underscore and need a suffix to form a full tag.
inline constexpr char BuildingPrefix[] = "building_", EventPrefix[] = "event_", Dungeon[] = "dungeon",
                      Tower[] = "tower", Defender[] = "defender", BattlePass[] = "battlepass",
                      BattlePassPremium[] = "battlepass_premium", Trading[] = "trading", Wayfar[] = "wayfar",
                      Inventory[] = "inventory", UnlockHero[] = "unlock_hero", LevelupHero[] = "promote_hero",
                      HeroDeath[] = "hero_death", RerollItemModifier[] = "reroll_item_modifier",
                      UpgradeItem[] = "upgrade_item", UpgradeItemStar[] = "upgrade_item_star",
                      UpgradeItemRarity[] = "upgrade_item_rarity", ExpandInventory[] = "expand_inventory",
                      UpgradeBackpack[] = "upgrade_backpack", SwapItem[] = "swap_item", POI[] = "poi",
                      UnlockZonePoint[] = "unlock_zone_point", Mine[] = "mine", Community[] = "community",
                      MailBoxClaim[] = "mailbox_claim";
// Rewards with these tags count as loot.
inline bool IsLooted(std::string_view location) {
    // Compares whole texts, case included: "dungeon" is loot, but a prefixed tag such as
    // "event_dungeon" is not.
    return location == Dungeon || location == Wayfar || location == POI || location == Mine;
}

} // namespace Game::StaticValue::Location
