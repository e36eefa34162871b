// What a shot is to the server in every head-to-head game: its clock, its bounds, how long it rolls and what it earns.
#pragma once
#include "game/features/h2h/api/H2HActions.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"

class Random;
struct TableBonusProgressionItem;

namespace server {

// Every deadline outlasts the silence that shows a cut.
inline const Duration slack = Duration::fromSeconds(10), slackOfBots = Duration::fromSeconds(60);
inline const Duration pauseAfterShot = Duration::fromSeconds(2);

inline bool isWithin(int count, int most) { return count >= 0 && count <= most; }

// The time that a player has for an input: the tour's, and what his cue adds. It stands while his client is away.
struct ShotClock {
    static void describe(TypeDescription<ShotClock>& type);

    std::optional<Instant> start, end;
    std::optional<Instant> stoppedAt;
    Instant deadline;  // for the input; before the start, for the client's word that it is ready

    void run(Transaction& tx, const Match& match, const std::string& userId, Duration lead = {});
    void stop(Instant at) { stoppedAt = stoppedAt.value_or(at); }
    // Goes on with the rest if it stood and his client is back; true when it does. `latecomers` have loaded the table,
    // and hear of the input once all have.
    bool goOn(Transaction& tx, const Match& match, Duel& duel, const std::string& userId,
              const OrderedSet<std::string>& latecomers);
    void tell(H2HInputTimerStartedEvent& timer, Instant now) const;

private:
    Duration stood(Instant now) const;
};
// Only for a shot that has its `shotData`, and comes now.
bool isPlausible(const Duel& duel, const H2HUserShotTakenAction& shot, Instant now);
// The time until the balls lie still on both tables, and the pause after it.
Duration playOf(const H2HUserShotTakenAction& shot, Duration pause = pauseAfterShot);
// What a table bonus of that level brings this time.
RewardItem rollBonus(Random& random, const TableBonusProgressionItem& level);
// Counts its balls and pays its table bonuses, of which `bonusesPaid` were paid before. Those that earn nothing are
// taken out of it.
void creditShot(Transaction& tx, Duel& duel, H2HUserShotTakenAction& shot, int& bonusesPaid);

}  // namespace server
