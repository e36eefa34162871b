// What costs nothing: the rewards for videos, their track, and promo codes.
#include "engine/data/Culture.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"
#include "game/features/rewards/api/PromoCodeCommands.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/PromoCodeUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

struct FreeData {
    static constexpr const char* file = "free";
    struct Track {
        // How long one track runs before renewTrack starts the next.
        Period lasts;
        std::vector<std::string> rewardIds;

        static void describe(TypeDescription<Track>& type) {
            type.field("lasts", &Track::lasts).field("rewardIds", &Track::rewardIds);
        }
    };
    struct PromoCode {
        Prize prize;
        // Each rule may be left out, and is then not checked. The rules also go back to the player
        // with a refusal.
        PromoCodeConfig::RedemptionRules redemptionRules;

        static void describe(TypeDescription<PromoCode>& type) {
            type.field("prize", &PromoCode::prize).field("redemptionRules", &PromoCode::redemptionRules);
        }
    };
    OrderedMap<std::string, Prize> videos;  // by placement
    // Only for the placement "mysteryBag", whose prize isn't listed in videos.
    int extraCardsForVideo = 0;
    OrderedMap<std::string, bool> forcedAds;  // where matches end with one
    Track track;
    // By code in capitals: redeem turns what was typed into capitals before it looks here.
    OrderedMap<std::string, PromoCode> promoCodes;

    static void describe(TypeDescription<FreeData>& type) {
        type.field("videos", &FreeData::videos)
            .field("extraCardsForVideo", &FreeData::extraCardsForVideo)
            .field("forcedAds", &FreeData::forcedAds)
            .field("track", &FreeData::track)
            .field("promoCodes", &FreeData::promoCodes);
    }
};

const FreeData& dataOf(Transaction& tx) { return tx.catalogue().data<FreeData>(); }

// ---- videos. Where nothing is earned, nothing is returned. ----

using Earned = std::optional<RewardedItem>;

void chooseForcedAds(Transaction& tx, const UserLoaded& event) {
    // Written at each load, so a change of the table reaches old accounts too. Places that the
    // table doesn't name keep what they have.
    for (const auto& [place, isShown] : dataOf(tx).forcedAds)
        event.user.watchAndEarnUserData->forceAdConfig.adLocations[place].display = isShown;
}

// Until its first step a track follows him to higher tours.
void renewTrack(Transaction& tx, const UserLoaded& event) {
    auto& [previous, current] = event.user.watchAndEarnUserData->progressiveRewards;
    // A function, not a value: it is asked again after the exchange below and must then give the
    // end of the new track.
    const auto end = [&] { return current->startTime + current->duration.toDuration(); };
    // Without a current track end() isn't called, as it would read an empty one. The old track
    // moves to previous, and the new one starts now at step 0; its id is filled in by the next
    // line.
    if (!current || end() <= tx.now()) previous = std::exchange(current, {{tx.now(), 0, "", dataOf(tx).track.lasts}});
    // For tour 3 this is "track.3". takeStepOfTrack looks the rewards up by this id, so the
    // catalogue must have a track of that name for each tour.
    if (current->nextToClaimIndex == 0) current->id = "track." + std::to_string(highestTour(event.user));
    tx.wakeAt(event.user.id, end());
}

Earned takeStepOfTrack(Transaction& tx, User& user) {
    auto& track = need(user.watchAndEarnUserData->progressiveRewards.currentRewardTrack);
    const std::vector<std::string>& ids = need(tx.catalogue().global().progressiveRewardTracks, track.id).rewardIds;
    // With five rewards the steps are 0 to 4; at 5 the track is used up and the video earns
    // nothing.
    if (track.nextToClaimIndex >= std::ssize(ids)) return {};
    // Pays the step he stands at and moves him on to the next.
    return pay(tx, user, tx.catalogue().reward(ids[track.nextToClaimIndex++], 0));
}

