// Precompiled for all tests.
#pragma once
#include "engine/precompiled.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
