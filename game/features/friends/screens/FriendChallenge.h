// A friend's challenge, as a popup in the menus and as a toast during play; and the toast of a friend who comes online.
// Each challenge that is shown gets one answer: accepted, declined or put off.
#pragma once
#include "engine/motion/Tween.h"
#include "game/features/friends/api/FriendLoadData.h"
#include "game/flow/api/Toasters.h"
#include "game/ui/framework/views/UIScreen.h"

class ProfilePicController;
class Text;

// Who challenges, and to what.
class FriendChallengeCard : public Component {
public:
    static void describe(TypeDescription<FriendChallengeCard>& type);
    Task<> show(std::shared_ptr<FriendMatchLobby> lobby);  // fails when the challenger can't be fetched

private:
    Ref<Text> message, trophyVal;
    Ref<ProfilePicController> userImage;
};

class FriendChallengeController : public UIScreen {
public:
    static void describe(TypeDescription<FriendChallengeController>& type);
    using LoadData = FriendChallengeLoadData;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;
    Promise<> onBackButton() override;  // declines

    void onAccept();
    void onDecline();
    void onOk() { dismiss(); }  // later

private:
    std::shared_ptr<FriendMatchLobby> friendMatchLobby;
    bool showAgain = true;
};

// A view that drops in and goes back, without its layer.
class FriendToast : public UIView {
public:
    static void describe(TypeDescription<FriendToast>& type);

protected:
    void dropIn(std::function<void()> whenTimeIsUp);
    void goBack();

private:
    float showForSeconds = 3;
    Tween timer;
};

class FriendChallengeToaster : public FriendToast, public IFriendChallengeToaster {
public:
    static void describe(TypeDescription<FriendChallengeToaster>& type);

    void onShow(std::shared_ptr<FriendMatchLobby> lobby) override;
    bool getIsShowing() const override { return friendMatchLobby != nullptr; }
    void onDecline();
    void onOk();  // later

protected:
    void onViewWake() override;

private:
    void putOff();

    std::shared_ptr<FriendMatchLobby> friendMatchLobby;  // also while its challenger is fetched
};

class FriendOnlineToaster : public FriendToast, public IFriendOnlineToaster {
public:
    static void describe(TypeDescription<FriendOnlineToaster>& type);

    void onShow(const SocialUserInfo& socialUserInfo) override;
    bool getIsShowing() const override { return isShowing; }

private:
    Ref<ProfilePicController> profilePicController;
    Ref<Text> descriptionText;
};
