// Operations that are still to be written.
#include "Engine/Base/Error.h"
#include "Game/Services/PayServices.h"
#include "Game/UserData/BackpackShapes.h"
#include "Game/UserData/InventoryManager.h"
#include "Game/UserData/ItemService.h"
#include "Game/UserData/SynergyManager.h"
#include "Game/UserData/UserCommonManager.h"
#include "Game/UserData/UserDataManager.h"

namespace Game {

namespace {
// Throws an Error whose text names the operation, so Missing("GetUpgradeCost") reads
// "GetUpgradeCost is not written yet". Only the text handed in appears there, neither the class
// nor the arguments. The noreturn mark belongs to the contract: the methods below that promise a
// value end without a return statement, and if this function ever came back, control would run off
// their end, which is undefined behaviour in C++. Whoever changes the body must keep it throwing
// on every path.
[[noreturn]] void Missing(std::string_view operation) { throw Error("{0} is not written yet", operation); }
} // namespace

// The parameters here and below carry no names because nothing reads them. An item passed by
// reference is therefore unchanged when the Error reaches the caller.
void ItemService::GenerateStat(Item&, bool) { Missing("GenerateStat"); }
void ItemService::GenerateMainStats(Item&) { Missing("GenerateMainStats"); }
void ItemService::GenerateSubStats(Item&) { Missing("GenerateSubStats"); }
void ItemService::ReCalculateSubStat(Item&) { Missing("ReCalculateSubStat"); }
void ItemService::EnsureSubStatsForCurrentRarity(Item&) { Missing("EnsureSubStatsForCurrentRarity"); }
void ItemService::ApplyRarityUpgrade(Item&, Rarity) { Missing("ApplyRarityUpgrade"); }
// The Error takes the place of a number, so a caller cannot mistake a zero for a real value and
// carry it on into its sums.
float ItemService::CalculateStatValue(const Item&, float, std::string_view) const { Missing("CalculateStatValue"); }
float ItemService::GetRarityMainStatModifier(Rarity) const { Missing("GetRarityMainStatModifier"); }
float ItemService::GetRaritySubStatModifier(Rarity) const { Missing("GetRaritySubStatModifier"); }
int ItemService::GetSubStatCount(Rarity) const { Missing("GetSubStatCount"); }
// An empty optional and an Error are different answers. Testing has_value() does not help a caller
// here, since the call gives back no optional at all; only a handler sees the outcome.
std::optional<std::pair<std::string, float>> ItemService::RandomEquipmentStat(const std::string&,
                                                                              const std::vector<std::string>&) {
    Missing("RandomEquipmentStat");
}
void ItemService::ModifierRoll(Item&, const std::vector<int>&, bool) { Missing("ModifierRoll"); }
void ItemService::PremiumModifierRoll(Item&) { Missing("PremiumModifierRoll"); }
// No co_await or co_return stands in this body, so it is a plain function and not a coroutine. The
// Error leaves the call itself, before there is a Task to await, and a try block around a later
// await alone does not see it. The same goes for the Task methods of UserDataManager further down.
// The parameters come by value, which matters once such a body is a coroutine: values live on in
// its frame across a suspension, while a reference could outlast what it refers to.
Task<bool> ItemService::ModifierQuickReroll(std::shared_ptr<Item>, std::vector<int>, int, std::vector<CostRecord>) {
    Missing("ModifierQuickReroll");
}
BonusStatRecord ItemService::GenerateItemModifier(const Item&, int) { Missing("GenerateItemModifier"); }
std::string ItemService::RandomModifier(int, Blueprints::ItemType) { Missing("RandomModifier"); }
int ItemService::GetTotalModifierCount(const Item&) const { Missing("GetTotalModifierCount"); }
// The elements are plain pointers, so holding on to the returned vector would keep no record
// alive. Whoever stores them longer must know that their owner lives as long.
std::vector<const ItemModifierRecord*> ItemService::GetPossibleModifierPool(const Item&) {
    Missing("GetPossibleModifierPool");
}
int ItemService::CalculatePower(Item&) { Missing("CalculatePower"); }
float ItemService::GetBonusMultiplyPower(const Item&) const { Missing("GetBonusMultiplyPower"); }
std::vector<CostRecord> ItemService::GetUpgradeCost(const std::string&, int, const std::string&) const {
    Missing("GetUpgradeCost");
}
// Takes the same argument types as GetUpgradeCost but does not call it. An Error that names
// GetUpgradeCost has therefore not come by way of this check.
bool ItemService::CheckCanUpgrade(const std::string&, int, const std::string&) const { Missing("CheckCanUpgrade"); }
std::vector<CostRecord> ItemService::GetRerollCost(const std::string&, const std::string&, int) const {
    Missing("GetRerollCost");
}
std::vector<PayoutRecord> ItemService::GetSalvagePayout(const Item&, float) const { Missing("GetSalvagePayout"); }
// Four managers have a method of this name: InventoryManager, SynergyManager, UserCommonManager
// and UserDataManager. Their Errors read exactly alike, so only the call stack tells which one was
// reached.
void InventoryManager::OnDataInitialized() { Missing("OnDataInitialized"); }
// Both overloads hand the same name to Missing, so the text does not tell them apart. This one
// takes the item's description as eight separate values, the next one an Item that already exists.
void InventoryManager::AddItemToStorage(const std::string&, const std::string&, int, int, Rarity, const std::string&,
                                        bool, bool) {
    Missing("AddItemToStorage");
}
// The pointer comes by value. A caller that copies it in still has its item after the Error; one
// that moves its only pointer in loses the item, because the parameter is destroyed while the
// stack unwinds.
void InventoryManager::AddItemToStorage(std::shared_ptr<Item>, const std::string&, bool) {
    Missing("AddItemToStorage");
}
bool InventoryManager::CheckCanAddItem() const { Missing("CheckCanAddItem"); }
bool InventoryManager::ValidateCanAddItem(const std::string&, bool) const { Missing("ValidateCanAddItem"); }
void InventoryManager::RemoveItemFromStorage(const std::string&, const std::string&) {
    Missing("RemoveItemFromStorage");
}
// Throws just as RemoveItemFromStorage does and does not answer false, so an if around the call is
// no replacement for a handler.
bool InventoryManager::TryRemove(const std::string&, const std::string&) { Missing("TryRemove"); }
// Nothing is taken out before the Error. In a caller that empties several stores in a row, the
// steps after this one do not run unless the Error is caught in between.
void InventoryManager::RemoveAll() { Missing("RemoveAll"); }
void InventoryManager::ClearAllItems() { Missing("ClearAllItems"); }
bool InventoryManager::HaveItem(const std::string&) const { Missing("HaveItem"); }
bool InventoryManager::HaveItemWithBlueprintId(const std::string&) const { Missing("HaveItemWithBlueprintId"); }
std::shared_ptr<Item> InventoryManager::GetSpecificItem(const std::string&) const { Missing("GetSpecificItem"); }
std::vector<std::shared_ptr<Item>> InventoryManager::GetItemFromId(const std::string&, bool) const {
    Missing("GetItemFromId");
}
std::vector<std::shared_ptr<Item>> InventoryManager::GetAllAvailableItems() const { Missing("GetAllAvailableItems"); }
void InventoryManager::ChangeItemEquipState(const std::string&, bool) { Missing("ChangeItemEquipState"); }
// The pointer type leaves room for null as an answer, which the reference returned by
// GetItemRecord does not. Callers of the two differ in that: only the pointer can be tested. Both
// throw here, so no null comes back either.
const ItemRecord* InventoryManager::FindItemRecord(const std::string&) const { Missing("FindItemRecord"); }
const ItemRecord& InventoryManager::GetItemRecord(const std::string&) const { Missing("GetItemRecord"); }
Blueprints::ItemType InventoryManager::GetItemType(const std::string&) const { Missing("GetItemType"); }
std::vector<Blueprints::ItemType> InventoryManager::GetAllItemTypes() const { Missing("GetAllItemTypes"); }
std::vector<const ItemRecord*> InventoryManager::GetAllItemRecords(Blueprints::ItemType) const {
    Missing("GetAllItemRecords");
}
int InventoryManager::GetTotalItemRecordAmount(Blueprints::ItemType) const { Missing("GetTotalItemRecordAmount"); }
void InventoryManager::AddItemToCollection(const std::string&) { Missing("AddItemToCollection"); }
std::vector<const ItemRecord*> InventoryManager::GetCollectionItemRecords(Blueprints::ItemType) const {
    Missing("GetCollectionItemRecords");
}
void InventoryManager::SetUnlockCollections(bool) { Missing("SetUnlockCollections"); }
void InventoryManager::CheckCurrentCollectionLevel(bool) { Missing("CheckCurrentCollectionLevel"); }
void InventoryManager::AddExpeditionTicket(const std::shared_ptr<Ticket>&) { Missing("AddExpeditionTicket"); }
std::shared_ptr<Ticket> InventoryManager::GetExpeditionTicket(const std::string&) const {
    Missing("GetExpeditionTicket");
}
void InventoryManager::RemoveExpeditionTicket(const std::string&) { Missing("RemoveExpeditionTicket"); }
int InventoryManager::RemoveAllExpeditionTickets() { Missing("RemoveAllExpeditionTickets"); }
std::vector<TicketGroupInfo> InventoryManager::GetTicketGroupCounts() const { Missing("GetTicketGroupCounts"); }
// Const protects the manager but not the Ticket, which comes by plain reference and may be changed
// through it. It stays as it was here, since the throw is the first thing that happens.
void InventoryManager::AttachRecord(Ticket&) const { Missing("AttachRecord"); }
void SynergyPayoutManager::Initialize() { Missing("Initialize"); }
// The name and the pointer type suggest a null for an unknown key, yet the Error comes for every
// key, so a null check after the call is not reached.
const ISynergyPayoutService* SynergyPayoutManager::TryGetSynergyPayoutService(std::string_view) const {
    Missing("TryGetSynergyPayoutService");
}
std::vector<BonusStatRecord> SynergyPayoutManager::GetSynergyBonusStat(const SynergyCalculate&,
                                                                       const SynergyAsset&) const {
    Missing("GetSynergyBonusStat");
}
int SynergyPayoutManager::GetPayoutMultiplier(const SynergyCalculate&) const { Missing("GetPayoutMultiplier"); }
void SynergyManager::OnDataInitialized() { Missing("OnDataInitialized"); }
void SynergyManager::InitSynergy() { Missing("InitSynergy"); }
void SynergyManager::RefreshSynergy() { Missing("RefreshSynergy"); }
SynergyLevel SynergyManager::GetCurrentTrait(const std::string&) const { Missing("GetCurrentTrait"); }
int SynergyManager::GetCurrentActiveSynergyCount() const { Missing("GetCurrentActiveSynergyCount"); }
void SynergyManager::AddTraitBonusPayout(const SynergyLevel&) { Missing("AddTraitBonusPayout"); }
void UserCommonManager::OnDataInitialized() { Missing("OnDataInitialized"); }
void UserCommonManager::SaveCurrentProfile() { Missing("SaveCurrentProfile"); }
bool UserCommonManager::CheckRegionUnlock(const std::string&) const { Missing("CheckRegionUnlock"); }
void UserCommonManager::UnlockRegion(const std::string&, bool) { Missing("UnlockRegion"); }
bool UserCommonManager::IsZoneUnlock(const std::string&, const std::string&) const { Missing("IsZoneUnlock"); }
void UserCommonManager::UnlockZone(const std::string&, const std::string&) { Missing("UnlockZone"); }
std::string UserCommonManager::GetRegionHolderSceneName(const std::string&) const {
    Missing("GetRegionHolderSceneName");
}
void UserCommonManager::SetLastSpawnPoint(Vector3) { Missing("SetLastSpawnPoint"); }
Vector3 UserCommonManager::GetLastTeleportPosition() const { Missing("GetLastTeleportPosition"); }
// The three spawner time methods stand alone: none calls another, so each Error names the very
// method that the caller used. That also holds for CheckSpawnerAvailable, which does not ask for
// the stored time first.
std::optional<int64_t> UserCommonManager::TryGetSpawnerTime(const std::string&) const { Missing("TryGetSpawnerTime"); }
bool UserCommonManager::TryAddSpawnerTime(const std::string&, int64_t) { Missing("TryAddSpawnerTime"); }
void UserCommonManager::SetSpawnerTimeAndSave(const std::string&, int64_t) { Missing("SetSpawnerTimeAndSave"); }
bool UserCommonManager::CheckSpawnerAvailable(const std::string&, float) const { Missing("CheckSpawnerAvailable"); }
bool UserCommonManager::IsFTUEPointDone(const std::string&) const { Missing("IsFTUEPointDone"); }
int UserCommonManager::GetTotalKillEnemyWithName(const std::string&) const { Missing("GetTotalKillEnemyWithName"); }
void UserCommonManager::Clear() { Missing("Clear"); }
void UserDataManager::OnDataInitialized() { Missing("OnDataInitialized"); }
AccountData* UserDataManager::TryGetAccountData(AuthProvider) { Missing("TryGetAccountData"); }
// AccountData comes by value, as it does in WriteAccountData. Data that a caller moves in is gone
// after the Error, so whoever wants to try again must pass a copy.
void UserDataManager::AddNewAccountData(AuthProvider, AccountData) { Missing("AddNewAccountData"); }
bool UserDataManager::WriteAccountData(AuthProvider, AccountData) { Missing("WriteAccountData"); }
void UserDataManager::RemoveBindAccount(AuthProvider) { Missing("RemoveBindAccount"); }
void UserDataManager::JoinCommunity(const std::string&) { Missing("JoinCommunity"); }
bool UserDataManager::IsJoinedCommunity(const std::string&) const { Missing("IsJoinedCommunity"); }
int UserDataManager::GetCurrentExp() const { Missing("GetCurrentExp"); }
float UserDataManager::GetCurrentExpPercentValue() const { Missing("GetCurrentExpPercentValue"); }
float UserDataManager::ConvertPercentToExpValue(float) const { Missing("ConvertPercentToExpValue"); }
void UserDataManager::ReceiveExp(int) { Missing("ReceiveExp"); }
int UserDataManager::RewardInitialLevelCap() const { Missing("RewardInitialLevelCap"); }
int UserDataManager::ResolveRewardInitialLevel(int) const { Missing("ResolveRewardInitialLevel"); }
// A const method that gives out a pointer to a changeable Character: const on the manager does not
// extend to what the pointer leads to. The plain pointer also gives its holder no share in the
// hero's lifetime.
Character* UserDataManager::GetCharacter(const std::string&) const { Missing("GetCharacter"); }
bool UserDataManager::SelectCharacter(const std::string&) { Missing("SelectCharacter"); }
// Unlike GetCharacter this returns a shared pointer, so the receiver has a share in the
// Character's lifetime. Being const, it is not declared as changing the manager itself.
std::shared_ptr<Character> UserDataManager::CreateCharacter(const std::string&, int) const {
    Missing("CreateCharacter");
}
Task<> UserDataManager::UnlockCharacter(std::string, bool) { Missing("UnlockCharacter"); }
Task<> UserDataManager::UpgradeCharacter(std::string) { Missing("UpgradeCharacter"); }
void UserDataManager::CreateLevelUpVfx() { Missing("CreateLevelUpVfx"); }
const CharacterRecord& UserDataManager::GetCharacterRecord(const std::string&) const { Missing("GetCharacterRecord"); }
const CharacterLevelModifierRecord& UserDataManager::GetCharacterLevelModifierRecord(const std::string&, int) const {
    Missing("GetCharacterLevelModifierRecord");
}
std::vector<RequirementsRecord> UserDataManager::GetRequirements(const std::string&, int) const {
    Missing("GetRequirements");
}
// The optional around the vector allows two different empty answers, no value at all and a value
// that holds an empty list. GetRequirements can only express the second, so the two results are
// not interchangeable.
std::optional<std::vector<RequirementsRecord>> UserDataManager::GetTotalRequirements(const std::string&, int) const {
    Missing("GetTotalRequirements");
}
bool UserDataManager::CanUpgradeCharacterToLevel(const std::string&, int) const {
    Missing("CanUpgradeCharacterToLevel");
}
bool UserDataManager::IsReachedMaxLevel(const std::string&) const { Missing("IsReachedMaxLevel"); }
// The list and the string come by value here too, so the caller's own list is left alone unless it
// was moved in.
Task<> UserDataManager::PayOnRequirement(std::vector<RequirementsRecord>, std::string) { Missing("PayOnRequirement"); }
int UserDataManager::CurrentValue(const RequirementsRecord&) const { Missing("CurrentValue"); }
std::string UserDataManager::Describe(const RequirementsRecord&) const { Missing("Describe"); }
void UserDataManager::EnsureBaseHeroAbilities(Character&) { Missing("EnsureBaseHeroAbilities"); }
void UserDataManager::EnsureUnlockedPassiveAbilities(Character&) { Missing("EnsureUnlockedPassiveAbilities"); }
bool UserDataManager::HasSourcelessAbility(const Character&, const std::string&, int) {
    Missing("HasSourcelessAbility");
}
void UserDataManager::LoadBackpackData(const std::string&) { Missing("LoadBackpackData"); }
void UserDataManager::InitNewBackpack(const std::string&) { Missing("InitNewBackpack"); }
// Returns a reference that can be written through, although the method is const. There is no null
// to test for, so a caller cannot ask by way of the result whether a backpack exists.
Backpack& UserDataManager::GetBackpack() const { Missing("GetBackpack"); }
void UserDataManager::UnlockCurrentBackpackSlot(int) { Missing("UnlockCurrentBackpackSlot"); }
void UserDataManager::UnlockAllBackpackSlot() { Missing("UnlockAllBackpackSlot"); }
// The overload with only a number gives a reference, so what is written to the result reaches the
// object it refers to. The overload with a string returns a PresetItems object of its own, and
// assigning to that changes the returned object alone. Mixing them up compiles without complaint.
PresetItems& UserDataManager::GetPresetItem(int) const { Missing("GetPresetItem"); }
PresetItems UserDataManager::GetPresetItem(int, const std::string&) const { Missing("GetPresetItem"); }
PresetItems UserDataManager::GetCurrentPreset(const std::string&) const { Missing("GetCurrentPreset"); }
PresetItems UserDataManager::GetStartItems(const std::string&) const { Missing("GetStartItems"); }
void UserDataManager::AddNewPreset(const std::string&, const std::string&) { Missing("AddNewPreset"); }
void UserDataManager::ClearPreset(const std::string&, int) { Missing("ClearPreset"); }
void UserDataManager::ChangeItemStateWhenSwitchingPreset(int) { Missing("ChangeItemStateWhenSwitchingPreset"); }
void UserDataManager::AddItemToPreset(const std::string&, BackpackItemData) { Missing("AddItemToPreset"); }
void UserDataManager::AddItemToBackpack(const std::string&, BackpackItemData) { Missing("AddItemToBackpack"); }
// The same text as for the overload above. This one takes rotation, number and string one by one,
// and it does not pass them on as a BackpackItemData.
void UserDataManager::AddItemToBackpack(const std::string&, ItemRotation, int, const std::string&) {
    Missing("AddItemToBackpack");
}
void UserDataManager::OnItemPlace(const std::string&, OverLaySlots, OverLaySlots) { Missing("OnItemPlace"); }
void UserDataManager::SetUpItemFromBackpack(const std::string&) { Missing("SetUpItemFromBackpack"); }
void UserDataManager::RemoveItemFromBackpack(const std::string&) { Missing("RemoveItemFromBackpack"); }
void UserDataManager::ClearAllBackPack() { Missing("ClearAllBackPack"); }
bool UserDataManager::CanRemove(const std::string&) const { Missing("CanRemove"); }
bool UserDataManager::IsItemInAnyPreset(const Backpack&, const std::string&) { Missing("IsItemInAnyPreset"); }
void UserDataManager::UpdateSynergy() { Missing("UpdateSynergy"); }
// Returned by value, so the caller owns the list. GetHeroBonuses returns a const reference
// instead, and its caller must copy the list if it needs it beyond the life of the object referred
// to.
BonusList UserDataManager::GetAllCurrentEquipItemBonuses() const { Missing("GetAllCurrentEquipItemBonuses"); }
void UserDataManager::RemoveBonusesFromBackpack() { Missing("RemoveBonusesFromBackpack"); }
void UserDataManager::CleanSelectedCharacterBonuses() { Missing("CleanSelectedCharacterBonuses"); }
const BonusList& UserDataManager::GetHeroBonuses(const std::string&) const { Missing("GetHeroBonuses"); }
void UserDataManager::CheckApplyHeroBonuses(const std::string&, const BonusList&) { Missing("CheckApplyHeroBonuses"); }
bool UserDataManager::IsAscendModifier(const BonusStatRecord&) const { Missing("IsAscendModifier"); }
void UserDataManager::RefreshHeroAscendModifiers(Character&) const { Missing("RefreshHeroAscendModifiers"); }
// Neither this nor RemoveFromCurrentBonuses changes the bonuses before it throws. After a failed
// add there is nothing for the caller to take back.
void UserDataManager::AddToCurrentBonuses(const BonusList&) { Missing("AddToCurrentBonuses"); }
void UserDataManager::RemoveFromCurrentBonuses(const BonusList&) { Missing("RemoveFromCurrentBonuses"); }
void UserDataManager::AppendBonusStat(const BonusList&, bool, bool, bool) { Missing("AppendBonusStat"); }
// The manager and the record are const here, so the StatBonuses argument is the one thing that the
// signature opens to change.
void UserDataManager::AppendDataStat(StatBonuses&, const BonusStatRecord&, bool) const { Missing("AppendDataStat"); }
Task<> UserDataManager::InitializeBonuses() { Missing("InitializeBonuses"); }
void UserDataManager::RecalculateHeroAndWeaponStat(bool) { Missing("RecalculateHeroAndWeaponStat"); }
void UserDataManager::ReapplyCurrentBonusState(bool) { Missing("ReapplyCurrentBonusState"); }
void UserDataManager::ResetRuntimeStatBonuses() { Missing("ResetRuntimeStatBonuses"); }
std::vector<Entity> UserDataManager::GetCurrentEquippedWeapon() const { Missing("GetCurrentEquippedWeapon"); }
void UserDataManager::UpdateEquippedWeaponStatsInPlace(Item&) { Missing("UpdateEquippedWeaponStatsInPlace"); }
void UserDataManager::RestoreWeapon() { Missing("RestoreWeapon"); }
bool UserDataManager::IsStatApplyToWeapon(Name) { Missing("IsStatApplyToWeapon"); }
// The upgrade methods take the item's id as a string, whereas RecalculateItemStats takes the Item
// itself. None of them calls another, so an upgrade does not reach the recalculation.
void UserDataManager::UpgradeItem(const std::string&) { Missing("UpgradeItem"); }
void UserDataManager::UpgradeItemStar(const std::string&, int, bool, bool) { Missing("UpgradeItemStar"); }
void UserDataManager::UpgradeItemRarity(const std::string&, Rarity, bool, bool) { Missing("UpgradeItemRarity"); }
void UserDataManager::RerollItemModifiers(const std::string&, const std::vector<int>&, bool) {
    Missing("RerollItemModifiers");
}
void UserDataManager::RecalculateItemStats(Item&) { Missing("RecalculateItemStats"); }
int UserDataManager::CalculateCurrentHeroPower(bool) { Missing("CalculateCurrentHeroPower"); }
int UserDataManager::HeroBasePower(const std::string&) { Missing("HeroBasePower"); }

} // namespace Game