Earned shortenWait(Transaction& tx, MysteryBoxEntry* entry, const RewardItem& item) {
    // Null when unlockingCase found none.
    if (!entry || !entry->canBeSpeedUp(tx.now())) return {};
    // The wait itself is what he wins, so nothing is paid here; the amounts are returned just to
    // be shown.
    entry->openTime = entry->openTime - need(item.skipTime).toDuration();
    return amountsOf(item);
}

// The first that can be sped up now, or null. It points into his record, so that shortenWait
// changes the entry itself.
MysteryBoxEntry* unlockingCase(Transaction& tx, User& user) {
    for (MysteryBoxEntry& entry : user.mysteryBoxUserData->entries)
        if (entry.canBeSpeedUp(tx.now())) return &entry;
    return nullptr;
}

Earned giveLuckyShots(Transaction& tx, User& user, const RewardItem& item) {
    int& watched = user.watchAndEarnUserData->luckyShotAdsWatched;
    // At the limit neither the count nor the shots change, and claimVideo then starts no cooldown.
    if (watched >= tx.catalogue().global().maxLuckyShotAdVideosPerEvent()) return {};
    ++watched;
    user.luckyShotUserData->freeShotsRemaining += item.luckyShots;
    return amountsOf(item);
}

Earned helpInChallenge(Transaction& tx, User& user, const RewardContext& context, const RewardItem& item) {
    bool isEarned = false;
    // Whoever hears this answers through isEarned. If nobody sets it, nothing is earned.
    tx.raise(CheckpointVideoWatched{user, context.checkpointChallengeId, item, isEarned});
    return isEarned ? Earned(amountsOf(item)) : std::nullopt;
}

Earned earn(Transaction& tx, User& user, const std::string& placement, const RewardContext& context) {
    // These two come before the lookup in videos, since their rewards come from elsewhere and they
    // need no entry there.
    if (placement == "progressiveRewards") return takeStepOfTrack(tx, user);
    if (placement == "mysteryBag")
        return payMysteryPrize(tx, user, context.mysteryRewardId, dataOf(tx).extraCardsForVideo);
    const RewardItem item = tx.catalogue().rewardOf(need(dataOf(tx).videos.find(placement)), highestTour(user));
    // speedUpCase works on the bronzeBag, speedUpMB on the first of the entries that can be sped
    // up.
    if (placement == "speedUpCase") return shortenWait(tx, &need(user.mysteryBoxUserData->bronzeBag), item);
    if (placement == "speedUpMB") return shortenWait(tx, unlockingCase(tx, user), item);
    if (placement == "luckyShot") return giveLuckyShots(tx, user, item);
    if (placement == "sideevent") return helpInChallenge(tx, user, context, item);
    return pay(tx, user, item);
}

// The cooldown runs from the start of the video, as it does on the player's button.
ClaimWatchAndEarnRewardResult claimVideo(Transaction& tx, const ClaimWatchAndEarnRewardParams& asked) {
    const ClaimWatchAndEarnRewardResult nothing{{{}, asked.placement}};
    // Asked before the lookup below, so this one needs no entry among the placements.
    if (asked.placement == "forcedAd") return nothing;
    const auto& place = need(
        firstWhere(tx.catalogue().global().wtoePlacements, &GlobalGameData::PlacementData::placement, asked.placement));
    User& user = tx.user();
    const bool isOfChallenge = asked.placement == "sideevent";
    auto& times = isOfChallenge ? user.watchAndEarnUserData->checkpointAvailableTimes
                                : user.watchAndEarnUserData->nextAvailableTimes;
    // Each challenge has a cooldown of its own; elsewhere all videos of a placement share one.
    const std::string& key = isOfChallenge ? asked.rewardContext.checkpointChallengeId : asked.placement;
    if (times.contains(key) && times.at(key) > tx.now()) return nothing;

    const Earned earned = earn(tx, user, asked.placement, asked.rewardContext);
    // Returns before the time is set: a video that earned nothing can be tried again at once.
    if (!earned) return nothing;
    const Duration longestVideo = Duration::fromMinutes(1);
    // His clock is believed only within the last minute. At 12:00:00, a start given as 11:50:00
    // counts as 11:59:00 and one of 12:05:00 as 12:00:00; with a cooldown of 300 seconds he may
    // come again at 12:04:00 or 12:05:00.
    const Instant start = std::clamp(asked.userStartedAdTime, tx.now() - longestVideo, tx.now());
    times.set(key, start + Duration::fromSeconds(static_cast<double>(place.cooldownTimeInSeconds)));
    return {{*earned, asked.placement}};
}

