/*
 * Keeps an expected balance for each currency from the payment and payout signals, and compares it
 * with the wallet to find changes that no signal explains. The constructor hooks into the player:
 * opening the game subscribes, starting it compares with what was remembered, and closing it
 * compares once more, remembers level, power and strength, and unsubscribes. The accounts outlive
 * the single runs of the game, which is how changes made while it was closed come to light. Close
 * ends a day by listing and clearing the sources, while the balances carry on.
 */
#include "Journey/Ledger.h"

#include "Engine/Entities/Worlds.h"
#include "Engine/Inject/SignalBus.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/GameMode/Signals.h"

using namespace Game;

// The callbacks hold this, so the ledger has to live as long as the player may call them.
Ledger::Ledger(Player& player) : player(player) {
    player.OnOpen = [this] { Listen(); };
    player.OnStart = [this] { Open(); };
    player.OnClose = [this] {
        Compare("at the end");
        // Plain player would mean the constructor's parameter, which the lambda doesn't capture.
        auto& user = this->player.Get<UserDataManager>();
        level = user.PlayerLevelValue(), power = user.PlayerPower();
        strength = Strength();
        // Listen subscribes again at the next opening.
        subscriptions.Clear();
    };
}

std::map<std::string, float> Ledger::Strength() const {
    std::map<std::string, float> strength;
    if (!DefaultWorld()) return strength; // he left before he had played
    auto& user = player.Get<UserDataManager>();
    for (const auto& [name, stat] : player.World().Get<StatHashMap>(player.Hero()).Value)
        strength[name.ToString()] = stat.CurrentValue();
    // Adds up by blueprint: two equipped items of one kind with power 40 and 55 appear as a single
    // part of 95.
    for (const auto& [id, placement] : PresetItems(user.GetCurrentPreset())) {
        if (const auto item = player.Get<InventoryManager>().GetSpecificItem(id))
            strength[item->BlueprintId] += static_cast<float>(item->CurrentPower);
    }
    return strength;
}

void Ledger::Listen() {
    auto& bus = player.Get<SignalBus>();
    keyPayment = {}; // a run that was interrupted by closing the game isn't refunded
    subscriptions += bus.Subscribe<MakePaymentSuccessSignal>([this](const MakePaymentSuccessSignal& paid) {
        if (paid.Location == "tower_key" || paid.Location == "defender_key") keyPayment = paid;
        for (const CostRecord& cost : paid.CostRecords) {
            if (cost.PaymentType == PaymentTypes::Currency)
                Note(cost.CostAssetId, -ToInt(cost.CostAmount), paid.Location);
        }
    });
    // The price of a mode's key is refunded, without a signal of its own, when the run is won.
    subscriptions += bus.Subscribe<OnCompleteDungeonSignal>([this] {
        // The exchange empties keyPayment, so a second completion signal can't refund the same key
        // twice.
        for (const CostRecord& cost : std::exchange(keyPayment, {}).CostRecords) {
            if (cost.PaymentType == PaymentTypes::Currency) Note(cost.CostAssetId, ToInt(cost.CostAmount), "refund");
        }
    });
    // A run that is left without being won forgets its key here. The completion signal has to come
    // before this one, or there is nothing left to refund.
    subscriptions += bus.Subscribe<DungeonUnloadCompletedSignal>([this] { keyPayment = {}; });
    auto earn = [this](const Asset& asset, const std::string& source) {
        if (asset.AssetType == PaymentTypes::Currency) Note(asset.AssetId, ToInt(asset.Amount), source);
    };
    subscriptions += bus.Subscribe<PayoutReceivedSignal>(
        [earn](const PayoutReceivedSignal& got) { earn(*got.PayoutAsset, got.Location); });
    subscriptions += bus.Subscribe<PayoutsReceivedSignal>([earn](const PayoutsReceivedSignal& got) {
        for (const auto& asset : got.transactionResult.Assets) earn(*asset, got.transactionResult.Location);
    });
}

void Ledger::Open() {
    Compare("while the game was closed");
    // Level 0 means that OnClose hasn't yet remembered anything. The accounts began at zero then,
    // so Compare has reported every balance he brought along.
    if (level == 0) Jumps.clear(); // he has brought something from before
    auto& user = player.Get<UserDataManager>();
    if (level > 0 && user.PlayerLevelValue() != level)
        Jumps += Format("level {0} became {1} while the game was closed\n", level, user.PlayerLevelValue());
    player.Wait(1); // until his abilities work again
    // Small differences are allowed: a temporary buff may have been active when the game was closed.
    if (level == 0 || std::abs(user.PlayerPower() - power) <= power / 8) return;
    Jumps += Format("power {0} became {1} while the game was closed:", power, user.PlayerPower().Get());
    const auto now = Strength();
    for (const auto& [part, value] : now) {
        // A part that is new gets an entry of 0 in strength here, and is reported as risen from 0.
        if (std::abs(value - strength[part]) > 0.001f)
            Jumps += Format(" {0} {1} became {2},", part, strength[part], value);
    }
    for (const auto& [part, value] : strength) {
        if (!now.contains(part)) Jumps += Format(" {0} {1} is gone,", part, value);
    }
    // Turns the last comma, or the colon if no part differs, into the end of the line.
    Jumps.back() = '\n';
}

void Ledger::Note(const std::string& currency, int amount, const std::string& source) {
    Account& account = accounts[currency];
    account.Balance += amount;
    account.Sources[source] += amount;
}

// Reports balances that income and expenses don't explain. Points of passes are left out, since they are reset.
void Ledger::Compare(const std::string& when) {
    for (const auto& [id, balance] : player.Get<WalletManager>().GetAllBalances()) {
        Account& account = accounts[id];
        // StaticData may be null, and such a balance is compared like the others.
        const bool isPoint = balance->StaticData && std::ranges::count(balance->StaticData->Categories, "pass");
        if (account.Balance != balance->Get() && !isPoint)
            Jumps += Format("{0} {1} became {2} {3}\n", account.Balance, id, balance->Get(), when);
        // Takes over the wallet's value, so a jump is reported once and not at each later
        // comparison.
        account.Balance = balance->Get();
    }
}

std::string Ledger::Close() {
    Compare("during the day");
    std::string text;
    for (auto& [id, account] : accounts) {
        // Lists only currencies that moved. Income and expenses that cancel out still count as
        // movement.
        if (account.Sources.empty()) continue;
        text += Format("    {0,-18} {1,6}  ", id, account.Balance);
        for (const auto& [source, amount] : account.Sources) text += Format(" {0} {1}", source, amount);
        text += "\n";
        account.Sources.clear();
    }
    return text;
}
