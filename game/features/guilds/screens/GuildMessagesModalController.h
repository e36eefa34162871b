// What concerns the player and his club, the newest first: the officers' messages, requests to join, invitations, and
// notices that he was removed.
#pragma once
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class GuildPicController;
class ProfilePicController;
class TavGeneralScrollAdapter;
struct GuildMessagesItemData;

class GuildMessagesModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildMessagesModalController>& type);

    Event<> onLoading, onFailed;
    Event<bool> onShowNoData;

    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;
    void updateUI();
    void onSendMessageBtn();

private:
    void showItems(GuildServiceApi::Info guild);  // none: he has no club

    Ref<TavGeneralScrollAdapter> adapter;
    GuildServiceApi::Info guildInfo;
    NewestRequest newest;
};

// What its four kinds of row share. Their buttons are off while an answer is under way.
class GuildMessagesItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildMessagesItem>& type);

    Event<bool> onButtonsEnabled;

    void setData(LazyGeneralItemModel& model) final;

protected:
    virtual void fill(const GuildMessagesItemData& data) = 0;
    void showSentence(const char* key, const std::string& name = "...");
    void showSentenceAboutGuild(const char* key);
    void send(const Promise<>& action);

    Ref<Text> message, timeSent;
    std::string subjectId;  // of the message, the applicant or the club
    NewestRequest newest;
};

class GuildMessagesGenericItem : public GuildMessagesItem {
public:
    static void describe(TypeDescription<GuildMessagesGenericItem>& type);
    void dismissMessage();

private:
    void fill(const GuildMessagesItemData& data) override;

    Ref<Text> userName, userGuildRole;
    Ref<ProfilePicController> userProfilePic;
};

class GuildMessagesJoinRequestItem : public GuildMessagesItem {
public:
    static void describe(TypeDescription<GuildMessagesJoinRequestItem>& type);
    void onAccept();
    void onDecline();

private:
    void fill(const GuildMessagesItemData& data) override;

    Ref<ProfilePicController> profilePicController;
};

class GuildMessagesInviteItem : public GuildMessagesItem {
public:
    static void describe(TypeDescription<GuildMessagesInviteItem>& type);
    void onAccept();
    void onDecline();

private:
    void fill(const GuildMessagesItemData& data) override;

    Ref<GuildPicController> guildPicController;
};

class GuildMessagesKickItem : public GuildMessagesItem {
public:
    static void describe(TypeDescription<GuildMessagesKickItem>& type);

private:
    void fill(const GuildMessagesItemData& data) override;
};
