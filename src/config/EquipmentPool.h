#pragma once

// The id of a piece of equipment by chance, of those that battles drop and forges make. The rare sets come by other ways.
int anyCommonEquipment();
