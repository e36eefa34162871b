// What the server has to tell a player: news, the day's gift, alerts and messages of the day. All follow from the day
// and from how far he is; only what he has seen is kept.
#include "engine/types/TypeDescription.h"
#include "game/features/news/api/MessagingCommands.h"
#include "game/features/news/api/MessagingTopic.h"
#include "game/features/news/api/UserMessageCommands.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Store.h"
#include "game/online/models/UserMessageData.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

struct NewsData {
    static constexpr const char* file = "news";
    // One shape serves all the lists below. Fields that a list has no use for stay empty: the
    // reward's id is read for rewards, the category, condition and store items for messages of the
    // day.
    struct Entry {
        std::string id, header, description, body, button, link, iconURL, imageURL;
        std::string channel = MessageItem::channel_mainMenu;  // where a message of the day comes by itself
        std::optional<CueSchoolUnlock> needs;
        std::optional<Schedule> schedule;  // it is a new message each time; without one it comes once
        Period lastStretch;                // it shows only so long before each end
        bool showsTimeLeft = false, isForClubless = false;
        std::string rewardId, category, condition;
        std::vector<std::string> storeItemIds;

        static void describe(TypeDescription<Entry>& type) {
            type.field("id", &Entry::id)
                .field("header", &Entry::header)
                .field("description", &Entry::description)
                .field("body", &Entry::body)
                .field("button", &Entry::button)
                .field("link", &Entry::link)
                .field("iconURL", &Entry::iconURL)
                .field("imageURL", &Entry::imageURL)
                .field("channel", &Entry::channel)
                .field("needs", &Entry::needs)
                .field("schedule", &Entry::schedule)
                .field("lastStretch", &Entry::lastStretch)
                .field("showsTimeLeft", &Entry::showsTimeLeft)
                .field("isForClubless", &Entry::isForClubless)
                .field("rewardId", &Entry::rewardId)
                .field("category", &Entry::category)
                .field("condition", &Entry::condition)
                .field("storeItemIds", &Entry::storeItemIds);
        }
    };
    // The tips have no schedule of their own; this one moves from one tip to the next.
    Schedule tipSchedule;
    std::vector<Entry> tips, news, rewards, events, alerts, ofTheDay;

    static void describe(TypeDescription<NewsData>& type) {
        type.field("tipSchedule", &NewsData::tipSchedule)
            .field("tips", &NewsData::tips)
            .field("news", &NewsData::news)
            .field("rewards", &NewsData::rewards)
            .field("events", &NewsData::events)
            .field("alerts", &NewsData::alerts)
            .field("ofTheDay", &NewsData::ofTheDay);
    }
};
using Entry = NewsData::Entry;

// The session in which he last saw a message of the day.
struct LastAnnouncement {
    // The session is compared with the user's active one, so a new session lets a message of the
    // day come by itself again.
    static constexpr const char* kind = "lastAnnouncement";
    std::string id, sessionId;

    static void describe(TypeDescription<LastAnnouncement>& type) {
        type.field("id", &LastAnnouncement::id).field("sessionId", &LastAnnouncement::sessionId);
    }
};

// The messages of one user at this moment.
class Bulletin {
public:
    // The whole list is built here, in the order in which the client gets it. The topic and the
    // commands each build their own, so a command finds just the messages that apply to him at
    // that moment, under the same ids.
    Bulletin(Transaction& tx, const User& user) : tx(tx), user(user) {
        const NewsData& data = tx.catalogue().data<NewsData>();
        // Tips take turns: with 5 of them, number 12 shows the one at index 2. The entry is copied
        // because the next line gives it a schedule, and with that an id for each run.
        Entry tip = data.tips.at(data.tipSchedule.at(tx.now()).number % data.tips.size());
        tip.schedule = data.tipSchedule;
        add<NewsMessageItem>(tip);
        for (const Entry& entry : data.news) add<NewsMessageItem>(entry);
        for (const Entry& entry : data.rewards) addReward(entry);
        for (const Entry& entry : data.events)
            if (auto* event = add<EventMessageItem>(entry)) event->linkedId = event->id;
        // With this setting off, alerts and messages of the day are left out altogether.
        if (!tx.settings().interruptsPlayers) return;
        for (const Entry& entry : data.alerts) add<AlertMessageItem>(entry);
        const LastAnnouncement* const last = tx.find<LastAnnouncement>(user.id);
        // The first time there is no record, and he may get one.
        mayAnnounce = !last || last->sessionId != user.activeSessionId;
        for (const Entry& entry : data.ofTheDay) addOfTheDay(entry);
    }

