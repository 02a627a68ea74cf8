#pragma once
// Fills the backpack in one of two ways: `Careless` places the strongest items where there is room; `Careful` searches for
// the combination of places, rotations and sets that makes the hero strongest.
//
//     Packer packer(player);
//     const Packer::Pack pack = packer.Careful();
//     packer.Lay(pack);
//     std::puts(packer.Draw(pack).c_str());

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Journey/Player.h"

#include <bitset>

struct Worth {
    float Damage = 0; // per second, to one enemy
    float Health = 0; // damage that the hero survives
    float Strength() const { return Damage * Health; }
};

class Packer {
public:
    using Cells = std::bitset<128>;
    struct Spot { // a possible place of an item
        Game::ItemRotation Turn = Game::ItemRotation::Up;
        int Cell = 0;
        Cells Covers, Favours;
    };
    struct Placed {
        int Thing = 0;
        Spot At;
    };
    using Pack = std::vector<Placed>;

    explicit Packer(Player& player); // reads all items that the player owns

    Pack Careless() const;
    Pack Careful() const;
    Worth Reckon(const Pack& pack) const; // estimated from the tables
    void Lay(const Pack& pack) const;     // equips it
    Worth Look() const;                   // measured in the world; takes some seconds of play
    std::string Draw(const Pack& pack) const;
    std::vector<std::string> KindsIn(const Pack& pack) const;

private:
    enum Stat { Damage, AttackSpeed, CritChance, CritDamage, MaxHealth, Armor, Evasion, LifeSteal, Regen, StatCount };
    struct Gift { // change of a stat of the hero
        int Stat = 0;
        float Value = 0;
        bool IsFactor = false;
    };
    struct Numbers {
        std::array<float, StatCount> Sum{}, Factor;
        Numbers() { Factor.fill(1); }
        void Add(const Gift& gift, float times = 1);
        float operator[](int stat) const { return Sum[stat] * Factor[stat]; }
    };
    struct Rule { // bonus that depends on the other items in the backpack (table "InventoryRule")
        enum { Counts, Fills, Favours } Condition = Counts;
        size_t Least = 0;
        Cells Where;
        std::string OnlyType;
        std::vector<Gift> Gifts;
    };
    struct Thing {
        std::shared_ptr<Game::Item> Own;
        std::array<float, 4> Blow{}; // a weapon's stats from Damage to CritDamage
        std::vector<Gift> Gifts;
        std::vector<Rule> Rules;
        std::vector<Spot> Spots; // the unrotated ones first
        int Room = 0;            // cells that the item and its bonus area cover
    };

    static int Find(std::string_view stat);
    static Worth Of(const Numbers& hero, const std::vector<std::array<float, 4>>& weapons);
    std::vector<Gift> GiftsOf(const std::string& ability, int level) const;
    Rule ReadRule(const std::string& id) const;
    void AddSets(const Pack& pack, Numbers& hero) const;
    static bool Fits(const Pack& pack, const Spot& spot);

    Player& player;
    Game::UserDataManager& user;
    std::vector<Thing> things; // the strongest first
    Numbers bare;              // the hero without items
    Cells open;
};
