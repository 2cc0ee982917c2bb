#pragma once
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "state/GameClock.h"

class AssetDownLoadComponent;

// The long-lived host of the services; the first one claims `instance`, later ones remove themselves. Its two clocks
// move with the fixed steps: they stand still while the time scale is 0 and run faster when it is raised.
class GameManager : public Component {
public:
    static inline Ref<GameManager> instance;
    static constexpr int rank = Rank::Clocks;

    FactroyManager factroyManager;                     // all their functions are static: most callers use the class
    AudioManager audioManager;
    Ref<AssetDownLoadComponent> assetDownLoad;
    double& serverTime = gameClock.serverTime;         // ms since the start; the server has no part in it
    double& flyTimes = gameClock.flyTimes;             // s since the start

    void made() override;
    void step() override;
};

// Makes what lives as long as the game: settings, layers, the host of the services and the pools.
void openServices(const std::string& assets, const std::string& saves);
