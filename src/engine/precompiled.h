// Precompiled for the game. Only the engine's settled headers: a change in one of them builds everything again.
#pragma once
#include "engine/standard.h"

#include "engine/base/Containers.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/Record.h"
#include "engine/object/Object.h"
#include "engine/object/Task.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
