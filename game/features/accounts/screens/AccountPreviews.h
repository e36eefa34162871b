// Accounts other than the one in play: the one from which an identity would be taken, and a choice among several.
#pragma once
#include "engine/async/Task.h"
#include "game/online/accounts/UserGameState.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
class LoadingVisualHelperController;
class ProfilePicController;
class Template;
class Text;
struct UserSummary;

class AccountAlreadyLinkedController : public Component {
public:
    static void describe(TypeDescription<AccountAlreadyLinkedController>& type);
    void init(const NetworkIdentity& identity);

private:
    Task<> lookUp(NetworkIdentity identity);
    void setupProfilePreview(const UserSummary* summary, const SocialUserInfo* profile);

    Ref<LoadingVisualHelperController> loadingVisualHelper;
    Ref<ProfilePicController> profilePicController;
    Ref<Text> profileName, date, divisionName, trophyAmount, premiumCurrencyAmount, warning;
    Ref<Image> divisionIcon;
    NetworkIdentity latestNetworkIdentity;
};

// Its answer is the network's id of the account that he has picked.
class AccountSelectModalController : public UIScreen {
public:
    static void describe(TypeDescription<AccountSelectModalController>& type);
    static constexpr const char* templatePath = "Prefabs/Modals/ui_pool_modal_accountSelect";
    struct LoadData {
        std::vector<UserGameState> accounts;
    };
    void afterLoad() override;

private:
    std::shared_ptr<Template> itemTemplate;
    Ref<Object> pages;
};

class AccountItemController : public Component {
public:
    static void describe(TypeDescription<AccountItemController>& type);
    void setData(const UserGameState& account);
    void OnItemSelected();

private:
    Ref<Text> usernameLabel, dateCreatedLabel, lastUsedLabel, coinsLabel, trophiesLabel;
    Ref<Text> maxSoloLabel, maxFastBreakTourLabel, maxEightBallTourLabel;
    std::string id;
};
