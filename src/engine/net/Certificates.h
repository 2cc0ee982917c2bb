#pragma once
#include <string>

// Servers are trusted by the system's certificate authorities, and by those of one more PEM file when it is set:
// for a server with a certificate of our own making.
class Certificates {
public:
    static void trustFile(const std::string& path);  // for connections that start from now on; empty = none
    static const std::string& trustedFile();
};
