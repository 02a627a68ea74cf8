#pragma once
// Income and expenses of the player, by currency and source. Also finds jumps: balances that these don't explain, and a
// level or power that changed while the game was closed.
//
//     Ledger ledger(player);                               // before the game begins
//     std::printf("%s", ledger.Close().c_str());

#include "Foundation/ToolsCollection/Transactions.h"
#include "Journey/Player.h"

#include <map>

class Ledger {
public:
    explicit Ledger(Player& player);
    Ledger(const Ledger&) = delete;

    std::string Close(); // returns the list of the day, and begins a new one
    std::string Jumps;   // one per line

private:
    struct Account {
        int Balance = 0;
        std::map<std::string, int> Sources; // amounts; expenses are negative
    };
    void Listen();
    void Open();
    void Note(const std::string& currency, int amount, const std::string& source);
    void Compare(const std::string& when);
    std::map<std::string, float> Strength() const;

    Player& player;
    std::map<std::string, Account> accounts;
    Foundation::MakePaymentSuccessSignal keyPayment; // for the current run of mill or tower
    int level = 0, power = 0;
    std::map<std::string, float> strength; // stats and power of items when the game was closed
    Engine::Subscriptions subscriptions;
};
