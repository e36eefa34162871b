/*
 * Takes an account from its creation to its deletion. `addAccounts` ties the functions to events,
 * commands, requests and due documents. A new user is furnished from the "players" data and then
 * given the preset of the settings; a loaded one has choices replaced that the content no longer
 * offers; before a user is stored, his ticket clock is set. Handlers change the user in place and
 * leave storing and sending to the transaction. The login alone copies the whole user into its
 * result, so what must reach the client has to be done before that copy.
 */
#include "server/features/Accounts.h"

#include "engine/base/Exception.h"
#include "engine/base/OrderedMap.h"
#include "engine/data/Period.h"
#include "engine/types/Json.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/rewards/api/RewardCommands.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/accounts/DeletionCommands.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/AttributionData.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/TourEntry.h"
#include "game/online/models/User.h"
#include "game/online/net/ClientCommand.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Identities.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/features/SignIn.h"

namespace server {

namespace {

// The "players" data: what every new account starts with, and the presets that can be laid over
// it.
struct PlayersData {
    static constexpr const char* file = "players";
    struct Start {
        Prize prize;
        // Also the fallback for loaded users: `followContent` takes its cue, cue ball and table
        // when a chosen one is gone, so these three should stay in the content.
        InventoryBag bag;
        // The time from when there is room for a ticket until one can be claimed, and between
        // further ones that come due unclaimed.
        Period freeTicketEvery;

        static void describe(TypeDescription<Start>& type) {
            type.field("prize", &Start::prize)
                .field("bag", &Start::bag)
                .field("freeTicketEvery", &Start::freeTicketEvery);
        }
    };
    // A head start, applied on top of `Start`. The default values add no tours, cues or tables.
    struct Preset {
        bool isPastTutorial = false, isPastCueSchool = false;
        // The highest open tour; all before it are opened and filled with trophies.
        int tour = 1, division = 1;
        // 0 gives no cues beyond that of the bag. Above 0 he gets all of them, each at most at its
        // own last level.
        int cueLevel = 0;  // of all cues
        bool ownsTables = false;
        RewardedItem finds;  // cards and shards that he hasn't spent
        Prize prize;

        static void describe(TypeDescription<Preset>& type) {
            type.field("isPastTutorial", &Preset::isPastTutorial)
                .field("isPastCueSchool", &Preset::isPastCueSchool)
                .field("tour", &Preset::tour)
                .field("division", &Preset::division)
                .field("cueLevel", &Preset::cueLevel)
                .field("ownsTables", &Preset::ownsTables)
                .field("finds", &Preset::finds)
                .field("prize", &Preset::prize);
        }
    };
    Start start;
    OrderedMap<std::string, Preset> presets;
    // By game mode ("eightball", "solo"), whether players choose a cue ball before it; without it they always do.
    std::optional<OrderedMap<std::string, bool>> cueBallQuickSelect;

