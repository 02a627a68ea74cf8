#pragma once
// Limits that begin anew every day, week or hour.

#include "Engine/Base/Clock.h"

namespace Game {

// The beginning of the period that now belongs to. Days begin at midnight UTC, weeks on Sunday, months (30 days) and years
// (365 days) with the first day of theirs; shorter periods count from the one before.
DateTime GetNearestTimeFromPeriod(DateTime previous, int periodSeconds);

} // namespace Game
