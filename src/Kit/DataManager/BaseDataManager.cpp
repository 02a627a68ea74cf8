/*
 * Throws the error with which LiveRecord answers access to a record that is still null.
 */
#include "Kit/DataManager/BaseDataManager.h"

#include "Engine/Base/Error.h"

namespace Kit {

void ThrowNoRecord(std::string_view record) {
    throw Error(
        "{0} is used before the player's data is loaded. Begin in OnDataInitialized, or ask whether Data is there",
        record);
}

} // namespace Kit
