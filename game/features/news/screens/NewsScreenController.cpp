/*
 * Draws the messages' tab from the server's list, the user's inbox and the grants that wait in the
 * reward service. Events only store their data and mark the tab as outdated; the next frame then
 * clears both sections and builds them anew. Rows for referrals come later, once the newcomer's
 * name has been looked up, and refreshIndex keeps those of an earlier drawing out of the present
 * one.
 */
#include "game/features/news/screens/NewsScreenController.h"

#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/features/news/api/UserMessageServiceApi.h"
#include "game/online/Current.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

using News = NewsScreenController;

}  // namespace

// The last two templates aren't required, because only newsSection is given messages from the
// inbox. A section without them mustn't get any, since the add methods use the template unchecked.
void NewsSection::describe(TypeDescription<NewsSection>& type) {
    type.name("NewsSection")
        .base<Component>()
        .field("container", &NewsSection::container, required)
        .field("noNewsSceneObject", &NewsSection::noNewsSceneObject, required)
        .field("newsRowTemplate", &NewsSection::newsRowTemplate, required)
        .field("userMessageRowTemplate", &NewsSection::userMessageRowTemplate)
        .field("autoClaimedUserMessageRow", &NewsSection::autoClaimedUserMessageRow);
}

template<class Row>
Row& NewsSection::addRow(const Row& model) {
    Row& row = *instantiate(model, container.get());
    row.object().setActive(true);
    // Only the copies are remembered, so clearRows destroys them and leaves the templates for the
    // next drawing.
    newsRows.emplace_back(&row.object());
    noNewsSceneObject->setActive(false);
    return row;
}

void NewsSection::addNewsRow(std::shared_ptr<MessageItem> messageItem) {
    addRow(*newsRowTemplate).setData(std::move(messageItem));
}

void NewsSection::addUserMessageRow(const UserMessageItem& userMessageItem) {
    addRow(*userMessageRowTemplate).setData({userMessageItem});
}

void NewsSection::addAutoClaimedAchievementRewardRow(std::vector<UserMessageItem> items) {
    // The check also guards setData, which reads the first message of the list.
    if (!items.empty()) addRow(*autoClaimedUserMessageRow).setData(std::move(items));
}

// Shows the sign for no news at once; the first row added afterwards hides it again.
void NewsSection::clearRows() {
    for (const Ref<Object>& row : std::exchange(newsRows, {})) destroy(row.get());
    noNewsSceneObject->setActive(true);
}

void NewsScreenController::describe(TypeDescription<NewsScreenController>& type) {
    type.name("NewsScreenController")
        .base<UIView>()
        .field("newsSection", &News::newsSection, required)
        .field("rewardsSection", &News::rewardsSection, required)
        .operation("onMessagesViewEnter", &News::onMessagesViewEnter);
}

void NewsScreenController::afterLoad() {
    UIView::afterLoad();
    subscribe<MessagingUpdatedEvent>([this](const MessagingUpdatedEvent& event) {
        messages = event.messages;
        isOutdated = true;
    });
    subscribe<UserMessagingUpdatedEvent>([this](const UserMessagingUpdatedEvent& event) {
        userMessages = event.messages;
        // Newest first: times 10, 30, 20 become 30, 20, 10. Messages of the same time keep the
        // order in which they came.
        std::ranges::stable_sort(userMessages, std::greater(), &UserMessageItem::timestamp);
        isOutdated = true;
    });
    // These two events carry nothing that is kept. The grants are read from the reward service
    // when the tab is drawn.
    subscribe<ClaimedRewardGrantsEvent>([this](const auto&) { isOutdated = true; });
    subscribe<GlobalRewardsToClaimUpdatedEvent>([this](const auto&) { isOutdated = true; });
}

void NewsScreenController::onMessagesViewEnter() { postEnterMenu("MESSAGES"); }

// So all changes of a frame cost one drawing, and none while another tab is open.
void NewsScreenController::onFrame() {
    // The flag is lowered before the drawing, so a change that comes during it raises the flag
    // again and is drawn in the next frame.
    if (std::exchange(isOutdated, false)) displayMessages();
}

void NewsScreenController::displayMessages() {
    // Must go up before any new lookup begins, so that lookups of the last drawing find another
    // number and drop their rows.
    ++refreshIndex;
    newsSection->clearRows();
    rewardsSection->clearRows();
    // Other kinds in the same list, such as alerts and messages of the day, get no row here.
    for (const auto& message : messages) {
        if (message->as<NewsMessageItem>()) newsSection->addNewsRow(message);
        if (message->as<RewardMessageItem>()) rewardsSection->addNewsRow(message);
    }
    displayUserMessages();
    // Grants aren't messages, so they are wrapped in items that a NewsRow can show and collect
    // like the rest.
    for (const auto& grant : service<RewardServiceApi>().getAdminRewards())
        rewardsSection->addNewsRow(std::make_shared<AdminRewardMessageItem>(grant, *currentGameData()));
    // A grant without a user id is left out, as there is nobody to look up. The others are asked
    // for side by side, so their rows stand in the order of the answers.
    for (const auto& grant :
         service<RewardServiceApi>().getGrants<SentReferralRewardGrant>(GrantReason::sentReferralBonus))
        if (!grant->userId.empty()) addSentReferralMessage(grant).forget();
}

// Messages about auto-claimed rewards are gathered into one row, added after the others. An inbox
// of A, claimed B, C, claimed D gives rows for A and C, then one for B and D that shows B, the
// newer.
void NewsScreenController::displayUserMessages() {
    std::vector<UserMessageItem> autoClaimed;
    for (const UserMessageItem& message : userMessages) {
        if (message.category == RewardAutoClaimedUserMessageRow::USER_MESSAGE_ITEM_CATEGORY)
            autoClaimed.push_back(message);
        else
            newsSection->addUserMessageRow(message);
    }
    newsSection->addAutoClaimedAchievementRewardRow(std::move(autoClaimed));
}

Task<> NewsScreenController::addSentReferralMessage(std::shared_ptr<SentReferralRewardGrant> grant) {
    // Remembers which drawing asked. If it was 7 and the tab has since been redrawn as 8, the
    // answer is dropped, because drawing 8 asked for itself; without this the row would appear
    // twice.
    const unsigned refresh = refreshIndex;
    const auto newcomer = co_await UserInfoManager::instance()->getSocialUserInfoData(grant->userId);
    if (!isAlive() || refresh != refreshIndex) co_return;
    const bool isKnown =
        newcomer->name != UserInfoManager::UNKNOWN_NAME && newcomer->name != GetSocialUserInfoResult::formerPlayer;
    // Only a player's own name is escaped, so that markup in it shows as typed; the localized word
    // goes in as it is.
    const std::string name = isKnown ? Text::escape(newcomer->name) : localized("social.friends-reward-modal-friend");
    rewardsSection->addNewsRow(
        std::make_shared<SentReferralRewardMessageItem>(grant, name, newcomer->imageUrl, *currentGameData()));
}
