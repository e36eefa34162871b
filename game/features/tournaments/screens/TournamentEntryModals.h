// The modals on the way into a round: confirming its price, starting one anew, and the equipment that he lacks for it.
#pragma once
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/ui/framework/views/UIScreen.h"

class TavButton;

class TournamentEnterModalController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentEnterModalController>& type);
    struct LoadData {
        std::shared_ptr<TournamentInfo> tournamentInfo;
        CurrencyPrice currencyPrice;
        DivisionType division{};
        bool isBuyBack = false;
        int stageIndex = 0;
    };

    void afterLoad() override;

private:
    void playTournamentEvent();
    Task<> payAndPlay(LoadData entry);
    Task<> play(LoadData entry);

    Ref<Looks> looks;  // timeWarning, buyBack, waiting, entered
    Ref<TournamentHeaderController> header;
    Ref<Text> priceLabel;
    Task<> entering;
};

// Opened with the `std::shared_ptr<TournamentInfo>` of a tournament in which he has an entry.
class TournamentRestartModalController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentRestartModalController>& type);
    void afterLoad() override;

private:
    void onRestartButtonCurrency();
    void onRestartButtonSponsorship();
    Task<> processAndEnterTournament(CurrencyPrice price);
    int stageIndex() const;

    Ref<Looks> looks;  // tickets, waiting, entered
    Ref<Text> title, body, replayQuantityRemainingText, restartButtonText, restartTokenButtonText;

    std::shared_ptr<TournamentInfo> tournamentInfo;
    std::shared_ptr<TournamentUIUtil::Division> divisionConfig;
    int replaysUsed = 0;
    Task<> entering;
};

// Asks for the price of a replay, and leaves the playing to its opener.
class RestartModalController : public UIScreen {
public:
    static void describe(TypeDescription<RestartModalController>& type);
    struct LoadData {
        std::shared_ptr<TournamentInfo> tournamentInfo;
        std::shared_ptr<TournamentUIUtil::Division> division;
        bool showCurrencyBalance = false;
        Promise<CurrencyPrice> resultPromise = {};  // what he can pay; rejected with "Cancelled" when he leaves without
    };

    void afterLoad() override;
    void didHide() override;

private:
    void onRestart() { restart(loadData<LoadData>().division->replayCost); }
    void onRestartSponsorship() { restart(loadData<LoadData>().division->sponsorshipCost); }
    void restart(const std::optional<CurrencyPrice>& fee);

    Ref<Text> replaysRemainingField, currencyBalanceField, restartButtonLabel;
    Promise<CurrencyPrice> result;
    std::optional<CurrencyPrice> restartSelected;
};

class TournamentEquipmentRequiredController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentEquipmentRequiredController>& type);
    struct LoadData {
        std::string requiredCueId;
        int requiredCueLevel = 0;
        std::string requiredTableId;
    };

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;

private:
    // Each part is there only when its picture has come.
    Task<> setTable(std::string tableId);
    Task<> setCue(std::string cueId, int level);

    Ref<Object> tableObject, cueObject;
    Ref<WebImage> tableImage, cueImage;
    Ref<Text> tableName, cueName;
};
