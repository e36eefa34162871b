// The tournaments that the player may see, in two lists: those of one round and those of several. The details of one
// take the lists' place on the same screen.
#pragma once
#include <array>
#include <set>

#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
class TavButton;
class TavGeneralScrollAdapter;
class TavToggle;
class TournamentInfoScreenController;

struct TournamentHubItemModel : LazyGeneralItemModel {
    using LazyGeneralItemModel::LazyGeneralItemModel;
    std::shared_ptr<TournamentInfo> tournamentInfo;
    std::shared_ptr<Sprite> logoTexture, backgroundTexture;  // null where they didn't come
};

class TournamentHubRow : public LazyGeneralItem {
public:
    static void describe(TypeDescription<TournamentHubRow>& type);
    // The look of its tag, or an empty text.
    static std::string tagOf(const TournamentInfo& tournament, TournamentStatus status);
    void setData(LazyGeneralItemModel& model) override;

protected:
    void onWake() override;

private:
    // What its main button does.
    enum class Action { wait, enter, replay, resume, details };
    Action action() const;
    CurrencyPrice price() const;  // of an entry or a replay
    std::shared_ptr<TournamentUIUtil::Division> division() const;
    void showStatus();
    void showAction();
    void onMainButton();
    Task<> enterTournament();
    void gotoTournamentInfoScreen();

    Ref<TournamentHeaderController> header;
    Ref<TournamentStatusLabel> statusLabel;
    Ref<WebImage> logoImage, backgroundImage, divisionLogo;
    Ref<Looks> tagLooks;
    Ref<TavButton> mainButton;
    Ref<Text> mainButtonLabel;

    std::shared_ptr<TournamentInfo> tournamentInfo;
    TournamentStatus status = TournamentStatus::NONE;
    Task<> entering;
};

class TournamentHubScreenController : public UIScreen, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<TournamentHubScreenController>& type);
    enum Tab { singleStageTab, multiStageTab };

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;
    void processDeepLink() override;

    void openDetails(std::shared_ptr<TournamentInfo> tournament);
    void showLists();

private:
    struct List {
        Tournaments wanted;             // in their order
        std::set<std::string> loading;  // whose pictures are on their way
    };
    static Tab tabOf(const TournamentInfo& tournament);
    Tournaments viewableTournaments() const;
    std::string stateOfLists() const;
    void onSecond();
    void updateUI();
    void updateList(Tab tab);
    Task<> addRow(Tab tab, std::shared_ptr<TournamentInfo> tournament);
    void updateTabBadges();
    void setTabSelected(int index);
    void updateView();

    Task<> greet();
    void followLinkTo(const std::string& tournamentId);
    void onLeaders();
    void onHistory();
    void onInfo();

    Ref<Looks> looks;  // multi, empty, details
    Ref<TournamentInfoScreenController> infoScreen;
    std::vector<Ref<TavGeneralScrollAdapter>> adapters;  // these three by `Tab`
    std::vector<Ref<TavToggle>> tabs;
    std::vector<Ref<Text>> badgeLabels;

    Tournaments scheduledTournaments;
    std::array<List, 2> lists;
    std::string listedState;
    OrderedMap<std::string, int> listedStages;  // by tournament
    Tab currentTab = singleStageTab;
};
