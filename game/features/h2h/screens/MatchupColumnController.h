// The parts that the screens before and after a match share: a player's side, and the tour's head.
#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class H2HChatBubble;
class Image;
class Text;
class UserPicAndTrophy;
class WebImage;
struct H2HConfigItem;
struct InventoryBag;
struct SocialUserInfo;

class MatchupColumnController : public Component {
public:
    static void describe(TypeDescription<MatchupColumnController>& type);
    using Info = std::shared_ptr<SocialUserInfo>;

    Ref<UserPicAndTrophy> userPicAndTrophy;

    // The trophies show at once, name and picture when they have come. Fails for an empty id.
    Task<Info> setUserInfo(std::string id, int totalTrophies);
    const std::string& getUserId() const { return userId; }
    void setEquipment(const InventoryBag& bag);

    void setCoinAmount(std::int64_t coins);
    void deductCoins(std::int64_t coins);  // counts down for a second
    void setTrophyAmount(int amount);
    void hideTrophies();  // for games that count none
    void setTrophyChange(int delta, float seconds);  // counts on from there, never below 0

protected:
    void onFirstFrame() override;

private:
    void setBall(const std::string& cueBallId);
    Task<> setCue(std::string cueId);

    Ref<Text> userNameField, trophiesField;
    // Each of these may be absent.
    Ref<Text> userCoinField, cueBallName, cueName;
    Ref<WebImage> cueBallImage, cueImage;
    Ref<H2HChatBubble> chatBubble, actionBubble;

    std::string userId;
    std::int64_t userCoinAmount = 0;
};

class MatchupHeader : public Component {
public:
    static void describe(TypeDescription<MatchupHeader>& type);
    void show(const H2HConfigItem& tour);

private:
    Ref<WebImage> tourLogo, scene;
    Ref<Text> tourTitle, tourNumber;
};
