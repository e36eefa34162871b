/*
 * Gathers the club's messages and the player's own news into one list, then fills the rows that
 * show it. updateUI asks for the club if he has one, showItems turns everything into row models,
 * and the adapter takes them sorted. Each row goes through setData, which sets the shared state
 * and then calls the subclass's fill. Names come later, through the row's own NewestRequest, and
 * the buttons answer the server through send. What subjectId identifies depends on the kind of row
 * and is settled where the row is added.
 */
#include "game/features/guilds/screens/GuildMessagesModalController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/GuildPicController.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"

using namespace GuildUtils;

// One model serves all kinds of row. The constructor sets what they share, while guild and
// guildMessage stay null unless addGuildItems sets them.
struct GuildMessagesItemData : LazyGeneralItemModel {
    GuildMessagesItemData(const char* templateName, Instant sendTime, std::string subjectId)
        : LazyGeneralItemModel(templateName), sendTime(sendTime), subjectId(std::move(subjectId)) {}

    Instant sendTime;
    std::string subjectId;
    GuildServiceApi::Info guild;                            // of the rows that come from the player's club
    std::shared_ptr<GuildInfo::GuildMessage> guildMessage;  // of an officer's message
};

namespace {

using Rows = std::vector<std::shared_ptr<GuildMessagesItemData>>;

// The reference is to the shared object, not to a slot of the vector, so it stays valid when rows
// grows.
GuildMessagesItemData& addRow(Rows& rows, const char* templateName, Instant sendTime, const std::string& subjectId) {
    return *rows.emplace_back(std::make_shared<GuildMessagesItemData>(templateName, sendTime, subjectId));
}

// A request is keyed by the applicant, because resolveGuildApplication takes his id; any other
// message is keyed by its own id, which dismissGuildMessage takes.
void addGuildItems(Rows& rows, const GuildServiceApi::Info& guild) {
    for (const auto& message : messagesForPlayer(*guild)) {
        const auto* const request = dynamic_cast<const GuildInfo::GuildApplicationMessage*>(message.get());
        GuildMessagesItemData& row =
            request ? addRow(rows, "ui_clubs_chat_item_request", message->sendTime, request->applicantId)
                    : addRow(rows, "ui_clubs_chat_item_clubMessage", message->sendTime, message->id);
        row.guild = guild;
        // Null if the message is of another type, so only the club message row may read it.
        row.guildMessage = std::dynamic_pointer_cast<GuildInfo::GuildMessage>(message);
    }
}

// Needs no club, so a player without one still sees these rows. Both kinds have the club's id as
// their subject. Of his own messages only the removals become rows, and other types are skipped.
void addUserItems(Rows& rows, const GuildUserData& own) {
    for (const GuildUserData::PendingInvitation& invitation : own.invitations)
        addRow(rows, "ui_clubs_chat_item_request_club", invitation.sendTime, invitation.guildId);
    for (const auto& message : own.messages)
        if (const auto* const kick = dynamic_cast<const GuildInfo::GuildUserKickMessage*>(message.get()))
            addRow(rows, "ui_clubs_chat_item_systemMessage", kick->sendTime, kick->guildId);
}

}  // namespace

// ---- the list ----

void GuildMessagesModalController::describe(TypeDescription<GuildMessagesModalController>& type) {
    using C = GuildMessagesModalController;
    type.name("GuildMessagesModalController")
        .base<UIScreen>()
        .field("adapter", &C::adapter, required)
        .field("onLoading", &C::onLoading)
        .field("onFailed", &C::onFailed)
        .field("onShowNoData", &C::onShowNoData)
        .operation("updateUI", &C::updateUI)
        .operation("onSendMessageBtn", &C::onSendMessageBtn);
}

// A new subscriber gets an empty event of each kind, which says nothing new.
void GuildMessagesModalController::afterLoad() {
    UIScreen::afterLoad();
    subscribe<UserGuildUpdatedEvent>([this](const UserGuildUpdatedEvent& event) {
        if (event.guildData) updateUI();
    });
    subscribe<GuildUserDataUpdatedEvent>([this](const GuildUserDataUpdatedEvent& event) {
        if (event.guildUserData) updateUI();
    });
    // The guards above drop the empty first events, so the first fill has to be asked for here.
    updateUI();
}

