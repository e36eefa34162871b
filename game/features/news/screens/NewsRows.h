// The rows of the messages' tab. The tab makes them anew at each change, so what a tap begins doesn't need its row.
#pragma once
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "game/online/models/UserMessageData.h"

struct MessageItem;
class Text;
class WebImage;

// A picture, two lines and an age.
class MessageRow : public Component {
public:
    static void describe(TypeDescription<MessageRow>& type);
    virtual void handleRowPress() = 0;

protected:
    void show(std::string title, std::string description, Instant time, const std::string& iconUrl);

private:
    Ref<Text> titleField, timestampField, descriptionField;
    Ref<WebImage> iconImage;
};

// News to read, or a reward to collect.
class NewsRow : public MessageRow {
public:
    static void describe(TypeDescription<NewsRow>& type);
    void setData(std::shared_ptr<MessageItem> message);
    void handleRowPress() override;

private:
    std::shared_ptr<MessageItem> messageItem;
};

// Something that the server tells him in person. A tap takes it away.
class UserMessageRow : public MessageRow {
public:
    static void describe(TypeDescription<UserMessageRow>& type);
    void setData(std::vector<UserMessageItem> items);  // it shows the first
    void handleRowPress() override;

protected:
    std::vector<UserMessageItem> messageItems;
};

// Stands for all messages about rewards that were claimed for him.
class RewardAutoClaimedUserMessageRow : public UserMessageRow {
public:
    static void describe(TypeDescription<RewardAutoClaimedUserMessageRow>& type);
    static constexpr const char* USER_MESSAGE_ITEM_CATEGORY = "AutoClaimedAchievementReward";
    void handleRowPress() override;
};

// Its template has the addresses.
class CommunityRow : public Component {
public:
    static void describe(TypeDescription<CommunityRow>& type);
    void open(std::string url);
};
