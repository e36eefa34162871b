// The messages' tab: rewards that wait, news, and what the server tells the player in person.
#pragma once
#include "game/features/news/screens/NewsRows.h"
#include "game/ui/framework/views/UIView.h"

struct SentReferralRewardGrant;

// Rows in one container, with noNewsSceneObject shown in their place while there are none. The
// rows are copies of the templates and belong to the section until clearRows.
class NewsSection : public Component {
public:
    static void describe(TypeDescription<NewsSection>& type);

    void addNewsRow(std::shared_ptr<MessageItem> messageItem);
    void addUserMessageRow(const UserMessageItem& userMessageItem);
    void addAutoClaimedAchievementRewardRow(std::vector<UserMessageItem> items);  // none for none
    void clearRows();

private:
    template<class Row>
    Row& addRow(const Row& model);

    Ref<Object> container, noNewsSceneObject;
    Ref<NewsRow> newsRowTemplate;
    // Both have the base type: setData is declared there and handleRowPress is virtual, so the
    // second may be a RewardAutoClaimedUserMessageRow.
    Ref<UserMessageRow> userMessageRowTemplate, autoClaimedUserMessageRow;
    std::vector<Ref<Object>> newsRows;
};

class NewsScreenController : public UIView {
public:
    static void describe(TypeDescription<NewsScreenController>& type);

    void afterLoad() override;
    void onMessagesViewEnter();

protected:
    void onFrame() override;

private:
    void displayMessages();
    void displayUserMessages();
    Task<> addSentReferralMessage(std::shared_ptr<SentReferralRewardGrant> grant);

    Ref<NewsSection> newsSection, rewardsSection;
    std::vector<std::shared_ptr<MessageItem>> messages;
    // Newest first, as sorted on arrival.
    std::vector<UserMessageItem> userMessages;
    bool isOutdated = false;
    // Number of the present drawing; a lookup that returns to a different one adds no row.
    unsigned refreshIndex = 0;
};