    const MessageItem* find(const std::string& id) const { return firstWhere(messages, &MessageItem::id, id).get(); }

    std::vector<std::shared_ptr<MessageItem>> messages;
    // The first moment at which a dated message appears or ends. Each one that is dated can bring
    // it forward.
    Instant nextEdge = Instant::latest();

private:
    bool hasSeen(const std::string& id) const { return user.messagingUserStates.contains(id); }

    // Null when it isn't for him, or not now.
    template<class Item>
    Item* add(const Entry& entry) {
        // Tested before the dates, so a message that isn't for him doesn't make the topic change.
        if ((entry.needs && !isUnlocked(tx, user, *entry.needs)) || (entry.isForClubless && user.hasActiveGuild()))
            return nullptr;
        const auto item = std::make_shared<Item>();
        // The name stays the entry's own, while date gives the id a part for the run.
        item->id = item->name = entry.id;
        // A message without a schedule counts from the day he joined and has no end.
        item->startDate = user.dateJoined.value_or(Instant());
        // One that hasn't begun is left out, but its start has been noted in nextEdge by then, so
        // the topic is made again in time.
        if (entry.schedule && !date(*item, entry)) return nullptr;
        item->header = entry.header;
        item->description = entry.description;
        item->body = entry.body;
        item->modalButtonText = entry.button;
        item->link = entry.link;
        item->iconURL = entry.iconURL;
        item->imageURL = entry.imageURL;
        item->showPurgeTime = entry.showsTimeLeft;
        messages.push_back(item);
        // The list owns the item. The callers use the pointer to fill in what is special to its
        // type.
        return item.get();
    }

    bool date(MessageItem& item, const Entry& entry) {
        const Occurrence run = entry.schedule->at(tx.now());
        const Duration stretch = entry.lastStretch.toDuration();
        item.id = run.id(entry.id);
        // With a run of seven days and a last stretch of two, the message starts after five. On
        // day 3 it is hidden and the next edge is that start; on day 6 it shows and the next edge
        // is the end.
        item.startDate = stretch > Duration::zero() ? run.end - stretch : run.start;
        item.purgeTime = run.end;
        const bool hasBegun = item.startDate <= tx.now();
        nextEdge = std::min(nextEdge, hasBegun ? run.end : item.startDate);
        return hasBegun;
    }

    void addReward(const Entry& entry) {
        RewardMessageItem* const reward = add<RewardMessageItem>(entry);
        if (!reward) return;
        // Whether he has had it can be told only from the id with its run, so the message is added
        // first. It is still the last one, and pop_back takes off the right one.
        if (hasSeen(reward->id)) return messages.pop_back();
        const RewardItem& item = tx.catalogue().reward(entry.rewardId, highestTour(user));
        using enum RewardMessageItem::RewardType;
        reward->rewardId = Catalogue::rewardId(entry.rewardId, highestTour(user));
        // A reward with both coins and premium is shown as coins, and one with neither as a bag.
        reward->rewardType = item.virtualCoins > 0 ? coins : item.premium > 0 ? premium : mysteryBag;
    }

    bool isOnOffer(const Entry& entry) const {
        if (entry.category == "EndlessOffers")
            return std::ranges::any_of(user.store->endlessOffers.activeEntries,
                                       [](const auto& chain) { return chain.hasItemToPurchase(); });
        // An entry without store items passes, since nothing has to be on offer for it.
        return std::ranges::all_of(entry.storeItemIds,
                                   [&](const std::string& id) { return user.store->eligibleForContextualOffer(id); });
    }

