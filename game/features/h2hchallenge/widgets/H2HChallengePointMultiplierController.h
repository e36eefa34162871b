// The ladder of multipliers: a pip for each level, lit up to the player's.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/ui/framework/NewestRequest.h"

class Looks;
class Text;

// Whether the multiplier can be bought back to the top.
bool isRefillOffered(const H2HChallengeUserData::Entry& entry);

class H2HChallengePointMultiplierController : public Component {
public:
    static void describe(TypeDescription<H2HChallengePointMultiplierController>& type);
    Event<> onBumpCurrentMultiplier;

    void setData(const H2HChallengeUserData::Entry& entry) { setData(entry, entry.multiplierIndex); }
    void setData(const H2HChallengeUserData::Entry& entry, int multiplierIndex);
    void updateUI(int multiplierIndex) { walkTo(multiplierIndex).forget(); }
    // Lights the levels above the player's again and again, until the ladder is told anything else.
    void startRefillAnimationLoop() { previewRefill().forget(); }

private:
    Task<> walkTo(int multiplierIndex);
    Task<> previewRefill();
    void showLevel(int multiplierIndex);
    Task<> pause(float duration, int animation);

    std::vector<Ref<Looks>> pips;  // the first is copied for each further level; none where only the text shows
    Ref<Text> currentMultiplier;   // may be absent
    std::vector<float> multipliers;
    int currentMultiplierIndex = 0;
    NewestRequest newestAnimation;  // the older ones end at their next pause
};
