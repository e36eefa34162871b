// What the matches without a server share: nobody is told of anything, both play with the same equipment, and the back
// key asks before it leaves. They also run where nobody is logged in.
#pragma once
#include "engine/math/Quat.h"
#include "game/flow/modes/PoolGameModeBaseDriver.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/driver/IH2HDriver.h"

class OfflineMatchDriver : public PoolGameModeBaseDriver, public virtual IH2HDriver {
public:
    virtual std::string nameOf(const RuzuDuzuPlayer& player) const;

    void afterLoad() override;
    Promise<> onBackButton() override;

    PlayerHudElementController* getPlayerUI() override;
    PlayerHudElementController* getOpponentUI() override;
    int getTableBonusProgressionItemFrequency(TableBonusType, int) override { return 1; }
    void setGameMessage(const MessageInfo& message) override;
    void setHint(bool enable, const std::string& text) override;
    void sendCueControlInfo(Quat, Vec3, float, float) override {}
    void forceSendCueControlInfo(Quat, Vec3, float, float) override {}

protected:
    using ComboConfig = MatchBotConfig::AIRulesConfig::ComboConfig;
    static std::shared_ptr<MatchBotConfig> botThatMisses(int percent, std::optional<ComboConfig> combos = {});

    GenericGameModeUIController* genericUIController() override;
    TableSceneLoaderInfo determineTableToLoad() override;
    void seatPlayers();  // their equipment and their plates
    PlayerHudElementController& panelOf(const RuzuDuzuPlayer& player);

    std::string room = "Arena";  // where nobody is logged in

private:
    void setupCueAndCueBall();
};
