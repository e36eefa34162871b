/*
 * Works out from the player's data and the given facts which reminders to set, without scheduling
 * them. `remindersFor` makes a `Planner` for one call, and `plan` goes through the features one by
 * one. Each step computes a point in time and passes it to `add`, which turns it into seconds from
 * `now` and drops what is already past. The steps can therefore subtract their lead time without
 * checking the result first. The list comes in the order of the steps, not of time.
 */
#include "game/flow/notifications/Reminders.h"

#include <set>

#include "game/core/text/LocManager.h"
#include "game/features/battles/api/BattleInfo.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/tournaments/api/TournamentInfo.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"

namespace {

using enum NotificationType;

// Gives reminders 3, 6 and 9 days after he left.
constexpr int numberOfComeBacks = 3, daysBetweenComeBacks = 3;

Duration minutes(double count) { return Duration::fromMinutes(count); }
Duration hours(double count) { return Duration::fromHours(count); }

// Holds references to the user and the facts, so it must not outlive the call that made it.
class Planner {
public:
    Planner(const User& user, const ReminderFacts& facts) : user(user), facts(facts), now(facts.now) {}

    // Moves the list out at the end, so a planner is good for one call.
    std::vector<Reminder> plan() {
        addCases();
        if (user.numberOfPinsEarned >= facts.pinsRequired)
            add(now + hours(3), "notification.pinBagReady-title", PIN_CHEST_AVAILABLE);
        for (int i = 1; i <= numberOfComeBacks; ++i)
            add(now + Duration::fromDays(i * daysBetweenComeBacks), "notification.comeBack-title", COME_BACK);
        // A league that ends in 20 hours is announced in 2; one that ends in 10 hours gives a
        // negative time, which `add` drops.
        if (const auto& league = user.leagueUserData->currentLeague)
            add(league->endTime - hours(18), "notification.leagueEndingSoon-title", LEAGUE_ENDING_SOON);
        addBattles();
        for (const auto& [id, entry] : user.tournamentUserData->activeEntries) addTournament(entry);
        addOffers();
        addCheckpointChallenges();
        addLuckyShot();
        return std::move(reminders);
    }

private:
    std::int64_t secondsUntil(Instant time) const { return (time - now).wholeSeconds(); }

    // Nothing for what is less than a second ahead, or never comes.
    void add(Instant time, const std::string& textKey, NotificationType type,
             const LocManager::Replacements& words = {}) {
        const std::int64_t seconds = secondsUntil(time);
        // The upper bound keeps the cast to `int` from overflowing.
        if (seconds >= 1 && seconds <= INT32_MAX)
            reminders.push_back({static_cast<int>(seconds), localized(textKey, words), type});
    }

    void addCases() {
        const auto addCase = [this](const MysteryBoxEntry& entry, BagType named, NotificationType type) {
            add(entry.openTime, "notification.caseReady-title-withBagType", type,
                {{"bagType", BagTypeUtil::getBagTypeDisplayName(named)}});
        };
        // The free bag is named as such whatever type its entry carries, and has a notification
        // type of its own. The other bags go by their entry's type.
        if (const auto& free = user.mysteryBoxUserData->bronzeBag) addCase(*free, BagType::free, FREE_PACK_AVAILABLE);
        for (const MysteryBoxEntry& entry : user.mysteryBoxUserData->entries)
            addCase(entry, entry.bagType, MB_AVAILABLE);
    }

    // The one that he has joined, and the first one after that.
    void addBattles() {
        std::optional<Instant> joined;
        for (const auto& [id, entry] : user.battleUserData->activeEntries)
            if (entry.startTime > now) joined = entry.startTime;
        if (joined) add(*joined - minutes(1), "notification.battleSoon-title", BATTLE_STARTING_SOON);
        // The loop returns at the first battle that fits, so "first" means first in the list: it
        // relies on the schedule being in order of start.
        for (const auto& battle : facts.scheduledBattles) {
            // With no battle joined, those that start within 40 minutes are passed over. At 12:00,
            // one at 12:30 is skipped and one at 13:00 gives a reminder for 12:58. With one
            // joined, `<=` also skips that battle itself, which has its reminder already.
            if (!battle->config || battle->config->startTime <= joined.value_or(now + minutes(40))) continue;
            const Instant time = battle->config->startTime - minutes(2);
            if (secondsUntil(time) >= 1)
                return add(time, "notification.battleStartingSoon-title", BATTLE_STARTING_SOON);
        }
    }

