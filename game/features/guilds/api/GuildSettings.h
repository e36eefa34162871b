// What a club's president decides, and what a player may search clubs by.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"

// The codes of the places where a club can be at home; the first is the whole world.
const std::vector<std::string>& clubLocations();

struct GuildSettings {
    static void describe(TypeDescription<GuildSettings>& type);
    enum class GuildJoinMode { PUBLIC, PRIVATE, CLOSED };
    friend void describe(EnumDescription<GuildJoinMode>& type);
    enum class ValidationResult { Passed, InvalidName, NoLogo };

    std::string name, description, location;
    GuildJoinMode joinMode{};
    int minimumJoinDivisionId = 0;
    std::optional<std::vector<std::uint8_t>> logoBytes;  // a picture of his own
    std::string stockLogoId;

    ValidationResult checkIfSettingsValid() const {
        return name.empty() ? ValidationResult::InvalidName : ValidationResult::Passed;
    }
    bool operator==(const GuildSettings&) const = default;
};

struct GuildSearchParams {
    static void describe(TypeDescription<GuildSearchParams>& type);
    std::string name, location;
    int minimumLastLeagueDivision = 0;
    bool includeFull = false, inviteOnly = false, checkQualifications = false;

    bool operator==(const GuildSearchParams&) const = default;
};
