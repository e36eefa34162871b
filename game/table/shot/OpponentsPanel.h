// A spin or elevation button in a match in turns: it tells a remote opponent when its panel opens, and shows the
// opponent's panel while that one is open.
#pragma once
#include "game/features/h2h/api/PlayerControls.h"
#include "game/table/shot/AngleButtonController.h"
#include "game/table/shot/SpinButtonController.h"

template<class Button>
class OpponentsPanel : public Button {
public:
    void onShow() override;
    void onHide() override;
    // What the opponent sent; each button picks its own flag.
    void setSpinOrAngleData(const SpinModalData& data);

protected:
    using Flag = std::optional<bool> SpinModalData::*;
    explicit OpponentsPanel(Flag flag) : flag(flag) {}
    void onFrame() override;
    std::shared_ptr<RuzuDuzuPlayer> player() const override;

private:
    void tellOpponent(bool isOpen) const;

    const Flag flag;
    bool showsOpponent = false;
};

class H2HSpinButtonController : public OpponentsPanel<SpinButtonController> {
public:
    static void describe(TypeDescription<H2HSpinButtonController>& type);
    H2HSpinButtonController() : OpponentsPanel(&SpinModalData::openSpinUI) {}
};

class H2HAngleButtonController : public OpponentsPanel<AngleButtonController> {
public:
    static void describe(TypeDescription<H2HAngleButtonController>& type);
    H2HAngleButtonController() : OpponentsPanel(&SpinModalData::openAngleUI) {}
};
