// What lets a test read the calls of a stand-in and decide its next answers:
//
//     device().ads.fill.failNext("no fill");
//     device().shareSheet.result.answerNext({}, {.lateSeconds = 30});
#pragma once
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Exception.h"

class StandIn {
public:
    StandIn();
    const std::vector<std::string>& calls() const { return history; }  // the latest ones, the oldest first

protected:
    void note(std::string call);
    const Owner& owner() const { return *lifetime; }  // of its handlers

private:
    const std::shared_ptr<Owner> lifetime;
    std::vector<std::string> history;
};

// When an answer comes; never before the next frame.
struct AnswerTiming {
    float lateSeconds = 0;
    bool fromAnotherThread = false;
};
void deliverAnswer(AnswerTiming timing, std::function<void()> settle);

template<class T>
class Script {
public:
    // Each stands for one call, in the order given.
    void answerNext(T value, AnswerTiming timing = {}) { steps.push_back({std::move(value), {}, timing}); }
    void failNext(std::string reason, AnswerTiming timing = {}) { steps.push_back({{}, std::move(reason), timing}); }
    void neverAnswerNext() { steps.emplace_back(); }

    // For the stand-in: what the test has decided, or else what it does by itself.
    Promise<T> answer(T usual) {
        if (steps.empty()) answerNext(std::move(usual));
        return takeStep();
    }
    Promise<T> answerBy(const std::function<Promise<T>()>& usual) { return steps.empty() ? usual() : takeStep(); }

private:
    struct Step {
        std::optional<T> value;
        std::optional<std::string> failure;
        AnswerTiming timing;
    };

    Promise<T> takeStep() {
        const Step step = std::move(steps.front());
        steps.pop_front();
        const Promise<T> promise;
        if (!step.value && !step.failure) return unanswered.emplace_back(promise);
        deliverAnswer(step.timing, [promise, step] {
            step.value ? promise.resolve(*step.value)
                       : promise.reject(std::make_exception_ptr(Exception(*step.failure)));
        });
        return promise;
    }

    std::deque<Step> steps;
    std::vector<Promise<T>> unanswered;  // a promise that nobody holds would count as cancelled
};
