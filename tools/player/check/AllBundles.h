#pragma once
#include "core/Bundle.h"
#include "tables/Source.h"

// As long as this lives, every bundle that config/C.h names is open.
class AllBundles {
public:
    AllBundles();
    ~AllBundles();
    List<std::string> strays;          // files of templates that lie in no bundle, and so are never loaded

private:
    void open(const Source& constants, const std::string& folder);  // all bundles below that folder of assets/templates; "": all
    List<Bundle> opened;               // those that were not open before
};
