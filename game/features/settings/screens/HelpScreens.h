// The help with its topics, the question whether he would rate the game, and small things that stand on such screens.
#pragma once
#include "engine/async/Task.h"
#include "game/flow/api/FlowViews.h"
#include "game/ui/framework/views/UIScreen.h"

class ScrollView;
class Template;
class Text;

class HelpScreenController : public UIScreen {
public:
    static void describe(TypeDescription<HelpScreenController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void scrollToRow(const Object& row);
    void goToPrivacy();
    void goToTerms();
    void goToSite();

private:
    Task<> fillSupportBlock();

    std::shared_ptr<Template> helpRowItemTemplate;
    Ref<Object> helpContent;
    Ref<ScrollView> helpScrollRect;
    Ref<Text> supportInfoField;
    std::vector<std::string> helpIds, modeHelpIds, liveHelpIds;
};

class HelpRowItem : public Component {
public:
    static void describe(TypeDescription<HelpRowItem>& type);
    void setData(const std::string& topicId);
    void ScrollToThis(bool isOpen);

private:
    Ref<Text> titleField, subtitleField, bodyField;
    Ref<Object> contactButton;
};

class RateUsModalController : public UIScreen {
public:
    static void describe(TypeDescription<RateUsModalController>& type);
    void rateNow();
    void maybeLater() { choose(RateUsLoadData::ChoiceType::MAYBE_LATER); }
    void noThanks() { choose(RateUsLoadData::ChoiceType::NO_THANKS); }

private:
    void choose(RateUsLoadData::ChoiceType choice);
};

// The versions of client and server, and the player's id.
class UserIdsSettingsUIWidget : public Component {
public:
    static void describe(TypeDescription<UserIdsSettingsUIWidget>& type);
    void onCopyToClipboard();

protected:
    void onFirstFrame() override;

private:
    Task<> fill();
    Ref<Text> clientVersionTextField, serverVersionTextField, userIdTextField;
};

// A button to a community's page, whose address is a setting of the server. Without one it isn't there.
class UIWidgetOpenPredefinedURL : public Component {
public:
    static void describe(TypeDescription<UIWidgetOpenPredefinedURL>& type);
    void Open();

protected:
    void onFirstFrame() override;

private:
    std::string setting;  // such as "discordURL"
};

// A marker that the player sees only so many times.
class UpdateViewCountAndHideSceneObjectBasedOnClientSetting : public Component {
public:
    static void describe(TypeDescription<UpdateViewCountAndHideSceneObjectBasedOnClientSetting>& type);

protected:
    void onWake() override;

private:
    std::string clientSetting;
    int viewCountToHide = 1;
};
