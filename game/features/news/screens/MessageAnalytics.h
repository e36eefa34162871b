// What the player did with a message, among the news or as a message of the day.
#pragma once
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/models/MessageItem.h"

inline void reportMessage(const MessageItem& message, const char* place, const char* action,
                          AnalyticsParameters parameters = {}) {
    const auto orUnknown = [](const std::string& text) { return text.empty() ? "unknown" : text; };
    parameters.set("MESSAGE_TIME", place);
    parameters.set("MESSAGE_HEADER", orUnknown(message.header));
    parameters.set("MESSAGE_ID", orUnknown(message.id));
    parameters.set("MESSAGE_BODY", orUnknown(message.body));
    parameters.set("ACTION", action);
    parameters.set("image", orUnknown(message.imageURL));
    postAnalytics("message-of-the-day", parameters);
}
