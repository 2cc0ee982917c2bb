#pragma once
// All that a screen is made of; docs/adding.md shows how. The templates stand in assets/templates/builtin/ui/kit.txt.
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Lists.h"
#include "core/widgets/Pickers.h"
#include "core/widgets/Prices.h"
#include "core/widgets/Readouts.h"
#include "core/widgets/Reveal.h"
#include "core/widgets/Screens.h"
#include "core/widgets/Window.h"
