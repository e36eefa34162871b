// Who belongs to a club, and how he comes, rises and goes: by his own command or an officer's (Guilds.cpp), or as a
// computer player (GuildErrands.cpp). After its changes a caller ends with `conclude`.
#pragma once
#include <string>
#include <vector>

#include "engine/data/Guid.h"
#include "game/features/chat/api/ChatMessage.h"
#include "server/features/Chat.h"
#include "server/features/GuildWorld.h"

namespace server {

// ---- who is who ----

// Empty if he is in none.
std::string guildOf(Transaction& tx, const std::string& userId);
int divisionOfPlayer(Transaction& tx, const std::string& userId);
// Refuses unless he is one.
GuildInfo::GuildMember& memberOf(Guild& guild, const std::string& userId);
std::vector<std::string> computerMembers(const Guild& guild);
// For a person, the places of computer players count as free: they make room.
bool isFullFor(Transaction& tx, const GuildInfo& guild, const std::string& userId);
// Why he can't become a member, whatever the club's join mode; null if he can.
const char* obstacleTo(Transaction& tx, const Guild& guild, const std::string& userId);

// ---- how he comes and goes ----

// For a change. A computer club is stored from here on.
Guild& openGuild(Transaction& tx, const std::string& id);
void noteApplication(Transaction& tx, Guild& guild, const std::string& userId);
std::vector<GuildInfo::PendingMembership> requestsOf(const Guild& guild);
// His application to the club and its invitation to him, on both sides.
void dropRequests(Transaction& tx, Guild& guild, const std::string& userId);
void withdrawEverywhere(Transaction& tx, const User& user, const std::string& exceptGuildId = "");
void admit(Transaction& tx, Guild& guild, const std::string& userId, GuildRole role = GuildRole::MEMBER);
void changeRole(Transaction& tx, Guild& guild, GuildInfo::GuildMember& member, GuildRole role);
void release(Transaction& tx, Guild& guild, GuildInfo::GuildMember member);
// After every change. A person's club ends with its last person; a computer club just isn't stored any longer, unless
// somebody has applied or has left his points there.
void conclude(Transaction& tx, Guild& guild);

// ---- what is written to him ----

Instant requestExpiry(Transaction& tx);
void addAnnouncement(Transaction& tx, Guild& guild, const std::string& senderId, const std::string& text);

template<class M>
M& addMessage(Transaction& tx, std::vector<std::shared_ptr<GuildInfo::GuildMessageBase>>& messages) {
    const auto message = std::make_shared<M>();
    message->id = newGuid();
    message->sendTime = tx.now();
    message->expiresAt = requestExpiry(tx);
    messages.push_back(message);
    return *message;
}

template<class Item>
void tellChat(Transaction& tx, const Guild& guild, const std::string& userId, Item item = {}) {
    postToChat(tx, guild.info.chatChannelId, userId, ChatMessage(std::make_shared<Item>(std::move(item))),
               ChatLine::news);
}

// ---- computer players, in GuildErrands.cpp ----

void planErrand(Transaction& tx, Guild& guild, Guild::Errand::Task task, Duration after, const std::string& userId);
// The next one who comes by himself.
void planKnock(Transaction& tx, Guild& guild, Instant from);

}  // namespace server
