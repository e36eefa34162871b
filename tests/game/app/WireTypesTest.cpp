// The names under which values travel. A class that is renamed, or not registered, would be lost on the wire.
#include <gtest/gtest.h>
#include <set>
#include <sstream>

#include "engine/types/Json.h"
#include "engine/types/JsonReader.h"
#include "game/app/GameTypes.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPenalty.h"

namespace {

// Each string is one family, and its words must all share one base. Line breaks and indentation
// inside a string don't matter, as it is split at white space. The comma between two strings does:
// without it they would join, PongMessage and ServerErrorMessage would become one word, and two
// families would be checked as one. The list is kept by hand, so a class that is missing from it
// is not tested.
constexpr const char* families[] = {
    // transport messages
    R"(AckMessage EncapsulatedMessage ClientInitMessage ServerInitMessage StartMessage PingMessage PongMessage)",
    // application messages
    R"(ServerErrorMessage ClientCommandRequest ClientCommandResponse UserStateUpdatedMessage
       VantelConfigUpdatedMessage MessagesUpdatedMessage DLCManifestUpdatedMessage StoreItemsUpdatedMessage
       LocDataUpdatedMessage ChatChannelUpdatedMessage MatchEventsMessage UserLobbyInvitesReceivedMessage
       UserLobbyUpdatedMessage MatchPlayerStateUpdateMessage JoinH2HMatchRequest JoinH2HMatchResponse
       CancelH2HMatchRequest RejectH2HRematchMatchRequest H2HOpponentRematchStatusMessage
       LeagueProcessingCompletedMessage TournamentScheduleUpdatedMessage BattleScheduleUpdatedMessage
       BattleProcessingCompletedMessage BattlePlayerCountUpdatedMessage MaintenanceStatusUpdatedMessage
       FriendDataUpdatedMessage FriendPresenceUpdatedMessage AchievementDataUpdatedMessage
       RewardSeasonDataUpdatedMessage CheckpointChallengeDataUpdatedMessage LuckyShotDataUpdatedMessage
       GuildUpdatedMessage H2HChallengeDataUpdatedMessage)",
    // commands
    R"(GetActiveGuildLeagueSeasonId GetTourProThreePromotionPointThreshold
       UserLoginCommand UpdateClientSettingsCommand UpdateServerDataCommand ClaimMysteryBoxRewardCommand
       AddMysteryBoxCommand SpeedUpMysteryBoxCommand UnlockMysteryBoxCommand ClaimGlobalRewardGrantsCommand
       ClaimTicketsCommand UpgradeCueCommand SelectCueCommand SelectCueBallCommand UpgradeTableBonusCommand
       SetTableBonusStateCommand ClaimTableBonusRewardCommand SelectTableCommand PurchaseTableCommand
       SelectTablePartCommand PurchaseTablePartCommand UserSummaryCommand PrePurchaseItemCommand PurchaseItemCommand
       FulfillRealMoneyPurchasedItemCommand GetLeagueLeaderboardCommand GetFriendsLeaderboardEntriesCommand
       SetLeagueProgressDebugCommand AcceptAndSendGiftsCommand PlayTournamentCommand RejoinTournamentCommand
       GetTournamentLeaderboardCommand GetTournamentRewardsCommand GetTournamentInfoCommand
       GetLatestTournamentEntriesCommand GetGlobalTournamentLeaderboardCommand GetCorvaneCupLeaderboardCommand
       GetCorvaneCupTournamentTrophiesCommand GetCorvaneCupBattleTrophiesCommand GetCorvaneCupRewardsCommand
       SetCorvaneCupRanksCommand GetCorvaneCupRewardSummaryCommand JoinBattleCommand CancelBattleCommand
       GenerateBattleRewardGrantCommand SubscribeBattleEventsCommand UnsubscribeBattleEventsCommand
       GetBattleRewardsCommand GetBattleLeaderboardCommand GetMatchInfoCommand ProcessUserMatchActionCommand
       StartMatchSubscriptionCommand StopMatchSubscriptionCommand LogCommand UpdateStageCommand
       UpdateMessagingStateCommand ClaimRewardMessageItemCommand ClickedNotificationCommand
       RegisterForNotificationsCommand GetBattleInfoCommand ClientTimingInfoCommand RedeemPromoCodeCommand
       PlayChallengeCommand ForfeitChallengeCommand UpdateActiveChallengeCommand ConsumeRewindCommand
       ClaimAchievementRewardCommand SkipAchievementItemCommand UpgradeAchievementRewardsCommand
       ClaimWatchAndEarnRewardCommand GetGameLayoutCommand GetAllFastPlayGameLayoutNamesCommand
       InitiateFriendMatchCommand RejectUserLobbyInviteCommand DeferMatchInviteCommand
       UpdateTargetedAdsConsentStateCommand GetPrivacyConsentRequiredCommand ClaimRewardSeasonRewardCommand
       PurchaseRewardSeasonStageUnlockCommand AddFlaggedContentCommand SkipCueSchoolItemCommand
       ClaimCheckpointStageRewardCommand CheckpointChallengeOutOfLivesResponseCommand ResetCheckpointChallengeCommand
       SetLuckyShotSessionStateCommand TakeLuckyShotCommand ClaimH2HChallengeStageRewardCommand
       ResetH2HChallengeMultiplierCommand CheckGuildNameCommand CreateGuildCommand LeaveGuildCommand
       GetOpenGuildsCommand GetGuildInfoCommand GetGuildLeagueLeaderboardEntryCommand
       GetGuildLeagueLeaderboardCommand GetGuildSummariesCommand GetGuildLeagueConfigCommand
       DismissGuildMessageCommand JoinGuildCommand SendGuildMessageCommand UpdateGuildMemberRoleCommand
       KickGuildMemberCommand SubmitGuildApplicationCommand InviteToGuildCommand ResolveGuildInvitationCommand
       ResolveGuildApplicationCommand ModifyGuildSettingsCommand GetAverageGuildLeaguePointsCommand
       GetGuildLeagueCommand GetGuildChampionshipCommand GetDivisionLeaderCommand GetPreviousGuildChampionshipCommand
       GetGuildCorvaneLeaderboardCommand GetGuildChampionshipWinnersCommand AuthenticateXsollaUserCommand
       PostAnalyticCommand CheckNetworkIdentityCommand ConnectToNetworkCommand DisconnectFromNetworkCommand
       FreeNetworkIdentityCommand GetUserIdForCredentialsCommand GetConnectedNetworkIdentitiesCommand
       StartAccountVerificationCommand CompleteAccountVerificationCommand UnverifyAccountCommand
       GetBuildVersionsCommand SendChatMessageCommand StartChatChannelSubscriptionCommand
       StopChatChannelSubscriptionCommand RequestAccountDeletionCommand GetAccountDeletionStatusCommand
       GetFacebookAuthTokenCommand SendAppInviteCommand SendFriendRequestCommand CancelFriendRequestCommand
       AcceptFriendRequestCommand DeclineFriendRequestCommand RemoveFriendCommand RemoveAllFriendsCommand
       AddNetworkFriendsCommand UnblockFriendRequestCommand ConsumeFriendReferralCodeCommand
       GetLeaderboardEntriesRangeCommand GetLocalLeaderboardEntriesCommand GetUserLeaderboardEntryCommand
       StartLocDataSubscriptionCommand ReferUsersCommand GetCurrentSocialUserInfoCommand GetFriendUserIdsCommand
       GetSocialUserInfoCommand UpdateUserNameCommand UpdateUserProfileImageCommand ClearUserMessageItemCommand
       AddGuildPointsDebugCommand BigLogCommand EndCorvaneCupCommand FakeRewardCommand ForfeitTournamentMatchCommand
       ResetFriendDataCommand ResetUserCommand ScheduleBattleCommand SetGuildDivisionDebugCommand
       SetH2HMatchDebugOptionsCommand SetTourValueCommand SetUserValueCommand UnregisterForNotificationsCommand
       UpdateUserSocialsCommand GenerateRecoveryCodeCommand ConfirmRecoveryCodeCommand)",
    // match events
    R"(UserMatchActionEvent UserConnectionStatusEvent StageEvent MatchPlayerStateUpdatedEvent)",
    // reward grants
    R"(LevelUpRewardGrant DefaultRewardGrant ReferralRewardGrant SentReferralRewardGrant AcceptedReferralRewardGrant
       ExtraLifeCreditsMetRewardGrant MysteryBoxRewardGrant H2HMatchRewardGrant LeagueRewardGrant
       TournamentRewardGrant TournamentStageRewardGrant BattleRewardGrant AdminRewardGrant CampaignRewardGrant
       CorvaneCupRewardGrant CorvaneCupTournamentRewardGrant CorvaneCupBattleRewardGrant CueSchoolRewardGrant
       CheckpointChallengeRewardGrant H2HChallengeRewardGrant GuildSeasonRewardGrant GuildGrandSlamRewardGrant
       GuildChampionshipRewardGrant)",
    // user match actions
    R"(UserHoleReadyAction UserShotReadyAction H2HUserShotTakenAction H2HUserStageReadyAction
       H2HUserStartAimAction H2HCueBallPlacedAction H2HCallShotAction H2HDebugSetStateAction PoolBattleUserShotAction
       PoolBattleAimOrCueBallUpdatedAction TargetChallengeUserShotAction UserForfeitMatchAction
       TournamentUserShotTakenAction TournamentAimOrCueBallUpdatedAction)",
    // store item definitions
    R"(StoreItemDefn DailyCueStoreItemDefn)",
    // chat message payloads
    R"(JsonNodePayload TextPayload)",
    // in-game chat items
    R"(EmojiChatItem PreCannedTextChatItem GuildUserJoinedChatItem GuildUserLeftChatItem GuildUserKickedChatItem
       GuildUserInvitedChatItem GuildUserAcceptedChatItem GuildUserDeclinedChatItem GuildUserRoleChangedChatItem)",
    // message items
    R"(MOTDMessageItem AlertMessageItem NewsMessageItem RewardMessageItem EventMessageItem)",
    // campaign reward definitions
    R"(CampaignChallengeRewardDefn CampaignProgressionRewardDefn)",
    // battle stage configurations
    R"(TargetChallengeStageConfig SixBallChallengeStageConfig SixBallManiaStageConfig)",
    // interstitial items
    R"(BuyNowInterstitialItem)",
    // friend data messages
    R"(SentFriendRequestMessage ReceivedFriendRequestMessage)",
    // tournament entry requirements
    R"(UserListRule CorvanePassRule TournamentFinishesRule CorvaneCupFinishesRule RealMoneyPurchaseRule PromoCodeRule
       ExpressionRule)",
    // tournament challenge configurations
    R"(TournamentChallengeStandardConfig TournamentChallengePocketPointsConfig)",
    // user lobbies
    R"(FriendMatchLobby)",
    // rules' game states
    R"(AightRuzuDuzuGameState SimultaneousH2HGameState NineRuzuDuzuGameState)",
    // rules' players
    R"(AightRuzuDuzuPlayer NineRuzuDuzuPlayer SimultaneousH2HPoolPlayer TournamentPoolPlayer)",
    // end states
    R"(H2HEndState SimultaneousH2HEndState)",
    // player controls
    R"(CueControl ForceCueControl MoveCueBallPosition SelectCueBallPosition CueBallChangedUpdates SpinModalData
       CamModeData)",
    // guild messages
    R"(GuildMessage GuildApplicationMessage GuildInvitationMessage GuildUserKickMessage)",
};