    // One a sitting comes by itself: the first of the place that he visits. The others have no channel: he sees them
    // only when he asks for offers.
    void addOfTheDay(const Entry& entry) {
        MOTDMessageItem* const motd = isOnOffer(entry) ? add<MOTDMessageItem>(entry) : nullptr;
        if (!motd) return;
        motd->category = entry.category;
        motd->clientSideExpression = entry.condition;
        if (!entry.storeItemIds.empty()) {
            // With the tour in its id, an offer counts as a new message once he has reached a
            // higher tour. This has to come before the test of what he has seen.
            motd->id += "." + std::to_string(highestTour(user));
            motd->contextualOffer = {"BuyNowInterstitialItem", "", entry.storeItemIds, nullptr};
        }
        // The place is taken in the last test, so a message that he has already seen doesn't keep
        // the next one from it.
        if (mayAnnounce && !hasSeen(motd->id) && placesTaken.insert(entry.channel).second)
            motd->channels = {entry.channel};
    }

    Transaction& tx;
    const User& user;
    bool mayAnnounce = false;
    std::set<std::string> placesTaken;
};

TopicState messagingTopic(Transaction& tx, const User& user) {
    const Bulletin bulletin(tx, user);
    const auto message = std::make_shared<MessagesUpdatedMessage>();
    for (const auto& item : bulletin.messages) {
        message->updatedMessages.set(item->id, item);
        // The ids are sent as a list too, which gives the client the order of the messages.
        message->orderedIds.push_back(item->id);
    }
    return {message, bulletin.nextEdge};
}

// What he has seen of messages that are over is forgotten.
void noteSeen(Transaction& tx, const MessageItem& message) {
    OrderedMap<std::string, MessagingUserState>& states = tx.user().messagingUserStates;
    // Runs over a copy, because states are erased from the original on the way.
    for (const auto& [id, state] : OrderedMap(states))
        if (state.nextDisplayTime <= tx.now()) states.erase(id);
    MessagingUserState& state = states[message.id];
    state.id = message.id;
    // Kept until the message ends. Its next run has another id, so nothing is lost by forgetting
    // it then. One without an end is kept for 36500 days, about a hundred years.
    state.nextDisplayTime = message.purgeTime.value_or(tx.now() + Duration::fromDays(36500));
    ++state.timesSeen;
}

Empty markSeen(Transaction& tx, const UpdateMessagingStateParams& asked) {
    const Bulletin bulletin(tx, tx.user());
    for (const auto& message : bulletin.messages) {
        // Ids that aren't in his list now are passed over. Rewards are left out because a seen
        // reward counts as claimed: marking it here would take the gift from him unpaid.
        if (!holds(asked.messageIds, message->id) || message->as<RewardMessageItem>()) continue;
        noteSeen(tx, *message);
        // No further message of the day comes by itself in this session.
        if (message->as<MOTDMessageItem>())
            tx.open<LastAnnouncement>(tx.userId()).sessionId = tx.user().activeSessionId;
    }
    return {};
}

// One that is claimed or over brings nothing.
ClaimRewardMessageItemResult claimReward(Transaction& tx, const ClaimRewardMessageItemParams& asked) {
    const Bulletin bulletin(tx, tx.user());
    // Null for an unknown id and for a message of another type. A claimed reward isn't found
    // either, since addReward leaves it out.
    const auto* const reward = dynamic_cast<const RewardMessageItem*>(bulletin.find(asked.messageId));
    if (!reward) return {};
    // This note is what stops a second claim of the same reward.
    noteSeen(tx, *reward);
    return {{{}, {pay(tx, tx.user(), tx.catalogue().reward(reward->rewardId, highestTour(tx.user())))}}};
}

Empty clearUserMessage(Transaction& tx, const ClearUserMessageItemParams& asked) {
    // These are the notes stored with the user, such as the one about missions claimed for him,
    // and not those of the Bulletin. An unknown id changes nothing.
    std::erase_if(tx.user().userMessageData->messages,
                  [&](const UserMessageItem& message) { return message.id == asked.messageId; });
    return {};
}

}  // namespace

void addNews(Routes& routes, const Catalogue& catalogue) {
    catalogue.data<NewsData>();
    routes.topic("messaging", messagingTopic);
    routes.command<UpdateMessagingStateCommand>(markSeen);
    routes.command<ClaimRewardMessageItemCommand>(claimReward);
    routes.command<ClearUserMessageItemCommand>(clearUserMessage);
}

}  // namespace server
