// The marker of a pocket that may be called by a tap, or that has been called.
#pragma once
#include <functional>

#include "engine/canvas/PointerEvents.h"

class PocketListener;
class PoolEngineManager;

class CallPocketController : public Component, public PointerClickHandler {
public:
    static void describe(TypeDescription<CallPocketController>& type);
    using OnSelected = std::function<void(int pocketId)>;

    CallPocketController& init(PocketListener& pocketListener, PoolEngineManager& poolEngineManager);
    int id() const;
    // Without a callback it only shows.
    void activate(bool active, OnSelected onSelected = {});
    void onPointerClick(PointerEvent& event) override;

private:
    Ref<PocketListener> pocketListener;
    Ref<PoolEngineManager> poolEngineManager;
    OnSelected onSelected;
};
