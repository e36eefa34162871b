// A crest that any club may choose.
#pragma once
#include <string>
#include <utility>

#include "engine/types/Described.h"

struct StockClubLogo {
    static void describe(TypeDescription<StockClubLogo>& type);
    static constexpr const char* urlPrefix = "STOCK_LOGO_";
    static constexpr const char* urlFileType = ".png";
    static constexpr const char *defaultId = "logo.0", *defaultBaseUrl = "CLUB0";  // of a club that has chosen none

    std::string logoId;  // a name, a point and a number
    std::string baseUrl;

    int logoIndex() const;  // 0 when the id ends in no number
    std::string getLogoUrl() const;
    std::pair<std::string, std::string> getPair() const { return {logoId, getLogoUrl()}; }
};
