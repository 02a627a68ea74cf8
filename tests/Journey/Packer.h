#pragma once
// Packs the backpack, as two kinds of players do. The careless one lays the strongest things where there is room. The
// careful one tries places, turns and sets for a while, and keeps what makes him strongest.
//
//     Packer packer(player);
//     packer.Lay(packer.Careful());
//     std::puts(packer.Draw().c_str());

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Journey/Player.h"

#include <bitset>

struct Worth {
    float Damage = 0; // on one enemy, a second
    float Health = 0; // what has to be dealt until he falls
    float Strength() const { return Damage * Health; }
};

class Packer {
public:
    using Cells = std::bitset<128>;
    struct Spot { // where a thing may lie
        Game::ItemRotation Turn = Game::ItemRotation::Up;
        int Cell = 0;
        Cells Covers, Favours;
    };
    struct Placed {
        int Thing = 0;
        Spot At;
    };
    using Pack = std::vector<Placed>;

    explicit Packer(Player& player); // with all that he owns by now

    Pack Careless() const;
    Pack Careful() const;
    Worth Reckon(const Pack& pack) const; // from the tables, in no time
    void Lay(const Pack& pack) const;     // the hero has it on from now on
    Worth Look() const;                   // how strong he is in the world, some seconds later
    std::string Draw(const Pack& pack) const;
    std::vector<std::string> KindsIn(const Pack& pack) const;

private:
    enum Stat { Damage, AttackSpeed, CritChance, CritDamage, MaxHealth, Armor, Evasion, LifeSteal, Regen, StatCount };
    struct Gift { // to the hero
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
    struct Rule { // what a place in the pack gives
        enum { Counts, Fills, Favours } Condition = Counts;
        size_t Least = 0;
        Cells Where;
        std::string OnlyType;
        std::vector<Gift> Gifts;
    };
    struct Thing {
        std::shared_ptr<Game::Item> Own;
        std::array<float, 4> Blow{}; // of a weapon: its stats from Damage to CritDamage
        std::vector<Gift> Gifts;
        std::vector<Rule> Rules;
        std::vector<Spot> Spots; // as it was found, first
        int Room = 0;            // cells of it and of its bonus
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
    Numbers bare;              // the hero without anything
    Cells open;
};
