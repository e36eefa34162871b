// Stands in for an ad network: an ad loads at once, and is a countdown on the sheet. Closed early, it earns no reward.
#pragma once
#include <set>

#include "engine/base/Event.h"
#include "engine/device/Script.h"

enum class AdKind { rewarded, interstitial };

struct AdNews {
    enum class What { loaded, loadFailed, displayed, displayFailed, revenuePaid, rewarded, hidden };
    What what;
    AdKind kind;
    std::string adUnitId;
    std::string message = "";  // of a failure
    std::string networkName = "local";
    double revenue = 0;  // in US dollars
};

class Ads : public StandIn {
public:
    void setUserConsent(bool allowed);
    void setUserId(const std::string& userId);
    Promise<bool> initialize();  // gives whether it worked. Before that, nothing loads

    void load(AdKind kind, const std::string& adUnitId);
    bool isReady(AdKind kind) const { return loaded.contains(kind); }
    void show(AdKind kind, const std::string& adUnitId);
    Event<AdNews> onNews;

    Script<bool> start;
    Script<bool> fill;     // a failure or false: no ad
    Script<bool> watched;  // in place of the sheet: true for the whole ad; a failure: it can't be displayed

private:
    Promise<bool> play(AdKind kind);
    void tell(AdNews::What what, AdKind kind, const std::string& adUnitId, std::string message = "");

    bool isInitialized = false;
    std::set<AdKind> loaded;
};
