// What a user's record holds of gifts and watched ads.
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"

// Gifts are described one by one here; GiftUserData holds those that are pending.
void GiftEntry::describe(TypeDescription<GiftEntry>& type) {
    type.field("senderUserId", &GiftEntry::senderUserId)
        .field("coins", &GiftEntry::coins)
        .field("claimTime", &GiftEntry::claimTime);
}

void GiftUserData::describe(TypeDescription<GiftUserData>& type) {
    type.field("pendingGifts", &GiftUserData::pendingGifts)
        .field("acceptedGiftTimestamps", &GiftUserData::acceptedGiftTimestamps)
        .field("sentInitialGiftUserIds", &GiftUserData::sentInitialGiftUserIds);
}

// The alias only shortens the member pointers. The nested structs have descriptions of their own
// below, since a field of such a type is listed here by its name alone.
void WatchAndEarnUserData::describe(TypeDescription<WatchAndEarnUserData>& type) {
    using Record = WatchAndEarnUserData;
    type.field("nextAvailableTimes", &Record::nextAvailableTimes)
        .field("checkpointAvailableTimes", &Record::checkpointAvailableTimes)
        .field("progressiveRewards", &Record::progressiveRewards)
        .field("luckyShotAdsWatched", &Record::luckyShotAdsWatched)
        .field("enabledOnLuckyShotScreen", &Record::enabledOnLuckyShotScreen)
        .field("enabledOnCheckpointScreen", &Record::enabledOnCheckpointScreen)
        .field("forceAdConfig", &Record::forceAdConfig);
}

// The definition stands outside the class, so the nested name is spelled in full; within the
// parameter list the short name is found already.
void WatchAndEarnUserData::ProgressiveRewardTrackState::describe(TypeDescription<ProgressiveRewardTrackState>& type) {
    using Record = ProgressiveRewardTrackState;
    type.field("startTime", &Record::startTime)
        .field("nextToClaimIndex", &Record::nextToClaimIndex)
        .field("id", &Record::id)
        .field("duration", &Record::duration);
}

// Both tracks are optional and of the same type, so the two fields differ in nothing but their
// names.
void WatchAndEarnUserData::ProgressiveRewardData::describe(TypeDescription<ProgressiveRewardData>& type) {
    type.field("previousRewardTrack", &ProgressiveRewardData::previousRewardTrack)
        .field("currentRewardTrack", &ProgressiveRewardData::currentRewardTrack);
}

void WatchAndEarnUserData::ForceAdConfig::describe(TypeDescription<ForceAdConfig>& type) {
    type.field("adLocations", &ForceAdConfig::adLocations);
}

// A free function, as an enum can't have a static member; the header makes it a friend so that it
// is found through the enum's own type.
void describe(EnumDescription<WatchAndEarnUserData::ForceAdConfig::DisplayLocation>& type) {
    using enum WatchAndEarnUserData::ForceAdConfig::DisplayLocation;
    // These texts matter beyond the description: they are the names of the locations, as
    // adLocations uses names for its keys. Changing one would make canDisplay miss an entry that
    // is listed under the old text.
    type.value("h2h", h2h).value("sideevent", sideevent).value("tournament", tournament);
}

void WatchAndEarnUserData::ForceAdConfig::AdInfo::describe(TypeDescription<AdInfo>& type) {
    type.field("display", &AdInfo::display);
}

// The bridge from the enum to canDisplay, which takes a name and not a location.
std::string WatchAndEarnUserData::ForceAdConfig::getName(DisplayLocation location) { return enumName(location); }

// A location is shown unless its entry says otherwise. With "h2h" listed and its display false,
// "h2h" gives false, while "tournament", which isn't listed, gives true.
bool WatchAndEarnUserData::ForceAdConfig::canDisplay(const std::string& name) const {
    const AdInfo* const info = adLocations.find(name);
    return !info || info->display;
}
