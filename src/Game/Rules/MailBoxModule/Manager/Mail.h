#pragma once
// Letters from the studio. The letters are the same for all players and lie in the cloud; what a player has done with
// each lies there too, with his own data. Nothing of it is saved on the device.

#include "Engine/Base/Clock.h"
#include "Foundation/ToolsCollection/Transactions.h"

namespace Game {

struct Mail {
    std::string MessageId;
    std::vector<std::string> TargetUserIds; // none: everybody
    std::string Title, Content;
    DateTime StartTime;
    std::optional<DateTime> EndTime; // from then on it is gone
    std::vector<PayoutRecord> Attachments;
    REFLECT(Mail, MessageId, TargetUserIds, Title, Content, StartTime, EndTime, Attachments)
};
struct MailBoxData {
    std::vector<Mail> Mails;
    REFLECT(MailBoxData, Mails)
};
// Differs from the last one when the letters have changed.
struct MailChangelog {
    DateTime LastChangedAt;
    int Version = 0;
    bool operator==(const MailChangelog&) const = default;
    REFLECT(MailChangelog, LastChangedAt, Version)
};

// What the player has done with a letter.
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
