// A level or sub-level of the campaign's map.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/math/Color.h"
#include "engine/types/Described.h"
#include "game/features/campaign/api/CampaignUtils.h"

struct CampaignProgressionItem {
    static void describe(TypeDescription<CampaignProgressionItem>& type);

    struct DebugSettings {
        static void describe(TypeDescription<DebugSettings>& type);
        bool autoLineup = false;
    };
    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        std::string color1, color2;
    };

    std::string id;
    std::string type;                // "level" or "subLevel"
    std::string unlockRequirements;  // an expression that the server evaluates; empty: open from the start
    std::string definitionOfDefeat;
    OrderedMap<std::string, std::string> rewards;  // reward ids; "completed" is that of finishing it
    DebugSettings debugSettings;
    MetaData metadata;

    int getLevel() const { return CampaignUtils::getLevel(id); }
    int getSubLevel() const { return CampaignUtils::getSubLevel(id); }
    int getChallenge() const { return CampaignUtils::getChallenge(id); }
    bool isLevel() const { return type == "level"; }
    bool isSubLevel() const { return type == "subLevel"; }
    bool isSubLevelOf(const CampaignProgressionItem& other) const { return isSubLevel() && other.hasEventId(id); }
    // Whether what has that id lies within this item.
    bool hasEventId(const std::string& eventId) const { return eventId.starts_with(id + CampaignUtils::DELIMITER); }
    Color getColor1() const;
    Color getColor2() const;
};
