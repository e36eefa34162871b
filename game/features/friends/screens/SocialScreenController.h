// The screen of friends, gifts and messages. Each tab is a view of its own; the screen's look says which one shows.
#pragma once
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class Button;
class Looks;
class Toggle;

class SocialScreenController : public UIScreen, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<SocialScreenController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    void processDeepLink() override;
    void setConnected(bool isConnected);  // to a social network

    void onFriends();
    void onGifts() { showTab(Tab::gifts); }
    void onMessages() { showTab(Tab::messages); }
    void onViewOffers();
    void onEnterPromo();

private:
    enum class Tab { friends, gifts, messages };
    void showTab(Tab tab);
    void markTabSeen();

    Ref<Looks> pages;
    std::vector<Ref<Toggle>> tabToggles;
    Ref<Button> viewOffersButton;
    Event<> onFriendsShown, onGiftsShown, onMessagesShown;
    std::optional<Tab> currentTab;
    bool isFriendsUnlocked = false;
};
