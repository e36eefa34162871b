// The card of a cue, and the bars of its numbers. Templates: inventory/CueCard, and inventory/CueDetails with the bars.
//
//     card->setProgressionItem(row, false);
//     card->refreshUI(true);
#pragma once
#include <map>
#include <optional>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/motion/Sequence.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/ui/toolkit/components/ItemCards.h"

class ComparisonProgressBar;
class RarityColor;
class Slider;
class Text;

void describe(EnumDescription<CueAttributes>& type);

// One number of a cue: what it is, what the next level would make it, and the most that it can become.
class CueStatController : public Component {
public:
    static void describe(TypeDescription<CueStatController>& type);
    static constexpr float BASE_MIN_CUE_TIME = 25, BASE_MAX_CUE_TIME = 60;

    void setCueProgressionItem(std::shared_ptr<CueProgressionItem> cueConfig) { cue = std::move(cueConfig); }
    void refreshUI(bool instantBarFill);
    float getUpgradeValue(const CueProgressionItem& cueProgression) const;  // 0 at the last level
    bool hasStatImproved();                                                 // since it was drawn

private:
    float valueOf(const CueProgressionItem& level) const;
    std::shared_ptr<InventoryCue> followOwnedCue();
    void setRanges();
    void showNumbers(float increase);

    CueAttributes cueAttribute{};
    Ref<ComparisonProgressBar> comparisonBar;
    Ref<Text> valueLabel, increaseLabel;
    float barFillAnimationLength = 2;
    Event<> onRefresh;  // the bar begins to grow

    std::shared_ptr<CueProgressionItem> cue;
    std::optional<float> currentValue;
    Tween filling;
};

class CueItemController : public Component {
public:
    static void describe(TypeDescription<CueItemController>& type);
    using State = PoolInventoryItemCue::ItemStates;

    Event<CueItemController&> OnEquipped;  // at each redraw of the cue in use
    Event<CueItemController&> OnClicked;
    Event<bool> OnUpgradeSequence;  // false when it is over, however it went
    bool disableNewCueBadgeLogic = false;

    const std::shared_ptr<CueProgressionItem>& progressionItem() const { return cueProgressionItem; }
    const std::shared_ptr<InventoryCue>& inventoryCue() const { return shownCue; }
    State state() const { return cueItemStateController->ItemState; }
    bool selected() const { return cueItemStateController->Selected; }
    void setSelected(bool isSelected);

    void setProgressionItem(std::shared_ptr<CueProgressionItem> item, bool isInModal);
    // Not instantly: as the outcome of an upgrade, bar by bar.
    void refreshUI(bool instantBarFill);
    void refreshUI(std::shared_ptr<InventoryCue> inventoryItemData, bool instantBarFill);
    void updateCue();  // from the inventory, if he has it
    // Also unlocks a cue whose cards suffice, unless a case is being opened.
    void setInventoryData(std::shared_ptr<InventoryCue> cue, bool resultOfUpgrade);
    // With a length, the bar and its count run there from what they show.
    void setUpgradePoints(std::int64_t upgradePoints, float animLength);
    std::int64_t getUpgradePoints() const { return shownCue ? shownCue->upgradePoints : 0; }

    void forceSetNewBadge(bool enable);  // no redraw changes it afterwards
    void forceStarterState() { setState(State::Starter); }
    void allowUpgrading(bool isAllowed);  // whether its button may show
    void toggleUpgradeButton(bool on);    // whether that takes touches

    void onClicked();
    void onUpgrade();
    void onInformation();

private:
    void setState(State now);
    void showBadge(bool isShown);
    void showUpgradeOffer();
    void showPoints(float points, int needed);
    Task<> loadModel(std::string cueId);
    void showModel();
    Task<> upgrade();
    Task<bool> payAndUpgrade();
    void playUpgradeSequence(std::shared_ptr<InventoryCue> upgraded);
    void endUpgrade();
    void markSeen();

    Ref<PoolInventoryItemCue> cueItemStateController;
    Ref<RarityColor> rarityColor;
    Ref<Object> itemImage;  // holds the cues' pictures
    Ref<Text> rarityLabel, itemField, tourNumberField, levelField, progressField;
    Ref<Text> collectMoreField, upgradeButtonLabel;
    Ref<Slider> upgradeBar;
    Ref<TavButton> upgradeButton;
    std::vector<Ref<CueStatController>> stats;
    float barAnimOffset = 0.5f;

    std::shared_ptr<CueProgressionItem> cueProgressionItem;
    std::shared_ptr<InventoryCue> shownCue;
    std::map<std::string, Ref<Object>> cueObjects;  // by id; empty while one loads, and when it couldn't
    bool inModal = false, ignoreNewCueBadgeLogic = false, mayUpgrade = true, isUpgrading = false;
    float currentUpgradePointsDisplayed = 0;
    Sequence upgradeSequence;
    Tween upgradeProgressTween;
};

// On the button of a case that has unlocked a cue: compares it with the one in use.
class OpenCueComparisonWindow : public Component {
public:
    static void describe(TypeDescription<OpenCueComparisonWindow>& type);
    std::string cueId;
    Event<> onWindowClosed;

    void SetCueId(std::string id);
    void Equip();

private:
    void allowUnlessInUse();
};

// Whether a case is being opened, on whichever layer.
bool isOpeningCase();
