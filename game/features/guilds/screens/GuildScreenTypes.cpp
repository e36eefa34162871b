/*
 * Registers the component types of the club's screens, modals, list rows and widgets with the type
 * system, all in one function. For each of them registerType is called once with the class as its
 * template argument. The classes shown here carry a static describe, which gives their name, base,
 * fields and operations. The function takes nothing, returns nothing and keeps no state of its
 * own.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/guilds/screens/GuildCelebrationModalController.h"
#include "game/features/guilds/screens/GuildChatController.h"
#include "game/features/guilds/screens/GuildDetailsModalController.h"
#include "game/features/guilds/screens/GuildDivisionController.h"
#include "game/features/guilds/screens/GuildHubScreenController.h"
#include "game/features/guilds/screens/GuildJoinScreenController.h"
#include "game/features/guilds/screens/GuildListItem.h"
#include "game/features/guilds/screens/GuildMemberListController.h"
#include "game/features/guilds/screens/GuildMemberSettingsModalController.h"
#include "game/features/guilds/screens/GuildMessagesModalController.h"
#include "game/features/guilds/screens/GuildPickers.h"
#include "game/features/guilds/screens/GuildPointsBarChart.h"
#include "game/features/guilds/screens/GuildPointsGraph.h"
#include "game/features/guilds/screens/GuildPointsToasterWidget.h"
#include "game/features/guilds/screens/GuildScreenController.h"
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/features/guilds/screens/GuildSeasonResultsController.h"
#include "game/features/guilds/screens/GuildSeasonsController.h"
#include "game/features/guilds/screens/GuildSettingsModalController.h"
#include "game/features/guilds/screens/GuildStandingsController.h"
#include "game/features/guilds/screens/GuildSummaryModalController.h"

// A new component type of these screens needs a line here, and its header among the includes so
// that the full class is known. GuildScreenStateController has no line: it is a base for the hub's
// tabs and declares no describe.
void registerGuildScreenTypes() {
    registerType<GuildCelebrationModalController>();
    registerType<GuildChatController>();
    registerType<GuildDetailsModalController>();
    registerType<GuildDivisionController>();
    registerType<GuildDivisionItem>();
    registerType<GuildDivisionHeaderItem>();
    registerType<GuildRewardModalController>();
    registerType<GuildRewardItem>();
    registerType<GuildHubHeaderController>();
    registerType<GuildHubScreenController>();
    registerType<GuildJoinScreenController>();
    registerType<GuildSearchModalController>();
    registerType<GuildListItem>();
    registerType<GuildListCutlineItem>();
    registerType<GuildMemberListController>();
    registerType<GuildMemberListItem>();
    registerType<GuildMemberSettingsModalController>();
    registerType<GuildMessagesModalController>();
    registerType<GuildMessagesGenericItem>();
    registerType<GuildMessagesJoinRequestItem>();
    registerType<GuildMessagesInviteItem>();
    registerType<GuildMessagesKickItem>();
    registerType<GuildLocationSelectModalController>();
    registerType<GuildLocationItem>();
    registerType<GuildLogoItem>();
    registerType<GuildLogoSelectModalController>();
    // The chart widget holds six of these bar items by reference, so both types are needed.
    registerType<GuildChallengePointsBarItem>();
    registerType<GuildChallengePointsBarChartWidget>();
    // Derives from Graphic, unlike the plain components around it. The graph widget below has two
    // required fields of this type, for the club's line and the league's average.
    registerType<LineChart>();
    registerType<GuildSeasonPointsGraphWidget>();
    registerType<GuildPointsToasterWidget>();
    registerType<GuildScreenController>();
    // Its header, GuildScreenParts.h, also declares the tabs' base class, but this label is the
    // only type registered from it.
    registerType<GuildLocationLabel>();
    registerType<GuildSeasonResultsController>();
    registerType<GuildSeasonsController>();
    registerType<GuildSeasonTimer>();
    registerType<GuildSeasonListItem>();
    registerType<GuildSeasonListItemSeasonButton>();
    registerType<GuildSeasonHeaderController>();
    registerType<GuildSettingsModalController>();
    registerType<GuildStandingsController>();
    registerType<GuildSummaryModalController>();
}
