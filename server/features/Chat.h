// Chat channels: their last lines, and who may write what. The feature that owns a channel says who belongs to it.
#pragma once
#include <string>

#include "server/core/Transaction.h"

struct ChatMessage;

namespace server {

enum class ChatRight { none, cannedItems, text };
// News is what no person writes: who comes, rises and goes, and how he is greeted. Only a little of it is kept, and it
// takes no place from what was said.
enum class ChatLine { written, news };

// What the caller may do there.
struct ChatChannelAsked {
    const std::string& channelId;
    ChatRight& right;
};

// What a person has written, as others may see it: no line breaks, and no more accents on a letter than languages put
// there, since a tower of them covers the lines above.
std::string oneLine(std::string_view written);
// Clients read a text in braces as one in several languages, as the server and computer players write them. A person's
// is wrapped in such a text, so that it's shown as he wrote it.
std::string literal(const std::string& written);
// Stores it with the server's id, time and sender, and sends it to all who listen, the sender too.
ChatMessage postToChat(Transaction& tx, const std::string& channelId, const std::string& senderId, ChatMessage message,
                       ChatLine line = ChatLine::written);
bool isInNews(Transaction& tx, const std::string& channelId, const std::string& text);
void deleteChat(Transaction& tx, const std::string& channelId);
// For a user who has lost his right to the channel.
void stopListening(Transaction& tx, const std::string& userId, const std::string& channelId);

}  // namespace server