// Finds a class by the name it has on the wire, which need not be its name in C++. The first match
// in the order of registration is taken.
const TypeInfo* variantCalled(std::string_view name) {
    for (const TypeInfo* type : registeredTypes())
        if (type->members().variantName == name) return type;
    // Null and not a failure, so that the test can report the missing name and still check the
    // others.
    return nullptr;
}

// For each name it goes the whole way: find the class, write a new object, let the family choose a
// class from the text, and read the text into another new object. Registration comes first,
// because the search sees only registered types.
TEST(WireTypes, EachIsWrittenWithItsNameAndReadBackIntoItsClass) {
    registerGameTypes();
    for (const char* names : families) {
        // A new set for each string, as different strings may well have different bases.
        std::set<const TypeInfo*> bases;
        std::istringstream words(names);
        for (std::string name; words >> name;) {
            // Failures in this round carry the class name, without which a list of this length
            // would be hard to search.
            SCOPED_TRACE(name);
            const TypeInfo* const type = variantCalled(name);
            EXPECT_TRUE(type);
            // EXPECT_TRUE reports a missing class but doesn't stop, and the lines below would then
            // follow a null pointer.
            if (!type) continue;
            // The temporary object lives until the end of this statement, long enough to be
            // written. It holds only what create() gives it, so the test is about names and not
            // about the values of filled fields.
            const std::string text = writeJson(*type, type->create().get(), JsonSettings::standard);
            JsonReader reader(text, JsonSettings::standard, name);
            // The name must stand in the text exactly so, for example "type":"AckMessage", without
            // a space after the colon. A change in the spacing of the standard settings would fail
            // here even if reading still worked.
            EXPECT_NE(text.find("\"type\":\"" + name + '"'), std::string::npos);
            // This is the choice a receiver has to make: it knows only the family and must get the
            // class from the text. The result is compared by address, so a different registered
            // type doesn't pass, even one with the same fields.
            EXPECT_EQ(type->members().family->typeToRead(reader), type);
            // Reads from the text itself and not from the reader above, which the family may
            // already have moved forward. Only the absence of an exception is checked; the values
            // that were read are not compared.
            EXPECT_NO_THROW(readJson(*type, type->create().get(), text, JsonSettings::standard, name));
            // The family is collected and not compared at once, so the string needs no mention of
            // its base.
            bases.insert(type->members().family);
        }
        // More than one base means that a name stands in the wrong string or that its class was
        // registered under another family. None at all, when no name was found, fails as well.
        EXPECT_EQ(bases.size(), 1) << names;
    }
}

// Here a single class is read for all the names, and the name has to survive the way in and out
// again. One that was not understood and fell back to another kind would come out under that
// kind's name.
TEST(WireTypes, APenaltyKeepsItsKind) {
    // Each literal becomes a std::string, because the joining with + below needs one.
    for (const std::string name : {"InvalidBallSunk", "ScratchedBall", "IllegalPocket", "SunkTargetBall",
                                   "HitPenaltyBall", "TakeShot", "NoShot"}) {
        // For TakeShot this gives "type":"TakeShot", with the quotes included, so a longer name
        // that merely begins the same would not match.
        const std::string member = R"("type":")" + name + '"';
        // The braces make the member a whole object for reading. The output is searched and not
        // compared as a whole, since it may also hold members that the input left out.
        EXPECT_NE(toJson(fromJson<SimultaneousH2HPenalty>("{" + member + "}")).find(member), std::string::npos);
    }
}

}  // namespace
