/*
 * Drives the running game with random input until the given real time has passed or an error is
 * logged. Play repeats Do, which picks one action; FindWayBack is mixed in now and then, and
 * Restart follows after every twelve minutes of play. The actions describe themselves through
 * Note, and the latest of these notes end up in the error that Play throws. All choices draw from
 * one seeded generator, so an added or removed Chance call changes everything that follows it.
 */
#include "Journey/Finger.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Identities.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Testing.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/PlayerProfile/AccountLinkingService.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Kit/UIModule/ScreenManager.h"

#include <chrono>
#include <cstdio>

using namespace Game;

void Finger::Note(std::string deed) {
    // Dropping the oldest entry first keeps at most twelve, enough to show what led to an error
    // without flooding the message.
    if (last.size() == 12) last.erase(last.begin());
    last.push_back(std::move(deed));
}

void Finger::Touch(Vector2 from, Vector2 to) {
    EventSystem& touches = EventSystem::Current();
    touches.Feed({PointerInput::Down, 0, from});
    // Three of four touches are held briefly, the fourth for half a second.
    player.Wait(Chance(4) ? 0.1f : 0.5f);
    // Equal points skip the loop, which makes this a tap; otherwise five moves lead to the target,
    // and the fifth lands exactly on it because its share is 5/5.
    for (int i = 1; i <= 5 && from != to; ++i) {
        touches.Feed({PointerInput::Move, 0, from + (to - from) * (static_cast<float>(i) / 5)});
        player.Wait(0.05f);
    }
    touches.Feed({PointerInput::Up, 0, to});
    player.Wait(static_cast<float>(Chance(8)) / 10);
}

void Finger::TapAControl() {
    std::vector<Button*> controls;
    for (Scene* scene : Scene::All()) {
        for (Object* root : scene->Roots())
            std::ranges::copy(root->GetAllInChildren<Button>(), std::back_inserter(controls));
    }
    if (controls.empty()) return;
    // The check for an empty list has to come first, since Chance(0) would divide by zero.
    const Button& one = *controls[static_cast<size_t>(Chance(static_cast<int>(controls.size())))];
    // The touch goes to a screen position through the event system instead of calling the button,
    // so it takes the same path as a real finger.
    const Vector2 at = one.Transform().ScreenRect().Center();
    Note(one.Owner().Path());
    Touch(at, at);
}

void Finger::Walk() {
    // 0 to 6.27 radians in steps of a hundredth, which is about a full circle.
    const float angle = static_cast<float>(Chance(628)) / 100;
    const Vector2 way = Vector2{std::cos(angle), std::sin(angle)} * 170;
    EventSystem& touches = EventSystem::Current();
    Note("walks");
    touches.Feed({PointerInput::Down, 0, {540, 1570}});
    // `end` is drawn once, before the loop: 5 to 44 steps of 0.1 s, so he walks for 0.5 to 4.4 s.
    for (int i = 0, end = 5 + Chance(40); i < end; ++i) {
        touches.Feed({PointerInput::Move, 0, Vector2{540, 1570} + way});
        player.Wait(0.1f);
    }
    touches.Feed({PointerInput::Up, 0, Vector2{540, 1570} + way});
}

void Finger::Restart() {
    // One above the higher of the last target and the current level, at most 25. After a target of
    // 7, a new account at level 1 is still raised to 8.
    level = std::min(std::max(level, player.Get<UserDataManager>().PlayerLevelValue()) + 1, 25);
    Note("begins again");
    // Time passes before the start, so the game loads after a break: a minute in two of three
    // cases, otherwise 0 to 13 hours.
    Clock::Advance(Chance(3) ? 60 : 3600 * Chance(14));
    // The start may ask which of two copies of the progress to keep.
    player.EachFrame = [this, frames = 0]() mutable {
        // Frames count only while the popup is visible, because the first condition returns before
        // the increment. A button is pressed on every sixtieth such frame.
        if (!player.Sees("UIPopupNotice/BtnOk") || ++frames % 60) return;
        Testing::Press(Chance(2) ? "UIPopupNotice/BtnOk" : "UIPopupNotice/BtnCancel");
    };
    player.Start();
    // Without this the handler would go on answering popups during normal play.
    player.EachFrame = nullptr;
    // Experience comes in portions of 500. If one overshoots the target, the next restart counts
    // from the level actually reached.
    auto& user = player.Get<UserDataManager>();
    while (user.PlayerLevelValue() < level) user.ReceiveExp(500);
}

