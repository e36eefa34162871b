// The spin and elevation buttons of a match in turns: they tell a remote opponent when a panel opens, and show the
// opponent's while that one is open.
#pragma once
#include "game/table/shot/AngleButtonController.h"
#include "game/table/shot/SpinButtonController.h"

// What both share; see there.
template<class Button>
class OpponentsPanel : public Button {
public:
    void onShow() override;
    void onHide() override;
    std::shared_ptr<RuzuDuzuPlayer> player() const override;

    // The match's interface calls it when it is set up; until then the opponent hears nothing.
    void setPoolEngineManager(PoolEngineManager& manager) { poolEngineManager = &manager; }
    void setSpinOrAngleData(std::shared_ptr<const SpinModalData> data);

protected:
    virtual std::optional<bool> ownFlag(const SpinModalData& data) const = 0;
    virtual std::shared_ptr<SpinModalData> message(bool isOpen) const = 0;
    virtual void showOpponentsValue() = 0;
    virtual void onOpponentClosed() = 0;

    std::shared_ptr<const SpinModalData> spinModalData;  // of the opponent whose panel is shown

private:
    void sendSpinInfoOverNetwork(bool closeUI);
    Ref<PoolEngineManager> poolEngineManager;
};

class H2HSpinButtonController : public OpponentsPanel<SpinButtonController> {
public:
    static void describe(TypeDescription<H2HSpinButtonController>& type);

protected:
    void onFrame() override;
    std::optional<bool> ownFlag(const SpinModalData& data) const override;
    std::shared_ptr<SpinModalData> message(bool isOpen) const override;
    void showOpponentsValue() override;
    void onOpponentClosed() override;
};

class H2HAngleButtonController : public OpponentsPanel<AngleButtonController> {
public:
    static void describe(TypeDescription<H2HAngleButtonController>& type);

protected:
    void onFrame() override;
    std::optional<bool> ownFlag(const SpinModalData& data) const override;
    std::shared_ptr<SpinModalData> message(bool isOpen) const override;
    void showOpponentsValue() override;
    void onOpponentClosed() override;
};
