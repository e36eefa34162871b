// Labels and views that follow the clock.
#pragma once
#include <functional>
#include <optional>

#include "engine/async/Routine.h"
#include "engine/base/Cancellation.h"
#include "engine/base/Ref.h"
#include "engine/data/Instant.h"
#include "engine/scene/Component.h"

class Text;

// Counts down to a moment of the server's clock, once a second, until it is stopped or its object is switched off.
class BasicTimerController : public Component {
public:
    static void describe(TypeDescription<BasicTimerController>& type);
    using Formatter = std::function<std::string(Duration)>;

    // Without a formatter: `TimeUtilFormatter::timeRemainingFormat`.
    void setData(std::optional<Instant> endTime, Formatter timeFormatter = {});
    void play();
    void stop();

private:
    Routine countDown();

    Ref<Text> timer;
    std::optional<RoutineHandle> timerRoutine;
    std::optional<Instant> end;
    Formatter formatter;
};

// Implemented by components.
class IUITimerSubscriber {
public:
    virtual ~IUITimerSubscriber() = default;
    virtual void onIntervalUpdate() = 0;
};

struct IUITimer {
    // At once, then every `interval` seconds of real time, until the token fires or the subscriber is destroyed.
    static void updateTimerPeriodically(IUITimerSubscriber& subscriber, double interval, CancellationToken token = {});
};
