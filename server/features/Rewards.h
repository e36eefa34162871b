// The one place where a user is charged, paid and granted something.
#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/features/cueschool/api/CueSchoolUnlock.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/RewardedItem.h"
#include "server/core/Transaction.h"

struct GlobalGameData;
struct Inventory;
struct InventoryTable;
struct RedeemPromoCodeResponse;
struct User;

namespace server {

struct Prize;

// After `pay`: for what has its home in a feature, as season and club points.
struct RewardPaid {
    User& user;
    const RewardItem& item;
};

// After its item was paid: for what else a kind of grant holds.
struct GrantClaimed {
    User& user;
    const RewardGrant& grant;
};

// Each case whose dice are thrown for him, wherever it comes from.
struct CaseOpened {
    User& user;
    BagType type{};
};

// One of a kind that is used up, in whatever mode.
struct CueBallUsed {
    User& user;
};

// He has left a tier of the cue school: `isUnlocked` may say more than before.
struct FeaturesUnlocked {
    User& user;
};

// The season's pass divides by these the pins that a case takes, and the wait for a case of a slot.
struct Perks {
    float pinPerkMult = 1, openBagPerkMult = 1;
};
struct PerksAsked {
    const User& user;
    Perks& perks;
};
// For the last time he has the perks of his season.
struct SeasonEnds {
    User& user;
};

// A video on a checkpoint challenge's screen. Whoever runs that challenge takes `item.skipTime` off its wait, and says
// so; then the button's cooldown begins.
struct CheckpointVideoWatched {
    User& user;
    std::string checkpointChallengeId;
    const RewardItem& item;
    bool& isEarned;
};

// He has typed a code that no promotion has. Who knows it as a friend's fills in a result or an error.
struct ReferralCodeEntered {
    User& user;
    std::string code;
    RedeemPromoCodeResponse& answer;
};

// The highest tour that is open to him, in 8-ball or fast break; its fee is the measure of most prizes.
int highestTour(const User& user);
bool isUnlocked(Transaction& tx, const User& user, CueSchoolUnlock feature);

bool canAfford(const User& user, CurrencyType currency, std::int64_t amount);
// Refuses with NOT_ENOUGH_CURRENCY, also for a negative amount and a currency that isn't a balance.
void charge(User& user, CurrencyType currency, std::int64_t amount);
void refund(User& user, CurrencyType currency, std::int64_t amount);

// Without its packs, and paid to nobody.
RewardedItem amountsOf(const RewardItem& item);
// Every level of every part is listed from the table's first shard on, and newer ones once the content has them.
void listParts(InventoryTable& table, const GlobalGameData& global);
// Its cards, cue balls and shards.
void addToInventory(Inventory& inventory, const GlobalGameData& global, const RewardedItem& won);
// Cases in it are opened at once.
RewardedItem pay(Transaction& tx, User& user, const RewardItem& item);
RewardedItem pay(Transaction& tx, User& user, const Prize& prize);
RewardedItem payCueCards(Transaction& tx, User& user, std::vector<CueCardPack> cards);
// Takes one, if it is a ball that is used up and he has one.
bool useUpCueBall(Transaction& tx, User& user, const std::string& cueBallId);
// When the play is over, not before: a ball of which none is left gives way to the standard one.
void putAwayEmptyCueBall(User& user);

// Pays one of his grants and takes it away.
RewardedItem claim(Transaction& tx, User& user, std::shared_ptr<RewardGrant> grant);
// Leaves it for him to claim, under a new id.
void addGrant(Transaction& tx, User& user, const std::shared_ptr<RewardGrant>& grant, GrantReason reason,
              RewardItem item);

// Throws its dice now, so that the grant can say how many things it holds. The last of them is a prize for a video.
std::shared_ptr<RewardGrant> grantCase(Transaction& tx, User& user, CaseKind kind);
// Cards of one cue. None unless that is the prize of his last case, and hasn't been paid.
std::optional<RewardedItem> payMysteryPrize(Transaction& tx, User& user, const std::string& mysteryRewardId, int cards);

// Locked, in the first free slot. False when there is none.
bool putCaseInSlot(Transaction& tx, User& user, BagType type, int tour);
// To fill the case for pins: fewer with the season's pass.
int pinsRequired(Transaction& tx, const User& user);

// Before a draw: all stay where none is of use to him.
template<class T, class F>
void keepUseful(std::vector<T>& found, F isUseful) {
    if (std::ranges::any_of(found, isUseful)) std::erase_if(found, std::not_fn(isUseful));
}

}  // namespace server
