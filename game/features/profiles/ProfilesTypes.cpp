/*
 * Registers the component types of the profile feature with the engine, one call for each concrete
 * class. They cover the profile, report and web page modals, the image picker, and the badge and
 * statistics widgets.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/profiles/screens/ProfileTournaments.h"
#include "game/features/profiles/screens/ReportUserModalController.h"
#include "game/features/profiles/screens/UserProfileModalController.h"
#include "game/features/profiles/screens/WebViewModalController.h"
#include "game/features/profiles/widgets/ImagePicker.h"

// The shared bases ProfileBubble and ProfileBadgeRow have no line here: their describe methods
// give them no name, and the classes derived from them refer to them through base.
void registerProfilesTypes() {
    registerType<ImagePicker>();
    registerType<UserProfileModalController>();
    registerType<ProfileUserOptionsWidget>();
    registerType<GeneralShotStatsUIWidget>();
    registerType<PoolRoyaleStatsUIWidget>();
    registerType<SoloStatsUIWidget>();
    registerType<TournamentStatsUIWidget>();
    registerType<CorvaneCupStatsWidget>();
    registerType<GuildSectionUIWidget>();
    registerType<GuildSectionUIBarWidget>();
    registerType<ProfileBadgeItem>();
    registerType<ProfileBadgeInfo>();
    registerType<ProfileGeneralBadgesUIWidget>();
    registerType<ProfileBadgeSectionUIWidget>();
    registerType<ChallengeBadgesUIWidget>();
    registerType<ProfileTableBadgesUIWidget>();
    registerType<TournamentBadgesUIWidget>();
    registerType<ProfileTournamentsListItem>();
    registerType<ProfileTournamentPlace>();
    registerType<TournamentHistoryInfo>();
    registerType<ReportUserModalController>();
    registerType<WebViewModalController>();
}
