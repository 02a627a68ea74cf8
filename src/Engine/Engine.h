#pragma once
// Precompiled header of all layers above the engine: the engine headers that most files need. Changing one of them
// recompiles nearly everything.

#include "Common.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/CsvRecords.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Inject/SignalBus.h"
#include "Engine/Scene/Assets.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
