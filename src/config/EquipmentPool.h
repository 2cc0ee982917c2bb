#pragma once
#include "engine/base/Containers.h"

// The ids of the equipment that battles drop and forges make. The rare sets come by other ways.
List<int> commonEquipment();
int anyCommonEquipment();              // one of them, each as likely
