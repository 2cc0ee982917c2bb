/*
 * Holds one path for the whole program; setting it again replaces it.
 */
#include "engine/net/Certificates.h"

static std::string trusted;

void Certificates::trustFile(const std::string& path) { trusted = path; }
const std::string& Certificates::trustedFile() { return trusted; }
