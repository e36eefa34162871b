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
inline const Duration timeToCatchUp = Duration::fromSeconds(3);  // for somebody who is back

inline bool isWithin(int count, int most) { return count >= 0 && count <= most; }

// The time that a player has for an input: the tour's, and what his cue adds.
struct ShotClock {
    static void describe(TypeDescription<ShotClock>& type);

    std::optional<Instant> start, end;
    Duration used;     // the part that was over when the client that plays the input was restarted
    Instant deadline;  // for the input; before the start, for that client's word that it is ready

    void run(Transaction& tx, const Match& match, const std::string& userId, Duration lead);
    // For a client that was restarted and has lost the input: it plays with the rest of the time. A bot gets all of the
    // time again, since it must not lose its turn because the other player's client was restarted.
    void startAnew(const Duel& duel, const std::string& userId);
};
// Only for a shot that has its `shotData`.
bool isPlausible(const H2HUserShotTakenAction& shot);
// The time until the balls lie still on both tables, and the pause after it.
Duration playOf(const H2HUserShotTakenAction& shot, Duration pause = pauseAfterShot);
// What a table bonus of that level brings this time.
RewardItem rollBonus(Random& random, const TableBonusProgressionItem& level);
// Counts its balls and pays its table bonuses, of which `bonusesPaid` were paid before. Those that earn nothing are
// taken out of it.
void creditShot(Transaction& tx, Duel& duel, H2HUserShotTakenAction& shot, int& bonusesPaid);

}  // namespace server
