// What the player did with a message, among the news or as a message of the day.
#pragma once
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/models/MessageItem.h"

inline void reportMessage(const MessageItem& message, const char* place, const char* action,
                          AnalyticsParameters parameters = {}) {
    const auto orUnknown = [](const std::string& text) { return text.empty() ? AnalyticsWord::UNKNOWN : text; };
    parameters.set(AnalyticsKey::MESSAGE_TYPE, place);
    parameters.set(AnalyticsKey::MESSAGE_HEADER, orUnknown(message.header));
    parameters.set(AnalyticsKey::MESSAGE_ID, orUnknown(message.id));
    parameters.set(AnalyticsKey::MESSAGE_BODY, orUnknown(message.body));
    parameters.set(AnalyticsKey::ACTION, action);
    parameters.set(AnalyticsKey::IMAGE, orUnknown(message.imageURL));
    postAnalytics(AnalyticsName::MOTD, parameters);
}
