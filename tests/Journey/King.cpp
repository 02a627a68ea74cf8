// The last evening of region 1: through the gate of the King's Garden, once in vain and once to the reward.

#include "Engine/Base/Log.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/UserData/UserCommonManager.h"
#include "Game/WayfarWorld/CombatSystem/Bosses/Components.h"
#include "Game/WayfarWorld/CommonSystems/Components.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"

#include <cstdio>
#include <filesystem>

using namespace Game;

namespace {

// Carries one player through both visits to the arena. A stage that isn't reached in its time
// throws and so ends the test. The step counter runs on over both visits, so the second doesn't
// overwrite pictures of the first.
struct Evening {
    Player player{std::filesystem::temp_directory_path() / "wayfar-king"};
    std::string pictures;
    int step = 0;

    void Reached(const std::string& what) {
        std::printf("%5.1f min  %s\n", player.Minutes(), what.c_str());
        if (!pictures.empty()) player.Picture(Format("{0}/king{1}.png", pictures, ++step));
    }
    BossStateTag Phase() const { return player.World().GetSingle<BossStateTag>(); }

    // As strong as somebody who has come this far.
    void Prepare() {
        auto& world = player.World();
        auto& stats = world.Edit<StatHashMap>(player.Hero());
        // The maximum is raised first, so Health isn't set above it.
        for (Name health : {StatName::MaxHealth, StatName::Health}) stats.SetStatValue(health, 3000);
        world.ForEach<With<WeaponInfo>>([](StatHashMap& weapon) { weapon.SetStatValue(StatName::Damage, 250); });
    }

    void EnterTheArena() {
        // The way to z 222 is skipped by writing the position; the last 11.5 units are walked.
        player.World().Edit<LocalTransform>(player.Hero()).Position = {0, 0, 222};
        player.Wait(4);
        Prepare();
        player.WalkTo({0, 0, 233.5f}, 0.5f, 20);
        if (!player.Until([&] { return Phase().IsInBossState; }, 5)) throw Error("The King does not notice him");
        player.Wait(3);
        Reached("sees the King");
        // Asked only once IsInBossState has come, since IsSettingUp being false doesn't show by
        // itself that a fight has begun.
        if (!player.Until([&] { return !Phase().IsSettingUp; }, 10)) throw Error("He never comes free");
        player.Wait(0.6f);
        Reached("may fight");
    }

    // The fight has a stick of its own.
    static void Push(Vector2 way) {
        auto& stick = Engine::Testing::Find<Joystick>("CombatBossScreenView/floatingJoystick");
        PointerEvent thumb;
        thumb.Position = {540, 1500};
        // No direction means lifting the thumb. It has to return here, because the length is a
        // divisor below.
        if (way == Vector2()) return stick.OnPointerUp(thumb);
        if (!stick.IsTouched()) stick.OnPointerDown(thumb);
        // The drag is 400 long however far the goal is, and y is flipped: {3, 4} has length 5 and
        // becomes {240, -320}.
        thumb.Position += Vector2{way.x, -way.y} * (400 / Length(way));
        stick.OnDrag(thumb);
    }

    // Runs round the lawn, and in to strike.
    void Fight() {
        for (int turn = 0; Phase().IsInBossState; ++turn) {
            // 800 turns of 0.25 s are 200 s of fighting, popups not counted.
            if (turn == 800) throw Error("The King does not fall");
            const float angle = 0.12f * static_cast<float>(turn);
            // Starts at z 239, on the side he came from, with a radius of 7. At 0.12 a turn, a
            // full circle takes about 52 turns.
            Vector3 to = Vector3{0, 0, 246} + Vector3{std::sin(angle), 0, -std::cos(angle)} * 7;
            // Of every eight turns, four follow the circle and four head for the King, a second
            // each.
            if (turn % 8 > 3) {
                player.World().ForEach<With<BossTag>>([&](const WorldTransform& king) { to = king.Position(); });
            }
            const Vector3 way = to - player.Place();
            if (player.Sees("PlayerLevelUpPopupView")) {
                Push({});
                player.Wait(1);
                player.Get<ScreenManager>().GoBack();
                player.Wait(1);
            } else if (Length(way) > 0.5f) {
                // Within half a unit of the goal the stick is left as it was.
                Push({way.x, way.z});
            }
            player.Wait(0.25f);
            if (turn % 30 == 29) Reached("fights on");
        }
    }
};

} // namespace

void MeetTheKing(const std::string& pictures) {
    Evening evening{.pictures = pictures};
    Player& player = evening.player;
    player.Start();
    for (int zone = 1; zone <= 10; ++zone) player.Get<UserCommonManager>().UnlockZone(std::to_string(zone), "1");
    player.Wait(1);
    player.Start(); // no Dim is left

    evening.EnterTheArena();
    // Loses the first visit on purpose, to see that defeat ends the fight and gives control back.
    player.World().Edit<StatHashMap>(player.Hero()).SetStatValue(StatName::Health, 0);
    player.Tap("quickSurrender");
    player.Wait(3);
    evening.Reached("wakes elsewhere");
    if (evening.Phase().IsInBossState || !player.Sees("MainScreenView")) throw Error("The fight goes on without him");
    const Vector3 from = player.Place();
    player.WalkTo(from + Vector3{0, 0, -4}, 1, 4);
    if (Length(player.Place() - from) < 2) throw Error("He cannot move");

    // Prepare runs again in here and puts the health back to 3000.
    evening.EnterTheArena();
    evening.Fight();
    player.Wait(2);
    evening.Reached("has won");
    if (!player.Sees("MainScreenView")) throw Error("He does not come back from the fight");
}
