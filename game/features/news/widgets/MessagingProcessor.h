// Shows the messages of the day that are due at a place, one kind after the other: endless offers, offers of the
// moment, the track of rewards for videos, and the rest as slides. A screen calls it when it has shown:
//
//     co_await MessagingProcessor::processAllMessages(MessageItem::channel_mainMenu);
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/online/models/MessageItem.h"

struct User;

namespace MessagingProcessor {

using Motds = std::vector<std::shared_ptr<MOTDMessageItem>>;
using Channel = std::optional<std::string>;  // none: those of every place

// Resolves when the last popup has closed; at once before the tutorial is finished. Cancelled when the player goes on
// to another screen.
Promise<> processAllMessages(Channel channel, bool bypassTimeCheck = false);
bool hasAnyMessages();  // for any place, seen or not

Motds getMOTDItems(const Channel& channel, bool bypassTimeCheck, MOTDMessageItem::Category category);
bool passesTimeCheck(const MOTDMessageItem& messageItem, const User& user, bool bypassTimeCheck);

}  // namespace MessagingProcessor

namespace ProgressiveRewardExpressionHandler {

// Such as "inCountry('DE', 'AT') || notInCountry('US')". Throws for what it can't answer with true or false.
bool didMeetRequirement(const std::string& expression, const User& user);

}  // namespace ProgressiveRewardExpressionHandler
