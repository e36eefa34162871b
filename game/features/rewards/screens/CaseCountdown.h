// The time until a case can be opened. When a video has taken much of it away, the clock races there.
#pragma once
#include <optional>

#include "engine/data/Instant.h"
#include "engine/scene/Component.h"

class Text;

class CaseCountdown : public Component {
public:
    static void describe(TypeDescription<CaseCountdown>& type);

    void countTo(Instant openTime);
    bool isRacing() const { return ahead > Duration::zero(); }

protected:
    void onFrame() override;
    void onDisabled() override { ahead = {}; }

private:
    void showTime();

    Ref<Text> label;
    std::optional<Instant> end;
    Duration ahead;  // by which what is shown exceeds what is left
};