    static void describe(TypeDescription<PlayersData>& type) {
        type.field("start", &PlayersData::start)
            .field("presets", &PlayersData::presets)
            .field("cueBallQuickSelect", &PlayersData::cueBallQuickSelect);
    }
};

// These bound what a client can add to his own record, since the names of stages are his to send:
// at most 64 stages of up to 200 bytes.
constexpr std::size_t mostStages = 64, longestWord = 200;
constexpr int daysBeforeDeletion = 14;

// Draws six letters until the code has no owner. It is then linked as an identity of the user,
// which is how later draws find it taken, and it goes with his other identities when he is
// deleted.
std::string newFriendCode(Transaction& tx, const std::string& userId) {
    NetworkIdentity code{SNID::USER_REFERRAL_CODE, std::string(6, 'A')};
    do {
        for (char& letter : code.socialNetworkUserId) letter = static_cast<char>('A' + tx.random().range(0, 26));
    } while (ownerOf(tx, code));
    linkIdentity(tx, code, userId);
    return code.socialNetworkUserId;
}

// The pack brings the table into the inventory as a reward would, so the payment has to come
// before the entry is looked up and marked.
void ownTable(Transaction& tx, User& user, const std::string& id) {
    RewardItem noShards;
    noShards.tablePackIds = {"tablepack." + id + ".0"};
    pay(tx, user, noShards);
    user.inventory->tables.at(id)->purchased = true;
}

// Writes the entry directly instead of paying for it, so that a cue can begin at any level. The
// entry is a new one, not a change to one he has.
void ownCue(User& user, const std::string& id, int level) {
    user.inventory->cues.set(id, std::make_shared<InventoryCue>(InventoryCue{id, level, 0, nullptr}));
}

// A bag only names its cue, cue ball and table, so each is also put into the inventory; otherwise
// he would have chosen things that he doesn't own. Table bonuses don't depend on the bag: he gets
// each configured type at its default level.
void packBag(Transaction& tx, User& user, const InventoryBag& bag) {
    Inventory& inventory = *user.inventory;
    inventory.bags = {bag};
    ownCue(user, bag.selectedCueId, InventoryCue::DEFAULT_LEVEL);
    inventory.cueBalls.set(bag.selectedCueBallId, std::make_shared<InventoryCueBall>(InventoryCueBall{
                                                      bag.selectedCueBallId, 1, std::nullopt, nullptr}));
    ownTable(tx, user, bag.selectedTableId);
    for (const auto& [type, levels] : tx.catalogue().global().tableBonusProgressionConfig) {
        inventory.tableBonuses.set(type, std::make_shared<InventoryTableBonus>(InventoryTableBonus{
                                             type, InventoryTableBonus::DEFAULT_LEVEL, 0, false, nullptr}));
    }
}

// Each mode has its first step open.
void openModes(User& user, const GlobalGameData& global) {
    // Needs content with at least one group of the cue school, a tier in it and a campaign
    // challenge, as the first of each is taken unasked.
    for (const auto& [type, tours] : global.h2hConfigs) user.h2hUserData->getTour(type).getTourEntry(1).unlocked = true;
    user.h2hUserData->eightballModeUnlocked = true;

    const auto& [group, tiers] = *global.cueSchoolGroups.begin();
    user.cueSchool->enabled = true;
    user.cueSchool->group = group;
    user.cueSchool->activeItemId = tiers.front()->id;

    CampaignUserData& campaign = *user.campaignUserData;
    for (const auto& level : global.campaignProgressionItems) {
        // Levels that require nothing are open from the start. The index creates the entry, and
        // its id has to be filled in by hand.
        if (level->unlockRequirements.empty()) campaign.unlockedLevels[level->id].id = level->id;
    }
    const std::string& first = global.campaignChallengeConfigs.front()->id;
    campaign.unlockedChallenges[first].challengeId = first;
    campaign.modeUnlocked = user.battleUserData->modeUnlocked = true;
}

// The order matters: the preset comes last because it reads the cue school group that `openModes`
// sets, and changes tours and inventory that must be there. The user's id is already set when the
// event is raised, so the friend code can be linked to it.
void startAccount(Transaction& tx, const UserCreated& event) {
    User& user = event.user;
    const PlayersData::Start& start = tx.catalogue().data<PlayersData>().start;
    // The number has four digits, as in "Player4821". Nothing here keeps two players from drawing
    // the same one.
    user.username = "Player" + std::to_string(tx.random().range(1000, 10000));
    user.profilePicURL = pickAvatar(tx.random(), tx.catalogue().population().data);
    user.referralUserData->code = newFriendCode(tx, user.id);
    user.globalProgress->level = 1;
    // The time given is a minute ago, so it has already passed when he first looks.
    user.mysteryBoxUserData->bronzeBag = {Catalogue::caseId({BagType::free, 1}),
                                          tx.now() - Duration::fromMinutes(1),
                                          false,
                                          -1,
                                          BagType::free,
                                          1,
                                          1,
                                          false};
    openModes(user, tx.catalogue().global());
    packBag(tx, user, start.bag);
    pay(tx, user, start.prize);
    applyPreset(tx, user, tx.settings().preset);
}

// The content may have changed since he was here. What he owns stays his, but he can't use what is gone.
void followContent(Transaction& tx, const UserLoaded& event) {
    const GlobalGameData& global = tx.catalogue().global();
    for (const auto& [id, table] : event.user.inventory->tables) listParts(*table, global);
    const InventoryBag& start = tx.catalogue().data<PlayersData>().start.bag;
    // Each choice is judged alone: a bag whose cue is gone keeps its cue ball and table. Only the
    // choice changes here; the cue itself stays in the inventory.
    for (InventoryBag& bag : event.user.inventory->bags) {
        if (!global.cueProgressionConfig.contains(bag.selectedCueId)) bag.selectedCueId = start.selectedCueId;
        if (!global.findCueBall(bag.selectedCueBallId)) bag.selectedCueBallId = start.selectedCueBallId;
        if (!global.tables.contains(bag.selectedTableId)) bag.selectedTableId = start.selectedTableId;
    }
    // A user without a group is left without one; only a group that has vanished is replaced, by
    // the first there is.
    std::optional<std::string>& group = event.user.cueSchool->group;
    if (group && !global.cueSchoolGroups.contains(*group)) group = global.cueSchoolGroups.begin()->first;
}

// The order of steps decides what the client sees, because at a login he gets no sideband: this
// result is all he is told of the user.
UserLoginResult logIn(Transaction& tx, const UserLoginParams& asked) {
    User& user = tx.user();
    UserLoginResult result;
    // Has to be read before the end of this function sets the time. An account that has never
    // logged in has none.
    result.isNewUser = !user.lastLoggedIn;
    result.accountVerificationStatus = verificationStatusOf(tx, user.id);
    result.targetedAdsConsentCode = user.targetedAdsConsentState->targetedAdsConsentCode;
    result.countryCode = tx.settings().country;
    user.activeSessionId = tx.session().id;
    // From here on he counts as logged in, and the listeners to the login run before the user is
    // copied.
    tx.logIn();
    // Raised before the copy too, so that what an invitation changes in him is in the result.
    if (asked.referralCode) tx.raise(InvitationFollowed{*asked.referralCode});
    // Without rules in the data those he has are left alone.
    if (const auto& rules = tx.catalogue().data<PlayersData>().cueBallQuickSelect) user.cueballQuickSelectRules = rules;
    // The way through JSON gives an object of its own. A shared one would show the new login time
    // that is set next.
    result.user = fromJson<std::shared_ptr<User>>(toJson(user));  // with the time of the login before
    user.lastLoggedIn = tx.now();
    return result;
}

Empty storeClientSettings(Transaction& tx, const UpdateClientSettingsParams& asked) {
    // The old settings are kept for the event, so that listeners can tell what has changed.
    const ClientSettings before = std::exchange(*tx.user().clientSettings, asked.settings);
    tx.raise(ClientSettingsChanged{tx.user(), before});
    return {};
}

Empty storeAttribution(Transaction& tx, const UpdateServerDataParams& asked) {
    tx.user().attributionData = std::make_shared<AttributionData>(asked.attributionData);
    return {};
}

// Passing a stage twice is harmless: the second time he gets the same answer without a reward.
// That is looked at before the limits, so a stage he has is still confirmed when the list is full.
UpdateStageResult passStage(Transaction& tx, const UpdateStageParams& asked) {
    User& user = tx.user();
    UpdateStageResult::Response response{std::nullopt, asked.stage};
    if (user.ftueStages.contains(asked.stage)) return {response};
    require(!asked.stage.empty() && asked.stage.size() <= longestWord && user.ftueStages.size() < mostStages,
            "INVALID_REQUEST");
    if (asked.stage == stages::linkedIdentity) {
        // The stage isn't recorded in this case, so he can still earn the reward once he has
        // linked an identity.
        if (linkedIdentities(tx, user.id).empty()) return {response};
        response.rewardedItem = pay(tx, user, tx.catalogue().reward("fbConnectIncentive", 0));
    }
    user.ftueStages.insert(asked.stage);
    return {response};
}

// An account that is to go, while its owner may still change his mind.
struct Deletion {
    static constexpr const char* kind = "deletion";
    static void describe(TypeDescription<Deletion>& type) {
        type.field("id", &Deletion::id).field("due", &Deletion::due);
    }
    std::string id;
    // Stored with the document as its due time. When it comes, `deleteAccount` is called.
    std::optional<Instant> due;
};

// Asking again doesn't prolong the wait: asked on day 3, the account goes on day 17, even if he
// asks once more on day 5. Taking it back without a request is harmless, since a document opened
// and removed in the same step is never written.
Empty setDeletion(Transaction& tx, const RequestAccountDeletionParams& asked) {
    Deletion& deletion = tx.open<Deletion>(tx.userId());
    if (!asked.doDeletion)
        tx.remove(deletion);
    else if (!deletion.due)
        deletion.due = tx.now() + Duration::fromDays(daysBeforeDeletion);
    return {};
}

// Uses `find` and not `open`, which would create a request merely by asking for it.
GetAccountDeletionStatusResult deletionStatus(Transaction& tx, const Empty&) {
    const Deletion* const deletion = tx.find<Deletion>(tx.userId());
    return {deletion ? UserDeletionStatus{DeletionState::PENDING, deletion->due} : UserDeletionStatus()};
}

// The document has the id of its user, so that is whom to delete. It needn't be removed here,
// because it goes with his other documents; the id is copied, as `deleteUser` discards this record
// while it still uses the id.
void deleteAccount(Transaction& tx, Deletion& deletion) { tx.deleteUser(std::string(deletion.id)); }

NetworkIdentitiesResult listIdentities(Transaction& tx, const Empty&) {
    return {std::nullopt, linkedIdentities(tx, tx.userId())};
}

// Nobody learns of guests and friend codes this way.
CheckNetworkIdentityResult checkIdentity(Transaction& tx, const CheckNetworkIdentityParams& asked) {
    const bool isHidden = asked.networkId == SNID::ANONYMOUS_DEVICE || asked.networkId == SNID::USER_REFERRAL_CODE;
    // For the hidden kinds the answer is the same as for an identity without an owner, whether
    // there is one or not.
    return {isHidden || !ownerOf(tx, {asked.networkId, asked.networkUserId})};
}

// The request proves no identity, so it is told of none.
GameStatesResult gameStates(Transaction&, const GameStatesParams&) { return {}; }

// The clock of free tickets runs as long as there is room for one.
void runTicketClock(Transaction& tx, const UserToBeStored& event) {
    const GlobalProgress& progress = *event.user.globalProgress;
    std::optional<Instant>& next = event.user.rewardTimers->timers[TimedRewardType::FREE_TICKET].nextClaimTime;
    if (progress.tickets >= progress.ticketMax)
        next.reset();
    else if (!next)
        next = tx.now() + tx.catalogue().data<PlayersData>().start.freeTicketEvery.toDuration();
}

// All that have come due, as far as there is room.
ClaimTicketsResult claimTickets(Transaction& tx, const Empty&) {
    User& user = tx.user();
    std::optional<Instant>& next = user.rewardTimers->timers[TimedRewardType::FREE_TICKET].nextClaimTime;
    const std::int64_t room = user.globalProgress->ticketMax - user.globalProgress->tickets;
    // No clock or no room means that there is nothing to claim, and the result is empty.
    if (!next || room <= 0) return {};
    if (*next > tx.now()) {
        next = *next + Duration::fromSeconds(1);  // the client waits for a new time
        return {{next, {}}};
    }
    const Duration every = tx.catalogue().data<PlayersData>().start.freeTicketEvery.toDuration();
    // One for the time that has come, and one for each full period since. With a ticket every 30
    // minutes, the first due at 12:00 and a claim at 13:10, that is 1 + 2 = 3; with room for 2 he
    // gets 2.
    const auto count = 1 + static_cast<std::int64_t>((tx.now() - *next).totalSeconds() / every.totalSeconds());
    RewardItem tickets;
    tickets.tickets = static_cast<int>(std::min(count, room));
    // Cleared so that the clock starts afresh from now if there is still room. In the example the
    // next ticket comes at 13:40, and the ten minutes since 13:00 don't count.
    next.reset();
    const RewardedItem won = pay(tx, user, tickets);
    // Would happen at the commit anyway, but the answer needs the new time already. `next` refers
    // to the very entry that is set here.
    runTicketClock(tx, {user});
    return {{next, {won}}};
}

}  // namespace

// Needs no transaction, so a name can be checked before there is any account. The message lists
// the names that exist.
void checkPreset(const Catalogue& catalogue, const std::string& name) {
    const auto& presets = catalogue.data<PlayersData>().presets;
    if (presets.contains(name)) return;
    std::string known;
    for (const auto& [other, preset] : presets) known += (known.empty() ? "" : ", ") + other;
    throw Exception("There is no player \"" + name + "\"; there are: " + known + ".");
}

// Expects an account that `startAccount` has furnished: the group of the cue school must be set,
// and the first tour open.
void applyPreset(Transaction& tx, User& user, const std::string& name) {
    const Catalogue& catalogue = tx.catalogue();
    checkPreset(catalogue, name);
    const PlayersData::Preset& preset = catalogue.data<PlayersData>().presets.at(name);
    if (preset.isPastTutorial) {
        // Replaces the whole set, so stages passed before are forgotten.
        user.ftueStages = {stages::tutorial, stages::firstMatch};
        user.clientSettings->isTutorialFinished = true;
        user.targetedAdsConsentState->allow = false;
    }
    if (preset.isPastCueSchool) {
        // All tiers of his group count as done, and so none is left active.
        for (const auto& tier : catalogue.global().cueSchoolGroups.at(*user.cueSchool->group))
            user.cueSchool->completedItemIds.push_back(tier->id);
        user.cueSchool->activeItemId.clear();
    }
    // With tour 3, the first round fills tour 1 and opens tour 2, the second fills tour 2 and
    // opens tour 3, which itself stays without trophies. Fastbreak tours are only opened. With
    // tour 1 the loop doesn't run.
    for (int tour = 2; tour <= preset.tour; ++tour) {
        TourEntry& before = user.h2hUserData->getTour(TourType::eightball).getTourEntry(tour - 1);
        before.trophies = before.maxTrophies = catalogue.tour(tour - 1).maxTrophies;
        for (const TourType type : {TourType::eightball, TourType::fastbreak})
            user.h2hUserData->getTour(type).getTourEntry(tour).unlocked = true;
    }
    user.leagueUserData->maxDivisionIdReached = preset.division;
    user.leagueUserData->currentLeague.reset();
    for (const auto& [id, levels] : catalogue.global().cueProgressionConfig) {
        // A preset of level 10 gives a cue that ends at 7 its level 7. The levels are taken to be
        // in rising order.
        if (preset.cueLevel > 0) ownCue(user, id, std::min(preset.cueLevel, levels.back()->level));
        // Marked as seen, so that the cues don't all count as new to him.
        if (preset.cueLevel > 0) user.clientSettings->viewedNewCues.push_back(id);
    }
    for (const auto& [id, table] : catalogue.global().tables) {
        if (preset.ownsTables) ownTable(tx, user, id);
    }
    // Comes after the cues and tables, because `ownCue` writes whole entries and the finds are to
    // be added to those.
    addToInventory(*user.inventory, catalogue.global(), preset.finds);
    pay(tx, user, preset.prize);
    // Raised last, so that listeners find all of the preset in place.
    tx.raise(PresetApplied{user, name});
}

void addAccounts(Routes& routes, const Catalogue& catalogue) {
    catalogue.data<PlayersData>();
    routes.on<UserCreated>(startAccount);
    routes.on<UserLoaded>(followContent);  // before any other feature looks at him
    routes.on<UserToBeStored>(runTicketClock);
    routes.command<ClaimTicketsCommand>(claimTickets);
    // Not kept for a repeat: a login also works on the session, which an old answer wouldn't do.
    routes.command<UserLoginCommand>(logIn, {.isRemembered = false});
    routes.command<UpdateClientSettingsCommand>(storeClientSettings);
    // The handler stores what it is sent as a whole, so its size is limited here.
    routes.command<UpdateServerDataCommand>(storeAttribution, {.longestParams = 2048});
    routes.command<UpdateStageCommand>(passStage);
    routes.command<RequestAccountDeletionCommand>(setDeletion);
    routes.command<GetAccountDeletionStatusCommand>(deletionStatus);
    // Calls the handler for each stored request whose time has come; no client is involved.
    routes.due<Deletion>(deleteAccount);
    routes.command<GetConnectedNetworkIdentitiesCommand>(listIdentities);
    // Neither this handler nor the next asks for the caller, so they can serve someone who isn't
    // signed in.
    routes.request<CheckNetworkIdentityRequest>(checkIdentity);
    routes.request<GameStatesRequest>(gameStates);
}

}  // namespace server
