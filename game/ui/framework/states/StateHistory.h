// For screens that switch between panels of their own: the current panel as a value of an enumeration, and the way
// back.
#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/Event.h"
#include "game/ui/framework/views/UIView.h"

template<class T>
class StateHistoryManager {
public:
    Event<int> OnHistorySizeChanged;
    Event<T> OnStateChanged;

    // A state stands in the history once at most.
    void gotoState(T newState, bool addToHistory) {
        if (addToHistory && !std::ranges::count(stateHistory, newState)) {
            stateHistory.push_back(newState);
            OnHistorySizeChanged.raise(getHistoryCount());
        }
        currentState = newState;
        OnStateChanged.raise(newState);
    }
    // To the entry below the last one, whatever the current state is.
    bool gotoPreviousStateIfPossible() {
        if (stateHistory.size() < 2) return false;
        stateHistory.pop_back();
        currentState = stateHistory.back();
        OnHistorySizeChanged.raise(getHistoryCount());
        OnStateChanged.raise(currentState);
        return true;
    }
    void clearHistory() {
        stateHistory.clear();
        OnHistorySizeChanged.raise(0);
    }

    T getCurrentState() const { return currentState; }
    int getHistoryCount() const { return static_cast<int>(stateHistory.size()); }

private:
    std::vector<T> stateHistory;
    T currentState{};
};

// Each load begins with an empty history. The subclass enters its first state itself.
template<class T>
class StateHistoryUIView : public UIView {
public:
    Event<int> OnHistorySizeChanged;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override {
        stateManager = std::make_unique<StateHistoryManager<T>>();
        stateManager->OnHistorySizeChanged.add(*this, [this](int size) { OnHistorySizeChanged.raise(size); });
        stateManager->OnStateChanged.add(*this, [this](T newState) { handleStateChanged(newState); });
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    // Both are false before the view loads.
    virtual bool gotoState(T newState, bool addToHistory) {
        if (stateManager) stateManager->gotoState(newState, addToHistory);
        return stateManager != nullptr;
    }
    virtual bool gotoPreviousStateIfPossible() { return stateManager && stateManager->gotoPreviousStateIfPossible(); }

    bool hasHistory() const { return getHistoryCount() > 1; }
    int getHistoryCount() const { return stateManager ? stateManager->getHistoryCount() : 0; }

protected:
    virtual void handleStateChanged(T newState) = 0;

    std::unique_ptr<StateHistoryManager<T>> stateManager;
};
