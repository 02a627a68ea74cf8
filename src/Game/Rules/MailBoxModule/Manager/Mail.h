#pragma once
// Mail records. Mails are shared by all players; the flags read, claimed and deleted are stored per player. Both live
// in the cloud, not in the save.

#include "Engine/Base/Clock.h"
#include "Foundation/ToolsCollection/Transactions.h"

namespace Game {

struct Mail {
    std::string MessageId;
    std::vector<std::string> TargetUserIds; // empty: all players
    std::string Title, Content;
    DateTime StartTime;
    std::optional<DateTime> EndTime; // expires at this time
    std::vector<PayoutRecord> Attachments;
    REFLECT(Mail, MessageId, TargetUserIds, Title, Content, StartTime, EndTime, Attachments)

    bool IsHeldBack = false; // hidden until its mistake is corrected
};
struct MailBoxData {
    std::vector<Mail> Mails;
    REFLECT(MailBoxData, Mails)
};
// Its version changes when the mails have changed.
struct MailChangelog {
    DateTime LastChangedAt;
    int Version = 0;
    bool operator==(const MailChangelog&) const = default;
    REFLECT(MailChangelog, LastChangedAt, Version)
};

// The player's flags of a mail.
struct MailMetaData {
    std::string MessageId;
    bool IsRead = false, IsClaimed = false, IsDeleted = false;
    REFLECT(MailMetaData, MessageId, IsRead, IsClaimed, IsDeleted)
};
struct MailBoxMetaData {
    std::vector<MailMetaData> MailMetadata;
    REFLECT(MailBoxMetaData, MailMetadata)
};

} // namespace Game
