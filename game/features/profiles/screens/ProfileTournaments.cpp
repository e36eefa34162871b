/*
 * Fills the rows of a list of tournament places and the bubble that opens over a tapped one. A row
 * gets its texts, division and default icon at once, while its web icon is requested separately
 * and the list is told when that request is over. A tap passes the row's data and rectangle to the
 * shared bubble, which puts the same place into words and loads the picture from its unaltered
 * address.
 */
#include "game/features/profiles/screens/ProfileTournaments.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/ui/widgets/WebImage.h"

void ProfileTournamentPlace::describe(TypeDescription<ProfileTournamentPlace>& type) {
    type.name("ProfileTournamentPlace")
        .base<Component>()
        .field("divisionImage", &ProfileTournamentPlace::divisionImage, required);
}

void ProfileTournamentPlace::setDivision(const LeagueDivisionDefn& division) {
    divisionImage->setResourceImageDefaultOnFail("Images/divisions/division_" + enumName(division.divisionType)).done();
}

void ProfileTournamentsListItem::describe(TypeDescription<ProfileTournamentsListItem>& type) {
    using C = ProfileTournamentsListItem;
    type.name("ProfileTournamentsListItem")
        .base<ListViewRow>()
        .field("placeField", &C::placeField, required)
        .field("iconImage", &C::iconImage, required)
        .field("place", &C::place, required)
        .operation("onBadgePress", &C::onBadgePress);
}

std::string ProfileTournamentsListItem::iconUrlOf(std::string imageUrl) {
    // The search takes a slash as well as a dot, so that a dot further up the address isn't taken
    // for the start of an extension. In "a.b/cup" the last hit is the slash, and the suffix goes
    // to the end: "a.b/cup_icon".
    const std::size_t dot = imageUrl.find_last_of("./");
    return imageUrl.insert(dot != imageUrl.npos && imageUrl[dot] == '.' ? dot : imageUrl.size(), "_icon");
}

void ProfileTournamentsListItem::UpdateImmediateData() {
    // A row without a bubble can't be pressed, and onBadgePress relies on that when it uses info
    // without a test.
    getComponent<Button>()->setInteractable(static_cast<bool>(data->info));
    placeField->setText(toOrdinal(data->badgeSummary.rank));
    // The division has to be set in the data: it is dereferenced here and again by the bubble.
    place->setDivision(*data->division);
    // Stands in until UpdateDirtyData has the web icon, and stays for an entry without an address.
    iconImage->setToDefaultImage();
}

void ProfileTournamentsListItem::UpdateDirtyData() {
    UpdateImmediateData();
    // OnUpdateComplete has to be reached on both ways: at once when there is nothing to load,
    // otherwise from finally, whether or not the icon came.
    if (data->badgeSummary.imageUrl.empty()) return OnUpdateComplete();
    iconImage->setImageUrl(iconUrlOf(data->badgeSummary.imageUrl))
        .finally(*this, [this] { OnUpdateComplete(); })
        .done();
}

void ProfileTournamentsListItem::onBadgePress() { data->info->setData(*data, rectOf(*this)); }

void TournamentHistoryInfo::describe(TypeDescription<TournamentHistoryInfo>& type) {
    using C = TournamentHistoryInfo;
    type.name("TournamentHistoryInfo")
        .base<ProfileBubble>()
        .field("rankInfo", &C::rankInfo, required)
        .field("scoreInfo", &C::scoreInfo, required)
        .field("divisionInfo", &C::divisionInfo, required)
        .field("tournamentImage", &C::tournamentImage, required)
        .field("divisionLogo", &C::divisionLogo, required);
}

void TournamentHistoryInfo::setData(const ProfileTournamentsListItemData& data, RectTransform& entry) {
    const UserSummary::TournamentBadge& badge = data.badgeSummary;
    appearOver(entry);
    rankInfo->setText(localized("profile.tournament.rank", {{"value", toOrdinal(badge.rank)}}));
    scoreInfo->setText(localized("profile.tournament.score", {{"value", localizedNumber(badge.score)}}));
    divisionInfo->setText(localized("profile.tournament.division", {{"value", data.division->getDivisionName()}}));
    divisionLogo->setResourceImageDefaultOnFail("Images/divisions/division_" + std::to_string(data.division->id))
        .done();
    // The empty handler lets a failed picture pass without a message; the texts are already in
    // place by then.
    tournamentImage->setImageUrl(badge.imageUrl).fail(*this, [] {});
}