void GuildMessagesModalController::beginUnload(ViewPromise unloadPromise) {
    // The keyboard opened by onSendMessageBtn may still be up when the screen starts to go.
    cancelKeyboard();
    UIScreen::beginUnload(unloadPromise);
}

void GuildMessagesModalController::updateUI() {
    // Comes before the early return, so that it also runs when he has no club but a request for
    // the former one may still be under way.
    newest.begin();
    if (activeGuildId().empty()) return showItems(nullptr);
    // Loading and failure show only while there is no club data. On a later refresh the old rows
    // stay until the answer comes, and stay if it fails. Without a club showItems clears
    // guildInfo, so a club joined afterwards starts with loading again.
    if (!guildInfo) onLoading.raise();
    const auto fail = [this] {
        if (!guildInfo) onFailed.raise();
    };
    newest.follow(*this, getActiveGuildInfo(), [this](const GuildServiceApi::Info& guild) { showItems(guild); }, fail);
}

void GuildMessagesModalController::showItems(GuildServiceApi::Info guild) {
    guildInfo = std::move(guild);
    Rows rows;
    if (guildInfo) addGuildItems(rows, guildInfo);
    addUserItems(rows, *currentUser()->guildUserData);
    // Sorting upwards and then reversing puts the newest first and also turns round rows of equal
    // time. Added as A at 5, B at 9, C at 5, they sort to A, C, B and end as B, C, A. So at equal
    // times the player's own rows stand above the club's.
    std::ranges::stable_sort(rows, {}, &GuildMessagesItemData::sendTime);
    std::ranges::reverse(rows);
    adapter->data.ResetItems(rows);
    // Raised on each refresh, with false too, so that listeners hear when the list is no longer
    // empty.
    onShowNoData.raise(rows.empty());
}

void GuildMessagesModalController::onSendMessageBtn() {
    if (activeGuildId().empty()) return showNotice("guilds.part-of-guild-to-send-message");
    // He has a club but its data hasn't come, so his rights can't be checked yet and the press
    // does nothing.
    if (!guildInfo) return;
    const GuildInfo::GuildMember* const own = guildInfo->getGuildMember(currentUser()->id);
    // A player who isn't in the loaded member list is treated like one without the right.
    if (!own || !own->canSendGuildMessages()) return showNotice("guilds.no-message-permission");
    askForMessage(whileLoaded(), [this](const std::string& text) {
        guildService().sendGuildMessage(text).fail(*this, [] { showNotice("common.something-went-wrong"); }).done();
    });
}

// ---- the rows ----

void GuildMessagesItem::describe(TypeDescription<GuildMessagesItem>& type) {
    type.base<Component>()
        .field("message", &GuildMessagesItem::message, required)
        .field("timeSent", &GuildMessagesItem::timeSent, required)
        .field("onButtonsEnabled", &GuildMessagesItem::onButtonsEnabled);
}

// A row object can be filled again with another model, so everything left by the last one is reset
// here. subjectId has to be set before fill, since the subclasses ask the server with it.
void GuildMessagesItem::setData(LazyGeneralItemModel& model) {
    const auto& data = dynamic_cast<const GuildMessagesItemData&>(model);
    newest.begin();
    subjectId = data.subjectId;
    timeSent->setText(TimeUtilFormatter::timeElapsedFormat(TimeUtil::now() - data.sendTime));
    // An answer sent from the row's former content may have left the buttons off.
    onButtonsEnabled.raise(true);
    fill(data);
}

// The name is put into a text that goes through setText, so it is escaped first; names shown alone
// use setLiteralText instead.
void GuildMessagesItem::showSentence(const char* key, const std::string& name) {
    message->setText(localized(key, {{"name", Text::escape(name)}}));
}

// Shows the sentence at once with the placeholder name, then again with the real one. The key is
// kept as a bare pointer until the answer, so pass a string literal.
void GuildMessagesItem::showSentenceAboutGuild(const char* key) {
    showSentence(key);
    newest.follow(*this, guildService().getGuildSummary(subjectId),
                  [this, key](const GuildServiceApi::Summary& guild) { showSentence(key, guild->name); });
}

// The row goes when the server's news has come, so it may show something else by the time of the answer.
void GuildMessagesItem::send(const Promise<>& action) {
    // Only a ServiceApiException carries an error code to choose the notice by; other failures
    // pass an empty code along with the general message.
    const auto tell = [](const std::exception_ptr& failure) {
        const auto* const refusal = failureAs<ServiceApiException>(failure);
        showNotice(noticeOfRefusal(refusal ? refusal->errorCode : "", "common.something-went-wrong"));
    };
    onButtonsEnabled.raise(false);
    action.fail(*this, tell).done(*this, [this] { onButtonsEnabled.raise(true); });
}

