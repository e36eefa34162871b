// The rows of badges in a player's profile. A badge that he hasn't earned is grey; a tap on any says what it is for.
#pragma once
#include <map>

#include "engine/motion/Tween.h"
#include "game/features/profiles/screens/ProfileStats.h"
#include "game/online/models/UserSummary.h"

class Button;
class RectTransform;
class Template;
class WebImage;

// Pops up over what was tapped and follows it, until the next touch.
class ProfileBubble : public Component {
public:
    static void describe(TypeDescription<ProfileBubble>& type);

protected:
    void appearOver(RectTransform& target);
    void onLate() override;

private:
    void follow();
    void grow(float to, float seconds, std::function<void()> then);

    Ref<RectTransform> point, anchor;
    Tween motion;
    bool isDismissable = false;
};

class ProfileBadgeItem;

// A profile has one, for all its badges.
class ProfileBadgeInfo : public ProfileBubble {
public:
    static void describe(TypeDescription<ProfileBadgeInfo>& type);
    void setData(ProfileBadgeItem& badgeItem, const std::string& locOverride);

private:
    Ref<Text> badgeInfo;
};

class ProfileBadgeItem : public Component {
public:
    static void describe(TypeDescription<ProfileBadgeItem>& type);

    const std::string& badgeId() const { return id; }
    void setBadgeId(std::string badgeId);
    void setEarned(bool earned);
    void setText(std::string text);
    // Without words of its own the bubble has those of the badge's id.
    void setInfoData(ProfileBadgeInfo& bubble, std::string badgeInfoLocOverride);
    void onBadgePressed() { badgeInfo->setData(*this, infoLocOverride); }

private:
    Ref<WebImage> image;
    Ref<Text> textField;
    Ref<ProfileBadgeInfo> badgeInfo;
    std::string id, infoLocOverride;
};

// The base of the rows: a label that counts, over a strip of badges.
class ProfileBadgeRow : public ProfilePanel {
public:
    static void describe(TypeDescription<ProfileBadgeRow>& type);

protected:
    ProfileBadgeItem& addBadge(std::string id, bool isEarned, std::string words = {});
    void labelAs(const std::string& key);       // "Name (2/6)"
    void labelByCount(const std::string& key);  // a text with {current} and {total}

private:
    Ref<Text> badgesLabelField;
    Ref<Object> content;
    std::shared_ptr<Template> badgePrefab;
    Ref<ProfileBadgeInfo> badgeInfo;
    int earned = 0, total = 0;
};

// The achievements that its template chooses.
class ProfileGeneralBadgesUIWidget : public ProfileBadgeRow {
public:
    static void describe(TypeDescription<ProfileGeneralBadgesUIWidget>& type);
    void setData(const UserSummary& userSummary) override;

private:
    std::string labelLocKey;
    std::vector<AchievementBadgeType> filter;
};

// All achievements.
class ProfileBadgeSectionUIWidget : public ProfileBadgeRow {
public:
    static void describe(TypeDescription<ProfileBadgeSectionUIWidget>& type);
    void setData(const UserSummary& userSummary) override;
};

// One for each level of the campaign.
class ChallengeBadgesUIWidget : public ProfileBadgeRow {
public:
    static void describe(TypeDescription<ChallengeBadgesUIWidget>& type);
    void setData(const UserSummary& userSummary) override;
    static std::map<int, bool> levelsOf(const UserSummary& userSummary);  // whether he has all their stars
};

// One for each table that can be fitted with parts.
class ProfileTableBadgesUIWidget : public ProfileBadgeRow {
public:
    static void describe(TypeDescription<ProfileTableBadgesUIWidget>& type);
    void setData(const UserSummary& userSummary) override;
};

// His latest places in tournaments.
class TournamentBadgesUIWidget : public ProfilePanel {
public:
    static void describe(TypeDescription<TournamentBadgesUIWidget>& type);
    static constexpr std::size_t NUMBER_OF_BADGES = 6;
    void setData(const UserSummary& userSummary) override;

private:
    std::shared_ptr<Template> badge;
    Ref<Button> viewAllButton;
    Ref<Object> emptyMessage;
};
