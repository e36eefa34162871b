// The pause menu of every mode, and the rules of a tour that it opens.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/ui/framework/views/UIScreen.h"

class TavButton;
class Text;
struct H2HConfigItem;

class InGamePauseMenuUIController : public UIScreen {
public:
    static void describe(TypeDescription<InGamePauseMenuUIController>& type);
    // Forfeit and retry are offered where they have an action.
    struct LoadData {
        std::function<void()> ForfeitAction = {}, RetryAction = {}, RulesAction = {};
        std::shared_ptr<H2HConfigItem> ConfigItem = {};  // whose rules are shown, without an action for them
        int TicketCost = 0;                              // of the retry
        bool isBattleRoyale = false;
    };

    void afterLoad() override;

protected:
    void onDestroy() override;

private:
    void onForfeit();
    void onRetry();
    void onRules();

    Ref<TavButton> forfeitButton, retryButton, rulesButton;
    Ref<Text> title, retryButtonQuantity;
    LoadData data;
};

// Opened with a `std::shared_ptr<H2HConfigItem>`.
class InGameH2HRules : public UIScreen {
public:
    static void describe(TypeDescription<InGameH2HRules>& type);
    Event<> stateEightBall, stateFastBreak;  // the first also for nine ball

    void afterLoad() override;
    // The texts of the keys "<prefix>-1", "<prefix>-2" and on, as far as there are any.
    static std::vector<std::string> getTextForRegion(const std::string& section, const std::string& prefix);
    static void setupFastBreakRegions(int tour, Object& rules, Object& penalties);

private:
    static void setupRegion(Object& region, const std::vector<std::string>& conditions);

    Ref<Object> winRegion, loseRegion, foulRegion, rulesRegion, penaltiesRegion;
    Ref<Object> foulHeader;
};
