// The cases that a user opens himself: those in his slots, the free one, and the one for his pins.
#include "game/features/rewards/api/RewardCommands.h"
#include "game/features/rewards/api/SpeedUpCost.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

// One for each user, under his id. The time of opening is kept here because the case's own entry
// only knows when the next one is due.
struct LastFreeCase {
    static constexpr const char* kind = "lastFreeCase";
    std::string id;
    Instant opened;

    static void describe(TypeDescription<LastFreeCase>& type) {
        type.field("id", &LastFreeCase::id).field("opened", &LastFreeCase::opened);
    }
};

const CasesData& rulesOf(Transaction& tx) { return tx.catalogue().data<CasesData>(); }

// The player's clock may be a little ahead.
Instant nowWithSlack(Transaction& tx) { return tx.now() + Duration::fromSeconds(2); }

// The handlers of the event write into perks through the reference; if none does, the defaults
// stand.
Perks perksOf(Transaction& tx, const User& user) {
    Perks perks;
    tx.raise(PerksAsked{user, perks});
    return perks;
}

Duration usualWait(Transaction& tx, BagType type) { return rulesOf(tx).cases.at(type).durationToOpen.toDuration(); }

// The perk divides the wait, and the fraction of a second is cut off: 100 seconds at 1.5 become
// 66.
Duration waitFor(Transaction& tx, const User& user, BagType type) {
    return Duration::fromSeconds(std::trunc(usualWait(tx, type).totalSeconds() / perksOf(tx, user).openBagPerkMult));
}

// Null if the slot is empty. The pointer leads into the list of entries and is lost when one is
// erased.
MysteryBoxEntry* caseIn(User& user, int slot) {
    return firstWhere(user.mysteryBoxUserData->entries, &MysteryBoxEntry::slotIndex, slot);
}

// The entry is taken by value because callers pass the very one that is erased here, and its type
// and tier are needed afterwards.
std::shared_ptr<RewardGrant> emptySlot(Transaction& tx, User& user, MysteryBoxEntry entry) {
    std::erase_if(user.mysteryBoxUserData->entries,
                  [&](const MysteryBoxEntry& other) { return other.slotIndex == entry.slotIndex; });
    return grantCase(tx, user, {entry.bagType, entry.tier});
}

// Asking again for a case that is already unlocked returns it as it is, without starting the wait
// anew. Otherwise none of his cases may still be waiting, so they run one after another.
UnlockMysteryBoxResult unlock(Transaction& tx, const UnlockMysteryBoxParams& asked) {
    User& user = tx.user();
    MysteryBoxEntry& entry = need(caseIn(user, asked.slotIndex));
    if (!entry.locked) return {entry};
    for (const MysteryBoxEntry& other : user.mysteryBoxUserData->entries)
        require(!other.canBeSpeedUp(nowWithSlack(tx)), "ANOTHER_CASE_IS_UNLOCKING");
    entry.locked = false;
    entry.openTime = tx.now() + waitFor(tx, user, entry.bagType);
    return {entry};
}

// A locked case costs as much as its whole wait with the perk, an unlocked one only what is left,
// and one that is due nothing. The usual wait goes in without the perk, and minutes are cut to
// whole ones, so 90 seconds left count as 1.
int priceOfHaste(Transaction& tx, const User& user, const MysteryBoxEntry& entry) {
    const Duration left = entry.locked ? waitFor(tx, user, entry.bagType) : entry.openTime - nowWithSlack(tx);
    if (left <= Duration::zero()) return 0;
    return getSpeedUpCost(rulesOf(tx).cases.at(entry.bagType).speedupStartingCost,
                          static_cast<int>(usualWait(tx, entry.bagType).totalMinutes()),
                          static_cast<std::int64_t>(left.totalMinutes()));
}

SpeedUpMysteryBoxResult speedUp(Transaction& tx, const SpeedUpMysteryBoxParams& asked) {
    User& user = tx.user();
    const MysteryBoxEntry* const entry = caseIn(user, asked.slotIndex);
    if (!entry) return {};
    const int price = priceOfHaste(tx, user, *entry);
    // The price falls as time passes, so the client may have seen a higher one. He pays the price
    // of now, and is refused only if it is above what he agreed to.
    require(price <= asked.speedupCost, "PRICE_CHANGED");
    charge(user, CurrencyType::Premium, price);
    return {{emptySlot(tx, user, *entry)}};
}

ClaimMysteryBoxRewardResult openSlot(Transaction& tx, User& user, int slot) {
    const MysteryBoxEntry* const entry = caseIn(user, slot);
    if (!entry || !entry->canBeOpened(nowWithSlack(tx))) return {};
    return {{}, {emptySlot(tx, user, *entry)}};
}

