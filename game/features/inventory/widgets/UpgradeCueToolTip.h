// The hint over the inventory's tab, for a player who has found a better cue and still plays with his first. Each of
// its two texts is shown until he has had time to read it.
#pragma once
#include <string>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/data/Instant.h"
#include "engine/scene/Component.h"
#include "game/ui/framework/NewestRequest.h"

class Text;

class UpgradeCueToolTip : public Component {
public:
    static void describe(TypeDescription<UpgradeCueToolTip>& type);
    static constexpr const char *toolTipId = "upgrade-cue", *upgradeToolTipId = "user-upgraded-cue";
    static constexpr double tooltipMinScreenLifetimeInSeconds = 4;
    static constexpr float displaySeconds = 8;  // it lies over the player's cases

    void show() { showIfDue().forget(); }
    void setAsCompleted(bool onInventoryScreen);

private:
    Task<> showIfDue();

    Ref<Text> text;
    Event<> onShow, onHide;

    std::string shownId;
    Instant tooltipActiveTimestamp;
    NewestRequest visit;  // an answer that comes after he has left home shows nothing
};
