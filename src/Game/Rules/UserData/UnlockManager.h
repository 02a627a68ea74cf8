/*
 * Gives named access to the unlocks and limits in the player's profile. It keeps no copy: each
 * call goes through UserDataManager to its Data, which therefore has to exist first. The setters
 * change only the profile in memory; they neither save it nor fire a signal.
 */
#pragma once
// Unlocked features, and level and capacity limits of heroes, items, storage and backpack. Saved in the profile.
//
//     if (unlocks.IsFeatureUnlocked("afk")) …

#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

class UnlockManager {
public:
    explicit UnlockManager(UserDataManager& user) : user(user) {}

    bool IsFeatureUnlocked(std::string_view featureId) const { return Profile().UnlockedFeatures.contains(featureId); }
    // The features form a set, so adding one again changes nothing.
    void TryAddNewUnlockFeature(const std::string& featureId) { Profile().UnlockedFeatures.insert(featureId); }
    // Returns the saved map itself, so a caller's changes go straight into the profile.
    OrderedMap<std::string, OrderedSet<std::string>>& GetAppliedFeature() {
        return Profile().AppliedFeaturesByProgress;
    }
    bool IsOneTimeProgressCompleted(const std::string& id) const { return Profile().CompletedProgressIds.contains(id); }
    void SaveOneTimeProgressCompleted(const std::string& id) { Profile().CompletedProgressIds.insert(id); }

    int GetBaseHeroLevelCap() const { return Profile().MaxBaseHeroLevel; }
    // Replaces the cap without comparing, so a lower value lowers it.
    void SaveBaseHeroLevelCap(int cap) { Profile().MaxBaseHeroLevel = cap; }
    // A base cap of 20 with 5 additional levels gives 25.
    int GetTotalHeroLevelCap() const { return Profile().MaxBaseHeroLevel + Profile().MaxAdditionalHeroLevel; }
    int GetBaseItemLevelCap() const { return Profile().MaxBaseItemLevel; }
    void SaveBaseItemLevelCap(int cap) { Profile().MaxBaseItemLevel = cap; }
    int GetTotalItemLevelCap() const { return Profile().MaxBaseItemLevel + Profile().MaxAdditionalItemLevel; }
    int GetAdditionalInventorySlotCap() const { return Profile().MaxAdditionalInventorySlot; }
    void SaveAdditionalInventorySlotCap(int cap) { Profile().MaxAdditionalInventorySlot = cap; }
    int GetAdditionalBackpackSlotCap() const { return Profile().MaxAdditionalBackpackSlot; }
    void SaveAdditionalBackpackSlotCap(int cap) { Profile().MaxAdditionalBackpackSlot = cap; }
    // Cells that can be unlocked beyond the starting ones.
    int GetCurrentUnlockBackpackSlotCount() const { return Profile().MaxAdditionalBackpackSlot; }

private:
    // Looked up at each call and not cached, so a replaced Data object is picked up.
    UserProfile& Profile() const { return *user.Data; }

    UserDataManager& user;
};

} // namespace Game
