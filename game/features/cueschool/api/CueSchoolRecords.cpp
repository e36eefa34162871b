// The cue school's ladder, and the player's place on it.
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/online/models/RecordHelpers.h"

// Ties each feature to a text name. The names are written out by hand, so renaming an enumerator
// doesn't change its text, and a new feature needs a line here as well as in the enum.
void describe(EnumDescription<CueSchoolUnlock>& type) {
    using enum CueSchoolUnlock;
    // Inside this function CheckpointChallenge means the enumerator, which hides the type of the
    // same name.
    type.value("Tables", Tables)
        .value("TableBonuses", TableBonuses)
        .value("CueBalls", CueBalls)
        .value("Tournaments", Tournaments)
        .value("Battles", Battles)
        .value("FastBreak", FastBreak)
        .value("Solo", Solo)
        .value("Friends", Friends)
        .value("KrellPass", KrellPass)
        .value("CorvaneCup", CorvaneCup)
        .value("StoreSpecialOffers", StoreSpecialOffers)
        .value("StoreDailyCues", StoreDailyCues)
        .value("StoreCueBags", StoreCueBags)
        .value("StoreKrellPass", StoreKrellPass)
        .value("FreeRewards", FreeRewards)
        .value("EightPins", EightPins)
        .value("MOTDs", MOTDs)
        .value("LuckyShot", LuckyShot)
        .value("CheckpointChallenge", CheckpointChallenge)
        .value("H2HChallenge", H2HChallenge)
        .value("Guild", Guild);
}

// Each member is listed with its name; one added to the struct becomes part of the description
// only once it is added here too.
void CueSchoolItem::describe(TypeDescription<CueSchoolItem>& type) {
    type.field("id", &CueSchoolItem::id)
        .field("group", &CueSchoolItem::group)
        .field("h2hRequired", &CueSchoolItem::h2hRequired)
        .field("unlocks", &CueSchoolItem::unlocks)
        .field("rewardId", &CueSchoolItem::rewardId)
        .field("metadata", &CueSchoolItem::metadata);
}

void CueSchoolItem::Metadata::describe(TypeDescription<Metadata>& type) {
    type.field("detailsLink", &Metadata::detailsLink)
        .field("locTitle", &Metadata::locTitle)
        .field("locBody", &Metadata::locBody);
}

// The tier carries just the end of the key: a locTitle of "rookie" looks up
// "cueschool.unlocked.tier.title.rookie".
std::string CueSchoolItem::localizedName() const {
    return localized("cueschool.unlocked.tier.title." + metadata.locTitle);
}
// Works like localizedName(), but with locBody and its own prefix, so a tier's title and body can
// use different endings.
std::string CueSchoolItem::localizedDescription() const {
    return localized("cueschool.unlocked.tier.body." + metadata.locBody);
}

void CueSchoolUserData::describe(TypeDescription<CueSchoolUserData>& type) {
    using Record = CueSchoolUserData;
    type.field("itemProgress", &Record::itemProgress)
        .field("skippedItemIds", &Record::skippedItemIds)
        .field("completedItemIds", &Record::completedItemIds)
        .field("activeItemId", &Record::activeItemId)
        .field("enabled", &Record::enabled)
        .field("group", &Record::group);
}

// A skipped tier counts just as a completed one does. An id in neither list, such as that of the
// active tier, gives false.
bool CueSchoolUserData::isDone(const std::string& itemId) const {
    return holds(completedItemIds, itemId) || holds(skippedItemIds, itemId);
}
