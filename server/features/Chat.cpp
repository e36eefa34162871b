/*
 * Checks, stores and delivers chat lines, with the database as the history and the sessions as the
 * list of listeners. A line from a client passes the channel's right, the check of its content and
 * the pace limit before postToChat stores it and publishes it to all who subscribed. Other
 * features post through postToChat directly, without these checks. News lies in the same table
 * under a channel name of its own, so it is trimmed apart from the talk, but it reaches clients
 * under the channel's usual id.
 */
#include "server/features/Chat.h"

#include <unicode/uchar.h>

#include "engine/data/Duration.h"
#include "engine/data/Utf.h"
#include "engine/types/Json.h"
#include "game/features/chat/api/AntiSpamParams.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/net/ClientCommand.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Profiles.h"

namespace server {

namespace {

constexpr std::int64_t linesKept = 50, newsKept = 10;
constexpr std::size_t longestText = 300;
constexpr int mostAccents = 3;
constexpr int leniency = 2;  // times the client's own limits: a cut delivers many lines at once

// The name under which sessions listen. The table uses the bare channel id instead.
std::string channelOf(const std::string& channelId) { return "chat:" + channelId; }

// Whoever answers the event sets the right. It starts as none, so a channel that no handler knows
// is refused like a forbidden one.
ChatRight rightIn(Transaction& tx, const std::string& channelId) {
    ChatRight right = ChatRight::none;
    tx.raise(ChatChannelAsked{channelId, right});
    require(right != ChatRight::none, "CHAT_DISABLED");
    return right;
}

// One or two digits must follow: chat-text-7 and chat-text-42 pass, chat-text- and chat-text-123
// don't.
bool isPhraseId(std::string_view id) {
    constexpr std::string_view start = "chat-text-";
    return id.starts_with(start) && id.size() > start.size() && id.size() <= start.size() + 2 &&
           id.find_first_not_of("0123456789", start.size()) == std::string_view::npos;
}

// Only the id of a canned item is the sender's: each client shows its own words for it.
ChatMessage messageOf(Transaction& tx, const ChatMessage::Payload& payload, ChatRight right) {
    if (const auto* written = dynamic_cast<const ChatMessage::TextPayload*>(&payload)) {
        const std::string line = oneLine(written->text);
        // Free text needs the text right; phrases and emoji do with any right that rightIn lets
        // through. The length is in UTF-16 units, so a character outside the basic plane counts as
        // 2.
        require(right == ChatRight::text && !isBlank(line) && utf16Length(line) <= longestText, "INVALID_REQUEST");
        return ChatMessage(literal(line));
    }
    const InGameChatItem* const item =
        need(dynamic_cast<const ChatMessage::InGameChatItemPayload*>(&payload), "INVALID_REQUEST").inGameChatItem.get();
    if (const auto* phrase = dynamic_cast<const PreCannedTextChatItem*>(item); phrase && isPhraseId(phrase->id))
        return ChatMessage(std::make_shared<PreCannedTextChatItem>(phrase->id, ""));
    // An item of another kind, or none at all, ends here with a refusal. The picture is taken from
    // the catalogue by its number, whatever the client sent along.
    const int emoji = need(dynamic_cast<const EmojiChatItem*>(item), "INVALID_REQUEST").id;
    const std::vector<std::string> pictures = tx.catalogue().global().inGameChatEmojis();
    require(emoji >= 0 && emoji < std::ssize(pictures), "INVALID_REQUEST");
    return ChatMessage(std::make_shared<EmojiChatItem>(emoji, pictures[emoji]));
}

// Counts his stored lines in this channel for each rule. At 5 lines in 10 seconds the leniency
// allows 10, and the eleventh is refused. The new line isn't stored yet, so it doesn't count
// itself, and news doesn't count since it has another channel name.
void requirePace(Transaction& tx, const std::string& channelId) {
    for (const AntiSpamParams& rule : tx.catalogue().global().chatAntiSpamSettings()) {
        const std::int64_t since = microsecondsOf(tx.now() - Duration::fromSeconds(rule.durationInSecs));
        const auto sent = tx.database().row("SELECT count(*) FROM chat WHERE channel = ? AND user = ? AND written > ?",
                                            {channelId, tx.userId(), since});
        require(sent->number(0) < leniency * rule.maxAllowed, "USER_MUTED");
    }
}

// Where its news is stored.
std::string newsOf(const std::string& channelId) { return channelId + " news"; }

// The subquery finds the eleventh newest, and it goes with all older ones. With ten or fewer it
// finds nothing, and a comparison with NULL deletes nothing.
void forgetOldNews(Transaction& tx, const std::string& news) {
    tx.database().run(
        "DELETE FROM chat WHERE channel = ?1 AND id <= "
        "(SELECT id FROM chat WHERE channel = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
        {news, newsKept});
}

StartChatChannelSubscriptionResult subscribe(Transaction& tx, const ChatChannelParams& asked) {
    rightIn(tx, asked.channelId);
    tx.session().channels.insert(channelOf(asked.channelId));
    ChatChannelUpdatedMessage history;
    history.channelId = asked.channelId;
    // The inner queries take the newest of the talk and of the news, the outer order puts both
    // together from old to new.
    for (const auto& row :
         tx.database().rows("SELECT * FROM (SELECT id, json FROM chat WHERE channel = ? ORDER BY id DESC LIMIT ?) "
                            "UNION ALL "
                            "SELECT * FROM (SELECT id, json FROM chat WHERE channel = ? ORDER BY id DESC LIMIT ?) "
                            "ORDER BY id",
                            {asked.channelId, linesKept, newsOf(asked.channelId), newsKept})) {
        // At most 60 rows come back: then 50 go out first and 10 after them. An empty channel
        // still gets one message, without lines.
        if (std::ssize(history.messages) == linesKept) {  // a client keeps no more of one message
            tx.send(tx.userId(), "chat", history);
            history.messages.clear();
        }
        history.messages.push_back(fromJson<std::shared_ptr<ChatMessage>>(row.text(1)));
        // The JSON was stored before the row had its id, so the id has to come from the row.
        history.messages.back()->id = row.number(0);
    }
    tx.send(tx.userId(), "chat", history);
    return {};
}

// Asks for no right, so a user can also leave a channel that he may no longer read.
Empty unsubscribe(Transaction& tx, const ChatChannelParams& asked) {
    tx.session().channels.erase(channelOf(asked.channelId));
    return {};
}

SendChatMessageResult sendLine(Transaction& tx, const SendChatMessageParams& asked) {
    const ChatMessage line = messageOf(tx, need(asked.payload, "INVALID_REQUEST"), rightIn(tx, asked.channelId));
    requirePace(tx, asked.channelId);
    return {postToChat(tx, asked.channelId, tx.userId(), line).id, tx.now(), std::nullopt};
}

}  // namespace

// Control characters and line ends become one space, and none if a space precedes: a, CR, LF, b
// gives "a b". Of the combining marks on one character the first three stay and the rest are
// dropped; any other character starts the count anew.
std::string oneLine(std::string_view written) {
    std::string line;
    for (int accents = 0; !written.empty();) {
        const char32_t sign = takeCharacter(written);
        const std::uint32_t kind = U_MASK(u_charType(static_cast<UChar32>(sign)));
        accents = kind & (U_GC_MN_MASK | U_GC_ME_MASK) ? accents + 1 : 0;
        const bool isBreak = kind & (U_GC_CC_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK);
        if (isBreak ? !line.ends_with(' ') : accents <= mostAccents) appendCharacter(line, isBreak ? U' ' : sign);
    }
    return line;
}

// A text whose first visible character is a brace could pass for a JSON object by language, so it
// is wrapped in one: {hi becomes {"en":"{hi"}. Other text is returned unchanged.
std::string literal(const std::string& written) {
    const std::size_t first = written.find_first_not_of(" \n");
    if (first == written.npos || written[first] != '{') return written;
    return toJson(OrderedMap<std::string, std::string>{{"en", written}});
}

// Sender and time are set here, over whatever the caller's message holds. The id exists only after
// the insert, so it is in the message that is published and returned, but not in the stored JSON.
ChatMessage postToChat(Transaction& tx, const std::string& channelId, const std::string& senderId, ChatMessage message,
                       ChatLine line) {
    const SocialUserInfo sender = socialInfoOf(tx, senderId);
    message.sender = {senderId, sender.name, sender.imageUrl};
    message.timestamp = tx.now();
    message.id = tx.database()
                     .row("INSERT INTO chat(channel, user, written, json) VALUES(?, ?, ?, ?) RETURNING id",
                          {line == ChatLine::news ? newsOf(channelId) : channelId, senderId, microsecondsOf(tx.now()),
                           toJson(message)})
                     ->number(0);
    if (line == ChatLine::news) forgetOldNews(tx, newsOf(channelId));
    ChatChannelUpdatedMessage update;
    update.channelId = channelId;
    update.messages = {std::make_shared<ChatMessage>(message)};
    tx.publish(channelOf(channelId), "chat", update);
    return message;
}

// The text is searched in its JSON form, with quotes and escapes, so it has to be a whole string
// value: hi isn't found in "hit".
bool isInNews(Transaction& tx, const std::string& channelId, const std::string& text) {
    return tx.database()
        .row("SELECT 1 FROM chat WHERE channel = ? AND instr(json, ?)", {newsOf(channelId), toJson(text)})
        .has_value();
}

void deleteChat(Transaction& tx, const std::string& channelId) {
    tx.database().run("DELETE FROM chat WHERE channel IN (?, ?)", {channelId, newsOf(channelId)});
}

// Subscriptions live in the session, so for a user who has none there is nothing to end.
void stopListening(Transaction& tx, const std::string& userId, const std::string& channelId) {
    if (Session* const session = tx.sessionOf(userId)) session->channels.erase(channelOf(channelId));
}

void addChat(Routes& routes) {
    routes.command<StartChatChannelSubscriptionCommand>(subscribe);
    routes.command<StopChatChannelSubscriptionCommand>(unsubscribe);
    routes.command<SendChatMessageCommand>(sendLine, {.longestParams = 8 << 10});
}

}  // namespace server