// The free case isn't removed but set up for the next time, at his highest tour and with the usual
// wait, which no perk shortens.
ClaimMysteryBoxRewardResult openFreeCase(Transaction& tx, User& user) {
    MysteryBoxEntry& entry = need(user.mysteryBoxUserData->bronzeBag);
    if (!entry.canBeOpened(nowWithSlack(tx))) return {};
    const CaseKind kind{BagType::free, highestTour(user)};
    entry.id = Catalogue::caseId(kind);
    entry.tier = kind.tour;
    entry.openTime = tx.now() + usualWait(tx, kind.type);
    tx.open<LastFreeCase>(user.id).opened = tx.now();
    return {{}, {grantCase(tx, user, kind)}};
}

// A case that is full with the pass is full without it, and not more than that.
void keepPinCaseFull(Transaction& tx, const SeasonEnds& event) {
    // Suppose 100 pins are usual and 80 with the pass: 85 are raised to 100, 120 stay 120, and 79
    // stay 79. This works only while the pass still counts in pinsRequired.
    int& pins = event.user.numberOfPinsEarned;
    if (pins >= pinsRequired(tx, event.user)) pins = std::max(pins, tx.catalogue().global().pinsEarnedRequired());
}

// Pins beyond those that it takes count for the next one.
ClaimMysteryBoxRewardResult openPinCase(Transaction& tx, User& user) {
    const int required = pinsRequired(tx, user);
    if (user.numberOfPinsEarned < required) return {};
    // With 95 pins and 80 required, 15 remain.
    user.numberOfPinsEarned -= required;
    return {{pay(tx, user, tx.catalogue().reward(Catalogue::caseId({BagType::pin, highestTour(user)}), 0))}, {}};
}

// A case that isn't there or isn't ready gives nothing.
ClaimMysteryBoxRewardResult open(Transaction& tx, const ClaimMysteryBoxRewardParams& asked) {
    switch (asked.mysteryBoxType) {
        case MysteryBoxType::SLOT:
            // Only this kind needs a slot, so it is asked for here and not for the others.
            return openSlot(tx, tx.user(), need(asked.slotIndex, "INVALID_REQUEST"));
        case MysteryBoxType::BRONZE_BAG:
            return openFreeCase(tx, tx.user());
        case MysteryBoxType::PINS_EARNED:
            return openPinCase(tx, tx.user());
        default:
            throw Refusal("INVALID_REQUEST");
    }
}

// Nobody stays broke for long. Who has a reward to claim may not be.
void hurryFreeCase(Transaction& tx, const UserLoaded& event) {
    const User& user = event.user;
    std::optional<MysteryBoxEntry>& entry = user.mysteryBoxUserData->bronzeBag;
    if (!entry || user.globalProgress->virtualCoins >= rulesOf(tx).brokeBelowCoins) return;
    if (firstWhere(user.rewards->rewardsToClaim, &RewardGrant::reason, GrantReason::mysteryBox)) return;
    // The case can only come sooner, never later. Opened at noon and due at four, with one hour
    // for the broke, it is ready at one. Before his first free case there is no record and nothing
    // changes.
    if (const auto* const last = tx.find<LastFreeCase>(user.id))
        entry->openTime = std::min(entry->openTime, last->opened + rulesOf(tx).freeCaseWhenBroke.toDuration());
}

// Half of the usual pins, rounded down, so the pin case is started but not full.
void giveVeteranCases(Transaction& tx, const PresetApplied& event) {
    if (event.name != "veteran") return;
    for (const BagType type : {BagType::gold, BagType::platinum})
        putCaseInSlot(tx, event.user, type, highestTour(event.user));
    event.user.numberOfPinsEarned = tx.catalogue().global().pinsEarnedRequired() / 2;
}

}  // namespace

// The perk divides the number, and the rest is cut off: 100 pins at 1.5 become 66. Opening the
// case and keeping it full both ask here, so they agree on when it is full.
int pinsRequired(Transaction& tx, const User& user) {
    return static_cast<int>(static_cast<float>(tx.catalogue().global().pinsEarnedRequired()) /
                            perksOf(tx, user).pinPerkMult);
}

void addCases(Routes& routes) {
    routes.command<UnlockMysteryBoxCommand>(unlock);
    routes.command<SpeedUpMysteryBoxCommand>(speedUp);
    routes.command<ClaimMysteryBoxRewardCommand>(open);
    routes.on<UserLoaded>(hurryFreeCase);
    routes.on<SeasonEnds>(keepPinCaseFull);
    routes.on<PresetApplied>(giveVeteranCases);
}

}  // namespace server