    void addTournament(const TournamentUserData::TournamentEntry& entry) {
        const auto info = std::ranges::find(facts.scheduledTournaments, entry.tournamentId, &TournamentInfo::id);
        // Without the schedule's entry or its config the times of the stages aren't known.
        if (info == facts.scheduledTournaments.end() || !(*info)->config) return;
        const TournamentConfigItem& config = *(*info)->config;
        // The end itself must lie ahead. Otherwise a tournament that ended two minutes ago would
        // still be announced, as its reminder comes three minutes after the end.
        if (secondsUntil(config.getEndTime(now)) >= 1)
            add(config.getEndTime(now) + minutes(3), "notification.tournamentComplete", TOURNAMENT_COMPLETE);
        // Once he is out, the stages no longer concern him; the reminder of the tournament's end,
        // added above, stays.
        if (entry.eliminatedStageIndex) return;

        const int stage = config.getActiveStageIndex(now);
        const Instant stageEnd = config.getStageEndTime(stage, now);
        // A round still to be played is recalled three hours before the stage closes. If it is
        // done, he hears when the stage ends, provided another follows: of three stages, index 0
        // gives a reminder that names stage 1, while index 2 gives none, since 3 < 3 fails.
        if (!entry.isStageRoundCompleted(stage))
            add(stageEnd - hours(3),
                config.isMultiStage() ? "notification.tournament-stageNoSubmit-multi-body"
                                      : "notification.tournament-stageNoSubmit-single-body",
                TOURNAMENT_STAGE_NO_SUBMIT);
        else if (stage + 1 < std::ssize(config.stages))
            add(stageEnd, "notification.tournament-stageComplete-body", TOURNAMENT_STAGE_COMPLETE,
                {{"stageIndex", std::to_string(stage + 1)}});
    }

    void addOffers() {
        for (const auto& [id, offer] : user.store->offers) {
            if (!offer.isActive() || !offer.storeStartTime || !offer.durationInStore) continue;
            const Instant time = *offer.storeStartTime + offer.durationInStore->toDuration() - hours(1);
            // The reminder comes an hour before the offer ends and must itself be more than an
            // hour away. An offer with 3 hours left is recalled in 2 hours; one with 90 minutes
            // left isn't.
            if (secondsUntil(time) > hours(1).wholeSeconds())
                add(time, "notification.unclaimedNotification", CONTEXTUAL_OFFER);
        }
    }

    void addCheckpointChallenges() {
        // The text names no challenge, so several that end at the same moment share one reminder:
        // `insert` reports true just for the first.
        std::set<Instant> ends;
        for (const auto& [id, challenge] : user.checkpointChallenges->activeCheckpointChallenges) {
            if (challenge.expirationTime && ends.insert(*challenge.expirationTime).second)
                add(*challenge.expirationTime - hours(1), "notification.checkpoint-challenge-ending",
                    CHECKPOINT_CHALLENGE);
            if (challenge.resetProgressTimeout)
                add(*challenge.resetProgressTimeout - minutes(2), "notification.checkpoint-challenge-resetProgress",
                    CHECKPOINT_CHALLENGE);
            if (const std::optional<Instant> newLife = challenge.refreshLifeTimeEnd())
                add(*newLife, "notification.checkpoint-challenge-regenHeart", CHECKPOINT_CHALLENGE);
        }
    }

    void addLuckyShot() {
        const LuckyShotUserData& data = *user.luckyShotUserData;
        // An empty optional compares less than one with a time, so `max` gives the later of two
        // times, or the one that is set, or nothing if neither is. With a cooldown until 15:00 and
        // an event until 18:00 the reminder is for 18:00.
        if (const std::optional<Instant> later = std::max(data.cooldownEndTime, data.eventEndTime))
            add(*later, "luckyShot.play.description-free", LUCKY_SHOT_AVAILABLE);
    }

    const User& user;
    const ReminderFacts& facts;
    const Instant now;
    std::vector<Reminder> reminders;
};

}  // namespace

// The planner is a temporary that lives to the end of this statement, long enough for its
// references.
std::vector<Reminder> remindersFor(const User& user, const ReminderFacts& facts) { return Planner(user, facts).plan(); }