void Finger::Answer() {
    player.Wait(0.4f);
    // Callers make sure that the popup is visible. Its position is read after the wait, right
    // before the touch.
    const Vector2 at = Testing::FindControl("UIPopupNotice/BtnOk").Get<RectTransform>()->ScreenRect().Center();
    Touch(at, at);
}

void Finger::AnswerSoon() {
    // In one of three cases Chance returns 0 and the method ends without waiting; otherwise it
    // waits up to 3 s for the question.
    if (Chance(3) && player.Until([&] { return player.Sees("UIPopupNotice/BtnOk"); }, 3)) Answer();
}

void Finger::Reload() {
    Note("reloads");
    // Nobody waits for the reload to finish, so in half of the cases the next random action
    // follows at once and may hit the game in the middle of it.
    player.Get<GameSceneDirector>().ReloadGame().Forget();
    if (Chance(2)) player.Wait(static_cast<float>(Chance(8)));
}

void Finger::ContinueElsewhere() {
    auto& cloud = player.Get<ICloudSave>();
    const std::string key = "backup_manifest";
    if (!player.Get<IAccount>().IsSignedIn()) return;
    auto loading = cloud.Load({key});
    if (!player.Until([&] { return loading.IsDone(); }, 5)) return;
    auto found = loading.Result();
    if (!found.contains(key)) return;
    Note("continues on another device");
    Json manifest = Json::Parse(found[key]);
    // A reference into `manifest`, so the changes below reach the text that is uploaded.
    Json& copy = manifest["profileMetadata"]["default"];
    copy["deviceId"] = "other";
    // A version one higher, under a foreign device id, makes the cloud copy look like later
    // progress from elsewhere.
    copy["backupVersion"] = copy["backupVersion"].AsInt() + 1;
    found[key] = manifest.ToText();
    auto saving = cloud.Save(found);
    player.Until([&] { return saving.IsDone(); }, 5);
    // Sleeping comes after the upload, so that the changed manifest can be in the cloud when the
    // game wakes up.
    Application::SetInBackground(true);
    player.Wait(static_cast<float>(Chance(3)));
    Application::SetInBackground(false);
    AnswerSoon();
}

void Finger::SwitchAccount() {
    constexpr AuthProvider email = AuthProvider::EnginePlayerAccount;
    auto& accounts = player.Get<AccountLinkingService>();
    auto& identities = player.Get<LocalIdentities>();
    // With only three tokens the same identity soon comes up again, which leads to the
    // AlreadyLinked case below.
    identities.Token = Format("player-{0}", Chance(3));
    identities.Answer = Chance(5) ? EAnswer::Succeeds : EAnswer::NeverComes; // the sign-in page is left open
    if (accounts.HasLinkedProviders()) {
        Note("signs out");
        accounts.ShowLogoutConfirmation();
    } else {
        Note("links " + identities.Token);
        auto linking = accounts.LinkAccountAsync(email);
        player.Until([&] { return linking.IsDone(); }, 3);
        // Later sign-ins get an answer again, even if this one was left open.
        identities.Answer = EAnswer::Succeeds;
        // The result is read only once linking is done; an unanswered sign-in page ends here after
        // the 3 s.
        if (!linking.IsDone() || linking.Result() != LinkResult::AlreadyLinked) return;
        Note("signs in");
        accounts.ShowAlreadyLinkedConfirmation(email);
    }
    AnswerSoon();
}

