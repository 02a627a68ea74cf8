/*
 * Stores the fake server's mails as JSON texts: the list and its changelog in the shared record,
 * the flags in a record per player. OnDataInitialized registers the two claim functions, delivers
 * once and starts Watch, which repeats the delivery and then prompts the mailbox. Deliver raises
 * the changelog's version whenever it writes, and MailBoxManager compares that changelog to decide
 * whether to load the mails again. ConfirmClaims reads the shared mails but writes only to the
 * player's own record.
 */
#include "Game/Rules/MailBoxModule/Manager/LocalMail.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Kit/Localization/StringTables.h"

namespace Game {

namespace {

using namespace StaticValue::CloudSave;
constexpr char LastVersion[] = "last_version";
constexpr int ScriptThrew = 9009, AlreadyClaimed = 5;

// The value is itself a JSON text inside a JSON object, so it is parsed a second time here. A
// missing key or a value that isn't text gives an empty T.
template<class T> T ReadLetters(const Json& texts, const char* key, bool isStrict = false) {
    const Json* text = texts.Find(key);
    if (!text || !text->IsText()) return {};
    return ReadJson<T>(text->AsText(), {.IgnoreCase = true, .Strict = isStrict, .Name = key});
}

// A language without a file gives an empty box, at which Deliver falls back to "en".
MailBoxData LettersOf(const std::string& language) {
    const std::string file = Assets::FindFile("letters/" + language, {"json"});
    return file.empty() ? MailBoxData() : ReadJson<MailBoxData>(Assets::ReadText(file), {.Name = file});
}

} // namespace

void LocalMail::OnDataInitialized() {
    if (!server) return;
    namespace Function = StaticValue::MailBoxFunction;
    const std::string module = std::string(Function::MailBoxModule) + "/";
    server->Functions[module + Function::ClaimMail] = [this](const Json& arguments) {
        const Json* request = arguments.Find("request");
        const Json* id = request ? request->Find("mailId") : nullptr;
        return ConfirmClaims(id ? id->AsText() : "");
    };
    server->Functions[module + Function::ClaimAllMails] = [this](const Json&) { return ConfirmClaims(""); };
    Deliver(BuildInformation::Current().Version);
    // Watch takes its token from `lifetime` as it starts, so the new source must be in place
    // first; Dispose then cancels that one.
    lifetime = CancelSource();
    Watch().Forget();
}

// Checks each minute, since a new week may begin while the game runs.
Task<> LocalMail::Watch() {
    const CancelToken token = lifetime.Token();
    while (true) {
        co_await DelayReal(60, token);
        Deliver(BuildInformation::Current().Version);
        mailBox->RefreshMailBoxIfDue(); // other mails may have been added to the cloud folder
    }
}

bool LocalMail::Deliver(const std::string& gameVersion) {
    Json shared = RecallFromCloud("shared");
    if (!shared.IsObject()) shared = Json::Object();
    // A reference into `shared`: what is written to `box` below is saved along with the whole
    // record.
    Json& box = shared[MailGameDataId];
    if (!box.IsObject()) box = Json::Object();
    const DateTime now = Clock::UtcNow();
    MailBoxData held;
    MailChangelog changes;
    try {
        held = ReadLetters<MailBoxData>(box, MailGlobalKey, true);
        changes = ReadLetters<MailChangelog>(box, MailChangelogKey);
    } catch (const Error& error) { // keep running: the file can still be corrected
        Log::Warning("The letters in the cloud can't be read: {0}", error.what());
        return false;
    }
    // A mail is over at its EndTime exactly. A removal alone also counts as a change and gets
    // written.
    bool isNew = std::erase_if(held.Mails, [&](const Mail& mail) { return mail.EndTime && *mail.EndTime <= now; }) > 0;

    std::optional<MailBoxData> written; // read only when there is something to deliver
    auto deliver = [&](const std::string& text, const std::string& id, DateTime start, std::optional<DateTime> end) {
        // The id in the list is what prevents a second delivery. The welcome mail has no end, so
        // its id stays; a weekly mail expires just as the next week brings a new id.
        if (std::ranges::find(held.Mails, id, &Mail::MessageId) != held.Mails.end()) return;
        if (!written) written = LettersOf(StringTables::Selected().LanguageCode);
        if (written->Mails.empty()) written = LettersOf("en");
        const auto letter = std::ranges::find(written->Mails, text, &Mail::MessageId);
        if (letter == written->Mails.end()) return;
        Mail& mail = held.Mails.emplace_back(*letter);
        mail.MessageId = id;
        mail.StartTime = start;
        mail.EndTime = end;
        isNew = true;
    };
    deliver("welcome", "welcome", now, {});
    const Json* last = box.Find(LastVersion);
    if (last && last->AsText() != gameVersion) deliver("update", "update_" + gameVersion, now, now.AddDays(30));
    // With Sunday as 0, a Wednesday (3) goes back (3 + 6) % 7 = 2 days, and a Sunday 6.
    const DateTime monday = now.Date().AddDays(-((now.DayOfWeek() + 6) % 7));
    const int64_t week = monday.Ticks / TimeSpan::PerDay / 7;
    // Six texts take turns while the id keeps counting: week 100 has the text "wind_5" and the id
    // "wind_100", week 101 "wind_6" and "wind_101".
    deliver(Format("wind_{0}", week % 6 + 1), Format("wind_{0}", week), monday, monday.AddDays(7));
    // Without a stored version it goes on even if no mail is new, so that a later update has
    // something to compare with.
    if (!isNew && last) return false;

    box[LastVersion] = gameVersion;
    changes.LastChangedAt = now;
    ++changes.Version;
    box[MailGlobalKey] = JsonText(held);
    box[MailChangelogKey] = JsonText(changes);
    try {
        RememberInCloud("shared", shared);
    } catch (const ServiceError& error) { // retried in a minute
        Log::Warning("No letters come: {0}", error.what());
        return false;
    }
    return isNew;
}

Json LocalMail::ConfirmClaims(const std::string& mailId) {
    const std::string own = "player-" + account.PlayerId();
    Json texts = RecallFromCloud(own);
    if (!texts.IsObject()) texts = Json::Object();
    auto notes = ReadLetters<MailBoxMetaData>(texts, MailMetaState);
    const Json shared = RecallFromCloud("shared");
    const Json* box = shared.Find(MailGameDataId);
    for (const Mail& mail : box ? ReadLetters<MailBoxData>(*box, MailGlobalKey).Mails : std::vector<Mail>()) {
        if (mail.Attachments.empty() || (!mailId.empty() && mail.MessageId != mailId)) continue;
        auto note = std::ranges::find(notes.MailMetadata, mail.MessageId, &MailMetaData::MessageId);
        if (note == notes.MailMetadata.end()) note = notes.MailMetadata.insert(note, MailMetaData{mail.MessageId});
        // Only a claim by id is refused as a repeat; claiming all passes over it. The throw comes
        // before the save, so the record stays unchanged.
        if (note->IsClaimed && !mailId.empty())
            throw ServiceError(ScriptThrew, Format("{{\"status\":{0}}}", AlreadyClaimed));
        note->IsClaimed = note->IsRead = true;
    }
    texts[MailMetaState] = JsonText(notes);
    RememberInCloud(own, texts);
    Json answer = Json::Object();
    answer["StatusCode"] = 200;
    return answer;
}

void InstallLocalMail(Container& project) { project.Bind<LocalMail>().NonLazy(); }

} // namespace Game
