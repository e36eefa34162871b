// What the server has to tell the players: news, alerts, events, rewards and messages of the day.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct AcceptedReferralRewardGrant;
struct AdminRewardGrant;
struct GlobalGameData;
struct PurchaseableInterstitialItem;
struct RewardGrant;
struct SentReferralRewardGrant;

struct MessageItem {
    static void describe(TypeDescription<MessageItem>& type);
    virtual ~MessageItem() = 0;

    static constexpr const char* channel_iOS = "iOS";
    static constexpr const char* channel_android = "Android";
    static constexpr const char* channel_battle = "Battle";
    static constexpr const char* channel_mainMenu = "Main Menu";
    static constexpr const char* channel_tourSelect = "Tour Select";
    static constexpr const char* channel_bootFlow = "Boot Flow";
    static constexpr const char* channel_tournament_hub = "Tournament Hub";

    std::string id, name;
    std::optional<Instant> purgeTime;
    Instant startDate;
    bool showPurgeTime = false;
    std::vector<std::string> channels;  // where it may appear
    bool unlimitedViews = false;
    std::vector<std::string> users;
    std::string iconURL;
    std::string header, description, body;  // plain, or JSON objects by language
    std::string imageURL, link, modalButtonText;
    int order = 0;
    std::string webViewURL;
    bool disableSound = false, mustView = false;
    int updateVersion = 0;

    std::string localizedHeader() const;
    std::string localizedDescription() const;
    std::string localizedBody() const;
    std::string localizedModalButtonText() const;
    bool supportsModal() const { return body.empty() || link.empty(); }
    // The message as one of that kind, else null: `message.as<NewsMessageItem>()`.
    template<class Kind>
    const Kind* as() const {
        return dynamic_cast<const Kind*>(this);
    }
    // The same message in the same revision.
    bool operator==(const MessageItem& other) const { return id == other.id && updateVersion == other.updateVersion; }

protected:
    void presentGrant(const RewardGrant& grant, std::string icon);
};

struct NewsMessageItem : MessageItem {
    static void describe(TypeDescription<NewsMessageItem>& type);
};

struct AlertMessageItem : MessageItem {
    static void describe(TypeDescription<AlertMessageItem>& type);
};

struct RewardMessageItem : MessageItem {
    static void describe(TypeDescription<RewardMessageItem>& type);
    enum class RewardType { coins, premium, mysteryBag };
    friend void describe(EnumDescription<RewardType>& type);
    std::string rewardId;
    RewardType rewardType{};
};

struct EventMessageItem : MessageItem {
    static void describe(TypeDescription<EventMessageItem>& type);
    std::string toasterImage, linkedId;
};

struct MOTDMessageItem : MessageItem {
    static void describe(TypeDescription<MOTDMessageItem>& type);

    enum class Category { Default, ContextualOffer, ProgressiveRewards, EndlessOffers };
    static constexpr Category AllCategories[] = {Category::Default, Category::ContextualOffer,
                                                 Category::ProgressiveRewards, Category::EndlessOffers};

    struct ContextualOffer {
        static void describe(TypeDescription<ContextualOffer>& type);
        std::string coType, eligibilityRules;
        std::vector<std::string> storeItemIds;
        std::shared_ptr<PurchaseableInterstitialItem>
            interstitialItem;  // not in JSON; null for a kind that we don't know
    };

    int cooldownInMin = 0;
    bool mustSee = false;
    std::optional<ContextualOffer> contextualOffer;
    std::string clientSideExpression;  // a condition for showing it
    std::string category;

    Category getMotdCategory() const;

private:
    void afterRead();
};

// The next three never come from the server: they show grants among the news. Each throws for a grant without a time.
struct AdminRewardMessageItem : MessageItem {
    AdminRewardMessageItem(std::shared_ptr<AdminRewardGrant> grant, const GlobalGameData& data);
    std::shared_ptr<AdminRewardGrant> grant;
};

struct AcceptedReferralRewardMessageItem : MessageItem {
    AcceptedReferralRewardMessageItem(std::shared_ptr<AcceptedReferralRewardGrant> grant, const GlobalGameData& data);
    std::shared_ptr<AcceptedReferralRewardGrant> grant;
};

struct SentReferralRewardMessageItem : MessageItem {
    SentReferralRewardMessageItem(std::shared_ptr<SentReferralRewardGrant> grant, const std::string& friendName,
                                  std::string friendIconURL, const GlobalGameData& data);
    std::shared_ptr<SentReferralRewardGrant> grant;
    BagType friendInviteRewardBagType{};
};

// The older forms of a message.
struct ExpandedMessage {
    static void describe(TypeDescription<ExpandedMessage>& type);
    std::string guid;
    Instant purgeTime;
    std::string messageType, header, message, buttonMessage;
    std::string link;  // "hyperlink" in JSON
    std::vector<std::string> channels;

    bool isAlertType() const { return messageType == "alert"; }
    bool isMessageType() const { return !isAlertType(); }
};

struct MOTD {
    static void describe(TypeDescription<MOTD>& type);
    std::string guid;
    Instant purgeTime;
    std::string motdType, header;
    int order = 0;
    std::string message, buttonMessage, imageURL;
    std::string link;  // "hyperlink" in JSON
    std::vector<std::string> channels;
    int mustSee = 0, maxViews = 0;
    Instant displayTimer;
    std::vector<std::string> users;
};