void Finger::FindWayBack() {
    // Tries once a second, in turns: a random control at 0, 3, 6 and so on, Back at the two steps
    // between. Some screens may close only by one of these.
    for (int i = 0; i < 60 && !player.Sees("MainScreenView"); ++i) {
        if (player.Sees("UIPopupNotice/BtnOk")) // some questions ignore Back
            Answer();
        else if (i % 3)
            EventSystem::Current().BackPressed();
        else
            TapAControl();
        player.Wait(1);
    }
    if (player.Sees("MainScreenView")) return Note("is back");
    const auto front = player.Get<Kit::ScreenManager>().CurrentActiveScreen.Get();
    const std::string name(front ? front->Class().Name : "no screen");
    // Being stuck is only printed and does not end the run.
    std::printf("%6.1f min  no way back from %s in a minute\n", player.Minutes(), name.c_str());
}

void Finger::Do() {
    // Four of 400 draws, one percent, go to the rare events; the rest fall through to the ordinary
    // actions.
    switch (Chance(400)) {
    case 0:
    case 1: return Reload();
    case 2: return ContinueElsewhere();
    case 3: return SwitchAccount();
    }
    // The limits are cumulative: 40 % walks, 35 % controls, 13 % taps, 5 % pulls, 5 % Back and 2 %
    // jumps of the clock.
    const int what = Chance(100);
    if (what < 40) return Walk();
    if (what < 75) return TapAControl();
    const Vector2 from = Anywhere();
    if (what < 88) {
        Note(Format("taps {0},{1}", from.x, from.y));
        return Touch(from, from);
    }
    if (what < 93) {
        const Vector2 to = Anywhere();
        Note(Format("pulls {0},{1} to {2},{3}", from.x, from.y, to.x, to.y));
        return Touch(from, to);
    }
    if (what < 98) {
        Note("back");
        EventSystem::Current().BackPressed();
        return player.Wait(0.3f);
    }
    // Jumps forward up to 72 hours, or up to 40 days in either direction.
    const int hours = Chance(3) ? Chance(72) : Chance(40) * (Chance(2) ? 24 : -24);
    Note(Format("finds himself {0} hours later", hours));
    Clock::Advance(3600. * hours);
    player.Wait(static_cast<float>(Chance(20)));
}

void Finger::Play(double seconds) {
    std::map<std::string, int> warnings;
    std::string error;
    // The sink refers to the local variables above, so the subscription has to end with this
    // method, also when it throws.
    Subscription listening = Log::AddSink([&](Log::Level kind, std::string_view text) {
        // Grouped by the first 90 characters, so that messages which differ only after that share
        // one count.
        if (kind == Log::Level::Warning) ++warnings[std::string(text.substr(0, 90))];
        if (kind == Log::Level::Error && error.empty()) error = text;
    });
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    int starts = 1;
    for (float began = player.Minutes(); std::chrono::steady_clock::now() < end;) {
        Do();
        // Checked right after each action, so that the last notes are those leading up to the
        // error.
        if (Log::ErrorCount()) break;
        if (!Chance(60)) FindWayBack();
        if (player.Minutes() - began < 12) continue;
        began = player.Minutes();
        Restart();
        std::printf("%6.1f min  start %d  level %d  %d gold\n", player.Minutes(), ++starts,
                    player.Get<UserDataManager>().PlayerLevelValue(), deeds.Gold());
        std::fflush(stdout);
    }
    for (const auto& [text, times] : warnings) std::printf("%4d warnings  %s\n", times, text.c_str());
    std::printf("%.1f hours played, %d starts\n", player.Minutes() / 60, starts);
    if (!Log::ErrorCount()) return;
    for (const std::string& deed : last) error += "\n    " + deed;
    // The text is passed as an argument, so braces in it are not taken for placeholders.
    throw Error("{0}", error);
}
