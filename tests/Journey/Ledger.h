#pragma once
// What came into his purse and went out of it, by where from and what for. A balance that is another one than the sum of
// both has jumped, and so has a level or a power that changes while the game is closed.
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

    std::string Close(); // tells of the day, and begins a new one
    std::string Jumps;   // a line for each

private:
    struct Account {
        int Balance = 0;
        std::map<std::string, int> Sources; // below 0: spent there
    };
    void Listen();
    void Open();
    void Note(const std::string& currency, int amount, const std::string& source);
    void Compare(const std::string& when);
    std::map<std::string, float> Strength() const;

    Player& player;
    std::map<std::string, Account> accounts;
    Foundation::MakePaymentSuccessSignal key; // last payment for a run of mill or tower
    int level = 0, power = 0;
    std::map<std::string, float> strength; // what his power was made of when he left
    Engine::Subscriptions subscriptions;
};
