// What a login tells the server's log and the analytics.
#pragma once

void logLastExitInfoIfAvailable();  // how the runs ended that haven't been reported yet
void sendAnalyticsLoginInfo();
