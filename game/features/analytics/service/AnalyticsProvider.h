// One destination of analytics. The base queues events until both the provider and the service are ready, and then
// sends them once a second; a subclass says what an event looks like for its destination. Made by `makeOwner`.
#pragma once
#include <deque>

#include "engine/base/Owner.h"
#include "game/features/analytics/api/AnalyticsEvent.h"

class AnalyticsProvider : public Owner {
public:
    static constexpr std::size_t mostQueued = 1000;  // of a provider that never gets ready; the oldest go first
    using Details = std::shared_ptr<AnalyticsParameters>;

    virtual void initialize() {}
    virtual void handleUserLogin(const std::shared_ptr<User>& /*user*/) {}
    void setSystemReadyForEvents() { systemReadyForEvents = true; }
    bool isReadyForEvents() const { return readyForEvents; }

    // All providers get the same object, and each may add to it.
    void postEvent(std::shared_ptr<AnalyticsEvent> event, bool sendsAtOnce);
    virtual void sendUserProfile(std::shared_ptr<User> user, Details details);  // replaces one that waits
    void sendAllEvents();  // may be entered again: a provider reports its purchases as events
    virtual void flush() {}
    // Sends what it can and stops for good.
    virtual void cleanup();

protected:
    explicit AnalyticsProvider(std::string providerType);

    virtual void send(GeneralAnalyticsEvent& /*event*/) {}
    virtual void send(AdAnalyticsEvent& /*event*/) {}
    virtual void send(SpendAnalyticsEvent& /*event*/) {}
    // False: it is tried again with the next batch.
    virtual bool updateUserProfile(const User& /*user*/, const AnalyticsParameters& /*details*/) { return true; }
    virtual void handlePeriodicPingEvent() { sendAllEvents(); }

    bool readyForEvents = false;

private:
    void sendBatch();
    void sendOne(AnalyticsEvent& event);
    void logFailure() const;

    const std::string providerType;
    bool systemReadyForEvents = false;
    std::deque<std::shared_ptr<AnalyticsEvent>> eventBuffer;
    std::shared_ptr<User> lastUser;
    Details userProfileDetails;
};

// Accepts everything and sends nothing.
class MockAnalyticsProvider : public AnalyticsProvider {
public:
    MockAnalyticsProvider() : AnalyticsProvider("MockAnalyticsProvider") { readyForEvents = true; }
};

// Copies logins, pauses and all that concerns money to the game server's log.
class ServerLogAnalyticsProvider : public AnalyticsProvider {
public:
    ServerLogAnalyticsProvider() : AnalyticsProvider("ServerLogAnalyticsProvider") { readyForEvents = true; }

protected:
    void send(GeneralAnalyticsEvent& event) override;
    void send(SpendAnalyticsEvent& event) override;
    bool updateUserProfile(const User& user, const AnalyticsParameters& details) override;
};