// ---- promo codes ----

// Empty when he may use it.
std::string objectionTo(Transaction& tx, const User& user, const PromoCodeConfig& code) {
    const auto& [maxUses, maxAccountAge, cooldownTime] = code.redemptionRules;
    // Null before his first use, when only the age of his account can speak against it.
    const PromoCodeEntry* const used = user.promoCodes->claimHistory.find(code.id);
    if (used && maxUses && used->totalClaims >= *maxUses) return "MAX_USER_CLAIMS_REACHED";
    // An account without a date of joining counts as new. One that is exactly as old as allowed
    // still passes.
    if (maxAccountAge && tx.now() - user.dateJoined.value_or(tx.now()) > maxAccountAge->toDuration())
        return "MAX_ACCOUNT_AGE_EXCEEDED";
    if (used && cooldownTime && tx.now() < used->lastClaimed + cooldownTime->toDuration())
        return "COOLDOWN_TIMER_NOT_EXPIRED";
    return "";
}

// Puts the reason into an ordinary answer instead of throwing, so what the transaction has changed
// so far isn't taken back.
RedeemPromoCodeResponse refused(const std::string& reason, std::optional<PromoCodeConfig> code = {}) {
    return {{}, PromoCodeServiceException{{reason, reason, ""}, std::move(code)}, {}, {}};
}

RedeemPromoCodeResponse tryAsFriendCode(Transaction& tx, User& user, const std::string& code) try {
    RedeemPromoCodeResponse answer;
    tx.raise(ReferralCodeEntered{user, code, answer});
    // Neither field is set when the code is nobody's. That try has been counted by then, and since
    // this returns, the count stays.
    return answer.referralCodeResult || answer.referralCodeError ? answer : refused("UNKNOWN_PROMO_CODE");
} catch (const Refusal& refusal) {
    // A refusal thrown by a listener, such as the one for too many wrong codes, reaches him in the
    // same form as the others.
    return refused(refusal.record().errorCode);
}

RedeemPromoCodeResponse redeem(Transaction& tx, const RedeemPromoCodeParams& asked) {
    User& user = tx.user();
    PromoCodeConfig code;
    code.id = toUpper(asked.code);
    const FreeData::PromoCode* const known = dataOf(tx).promoCodes.find(code.id);
    if (!known) return tryAsFriendCode(tx, user, code.id);
    code.redemptionRules = known->redemptionRules;
    if (const std::string objection = objectionTo(tx, user, code); !objection.empty()) return refused(objection, code);

    // Only now, past the objections, so a refused code leaves no entry behind. A first use creates
    // the entry here.
    PromoCodeEntry& used = user.promoCodes->claimHistory[code.id];
    // The new entry is built from the old count before it replaces it: one earlier claim gives
    // two.
    used = {code.id, tx.now(), used.totalClaims + 1};
    RedeemPromoCodeResponse answer;
    RewardedItem& won = answer.promoCodeResult.emplace().rewardedItems.emplace_back(pay(tx, user, known->prize));
    if (won.id.empty()) won.id = "reward.promo.free";  // the case in which it is shown
    return answer;
}

}  // namespace

void addFreeRewards(Routes& routes, const Catalogue& catalogue) {
    // The result isn't needed: the table is asked for here so that this happens at the start and
    // not at the first video.
    catalogue.data<FreeData>();
    routes.command<ClaimWatchAndEarnRewardCommand>(claimVideo);
    routes.command<RedeemPromoCodeCommand>(redeem);
    routes.on<UserLoaded>(renewTrack);
    routes.on<UserLoaded>(chooseForcedAds);
}

}  // namespace server
