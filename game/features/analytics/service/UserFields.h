// What the current user adds to analytics events. Without one, nothing.
#pragma once

class AnalyticsEvent;
struct UserUpdateEvent;

// Who he is, his device and his balances; for a `UserUpdateEvent` also his whole profile.
void updateEventFromUserInfo(AnalyticsEvent& event);
// His totals in battles, the campaign and tournaments.
void updateEventFromUserSummaryInfo(UserUpdateEvent& update);
