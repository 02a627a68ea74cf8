#pragma once
// What every test sees without asking: its precompiled header.

#include "Engine/Engine.h"

#include <gtest/gtest.h>
