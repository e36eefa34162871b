// The screens around fast break: fast play's choice of racks, a tour's rules before its first match, and the score
// cards on the results.
#pragma once
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

// Forward declarations are enough here because these types are held through Ref or shared_ptr
// alone. Code that calls into them needs their own headers.
class PageSnapper;
class SimultaneousScoreCardWidget;
class Template;
class Text;
class TieBreakerDistanceUIWidget;
class WebImage;

// One card of the fast play choice. setData hands it a layout name, and onPlay starts a match with
// that name, so an entry has to be given its data before its button is of use.
class FastPlayModeEntry : public Component {
public:
    static void describe(TypeDescription<FastPlayModeEntry>& type);

    void setData(int index, std::string fastPlayModeName);  // from 1
    // The table id is the same for each entry, and what differs from card to card is the layout
    // name. The task is let go with forget(), so nothing here waits for the match to load.
    void onPlay() { playSimultaneousH2H("table_1", fastPlayModeName).forget(); }
    Task<> playSimultaneousH2H(std::string tableId, std::string gameLayoutName);

private:
    Ref<Text> modeNumber, modeTitle, modeSubtitle, modeDescription;
    Ref<WebImage> scene, logo;
    // Starts at 1 to agree with setData, whose index counts from 1 and not from 0.
    int number = 1;
    std::string fastPlayModeName;
};

// Opened with the number of the rack to show first, or nothing.
class FastPlayScreenController : public UIScreen {
public:
    static void describe(TypeDescription<FastPlayScreenController>& type);
    static constexpr std::size_t mostEntries = 4;
    Event<> onNothingToPlay;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    Promise<> onBackButton() override;

private:
    Task<> fetchLayoutNames();
    void showPage(int page);

    std::shared_ptr<Template> fastPlayModeEntryTemplate, pageDotTemplate;
    Ref<PageSnapper> horizontalScrollSnap;
    std::vector<std::string> fastPlayModes;
};

class FastBreakRulesUIScreen : public UIScreen {
public:
    static void describe(TypeDescription<FastBreakRulesUIScreen>& type);
    using LoadData = FastBreakRulesLoadData;

    void afterLoad() override;
    void onContinue();

private:
    Ref<WebImage> tourLogo;
    Ref<Text> tourTitle, tourNumber;
    Ref<Object> rulesRegion, penaltiesRegion;
    // Held as a member so that onContinue can still read what afterLoad was opened with.
    LoadData data;
};

class MatchResultsFastBreakModeController : public Component {
public:
    static void describe(TypeDescription<MatchResultsFastBreakModeController>& type);
    void setData(const FastBreakMatchResultLoadData& data);

private:
    Ref<SimultaneousScoreCardWidget> playersFastBreakCard, opponentsFastBreakCard;
    Ref<TieBreakerDistanceUIWidget> playerTieBreakUIWidget, opponentTieBreakerUIWidget;
};
