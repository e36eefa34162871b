// Which build this is, as the server and the settings screen are told.
#pragma once
#include <string>

struct ClientVersion {
    static constexpr int majorVersion = 1, minorVersion = 2, patchVersion = 3, buildNumber = 100200;
    static constexpr const char* bundleName = "com.tavrix.corvanepoola";
    static constexpr const char* clientOs = "android";  // the server and the content storage know the client by it

    static std::string forHeaders();  // 1.2.3.100200
    static std::string forPaths();    // 1.02.03
    static std::string gitHash();     // of the sources when the build was last prepared
};
