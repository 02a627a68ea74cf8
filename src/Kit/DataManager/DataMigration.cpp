/*
 * Collects the messages of a migration step, stamped with UTC time.
 */
#include "Kit/DataManager/DataMigration.h"

namespace Kit {

void MigrationContext::Log(std::string_view message) {
    Lines.push_back(Format("[{0:HH:mm:ss}] {1}", Clock::UtcNow(), message));
}

} // namespace Kit