void GuildMessagesGenericItem::describe(TypeDescription<GuildMessagesGenericItem>& type) {
    using C = GuildMessagesGenericItem;
    type.name("GuildMessagesGenericItem")
        .base<GuildMessagesItem>()
        .field("userName", &C::userName, required)
        .field("userGuildRole", &C::userGuildRole, required)
        .field("userProfilePic", &C::userProfilePic, required)
        .operation("dismissMessage", &C::dismissMessage);
}

// Needs a model with both guild and guildMessage set, as it reads them unchecked. The name shows a
// retrieval text until the answer comes.
void GuildMessagesGenericItem::fill(const GuildMessagesItemData& data) {
    const std::string& senderId = data.guildMessage->senderId;
    const GuildInfo::GuildMember* const sender = data.guild->getGuildMember(senderId);
    message->setLiteralText(LocManager::getStringFromJson(data.guildMessage->messageBody));
    // The sender may no longer be a member, and then there is no role to pass.
    showRole(*userGuildRole, sender ? std::optional(sender->role) : std::nullopt);
    userName->setLiteralText(localized("common.retrieval"));
    userProfilePic->setUserAndImage(senderId).done();
    newest.follow(*this, UserInfoManager::instance()->getName(senderId),
                  [this](const std::shared_ptr<SocialUserInfo>& info) { userName->setLiteralText(info->name); });
}

void GuildMessagesGenericItem::dismissMessage() { send(guildService().dismissGuildMessage(subjectId)); }

void GuildMessagesJoinRequestItem::describe(TypeDescription<GuildMessagesJoinRequestItem>& type) {
    using C = GuildMessagesJoinRequestItem;
    type.name("GuildMessagesJoinRequestItem")
        .base<GuildMessagesItem>()
        .field("profilePicController", &C::profilePicController, required)
        .operation("onAccept", &C::onAccept)
        .operation("onDecline", &C::onDecline);
}

void GuildMessagesJoinRequestItem::fill(const GuildMessagesItemData&) {
    // Being static, it can be used in the callback below without a capture and outlives the
    // request.
    static constexpr const char* sentence = "guilds.join-request-message";
    showSentence(sentence);
    profilePicController->setUserAndImage(subjectId).done();
    newest.follow(*this, UserInfoManager::instance()->getName(subjectId),
                  [this](const std::shared_ptr<SocialUserInfo>& info) { showSentence(sentence, info->name); });
}

void GuildMessagesJoinRequestItem::onAccept() { send(guildService().resolveGuildApplication(subjectId, true)); }
void GuildMessagesJoinRequestItem::onDecline() { send(guildService().resolveGuildApplication(subjectId, false)); }

void GuildMessagesInviteItem::describe(TypeDescription<GuildMessagesInviteItem>& type) {
    using C = GuildMessagesInviteItem;
    type.name("GuildMessagesInviteItem")
        .base<GuildMessagesItem>()
        .field("guildPicController", &C::guildPicController, required)
        .operation("onAccept", &C::onAccept)
        .operation("onDecline", &C::onDecline);
}

void GuildMessagesInviteItem::fill(const GuildMessagesItemData&) {
    guildPicController->setImageWithGuildId(subjectId).done();
    showSentenceAboutGuild("guilds.invite-message");
}

void GuildMessagesInviteItem::onAccept() {
    // Checked before send, so the buttons stay on and he can accept after leaving his club.
    if (guildService().isUserInGuild()) return showNotice("guilds.invite-leave-first");
    send(guildService().resolveGuildInvitation(subjectId, true));
}

void GuildMessagesInviteItem::onDecline() { send(guildService().resolveGuildInvitation(subjectId, false)); }

void GuildMessagesKickItem::describe(TypeDescription<GuildMessagesKickItem>& type) {
    type.name("GuildMessagesKickItem").base<GuildMessagesItem>();
}

// Only informs: this kind of row registers no operations and sends no answer.
void GuildMessagesKickItem::fill(const GuildMessagesItemData&) { showSentenceAboutGuild("guilds.kicked-message"); }
