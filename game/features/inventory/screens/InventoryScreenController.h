// The inventory: a grid of all cues, and as a second tab the cue balls. The screen is cached; its cards aren't.
#pragma once
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class CueItemController;
class TavScrollList;
class Template;
class Text;
struct InventoryCuesUpdatedEvent;

class InventoryScreenController : public UIScreen, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<InventoryScreenController>& type);
    static constexpr const char* FTUE_INVENTORY_LOCK = "FTUE_INVENTORY_LOCK";

    // Raised to switch tabs. The screen keeps no record of the current tab; it learns of a tab
    // being entered through onCuesEnter and onCueBallsEnter.
    Event<> onStateCUES, onStateCUEBALLS;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    void afterUnload() override;
    void processDeepLink() override;

    void onCues() { onStateCUES.raise(); }
    void onCueBalls();
    void onCuesEnter();
    void onCueBallsEnter();
    void updateDisplayedCues();

    // The player is told once in each visit to the tab.
    void onFailingToLoadCueballImage(const std::string& cueballId);
    void setErrorDisplayState(bool displayed) { displayedErrorModal = displayed; }
    void registerWithUIManager(bool registers);

protected:
    void onFrame() override;

private:
    void loadCueInventory();
    void addCard();
    int pageOfCue(const std::string& cueId) const;
    // Null when no active card shows the cue, which is normal for pages out of view.
    CueItemController* cardOf(const std::string& cueId) const;
    void handleCuesUpdated(const InventoryCuesUpdatedEvent& event);
    void handleEquipped(const CueItemController& card);
    Task<> handleClicked(Ref<CueItemController> card);

    std::string findCueToTeach() const;
    void beginTutorialStep();
    void verifyFTUE();

    std::shared_ptr<Template> itemCueTemplate;
    Ref<TavScrollList> cueScrollList;
    Ref<Text> cueBallToggleLabel;

    // Shared by the pages in turn, so a position here is not a position in the list of cues.
    std::vector<Ref<CueItemController>> cueItemControllers;
    // The first is the equipped cue as last noted here, used to notice a change. The second is the
    // cue that the tutorial points at, or empty if there is none.
    std::string selectedCueId, firstCueUnlocked;
    // Set by the first failed image, and reset when the cue ball tab is entered.
    bool displayedErrorModal = false;
    // Held from beginTutorialStep until its delayed call has opened the pointer.
    InputLock tutorialLock;
};
