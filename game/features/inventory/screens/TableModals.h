// The modals about tables: a bonus with its switch and its upgrade, and a table built in a window of its own.
#pragma once
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/views/UIScreen.h"

class Looks;
class RewardItemController;
class Slider;
struct TableBonusProgressionItem;
class TableLoader;
class TavButton;
class Text;
class Toggle;
class WebImage;

class TableBonusModalController : public UIScreen {
public:
    static void describe(TypeDescription<TableBonusModalController>& type);

    void afterLoad() override;
    void refresh();
    void onToggleState(bool isOn) { setState(isOn).forget(); }
    void onUpgrade() { upgrade().forget(); }

private:
    TableBonusType bonusType() const { return loadData<TableBonusType>(); }
    void showRewards(const TableBonusProgressionItem& level);
    Task<> setState(bool isOn);
    Task<> upgrade();

    Ref<Looks> looks;  // maxLevel, full
    Ref<Text> titleField, bonusDescription, levelField, progressField, upgradeButtonField, frequencyField;
    Ref<WebImage> iconImage;
    Ref<Slider> progressSlider;
    Ref<TavButton> upgradeButton;
    Ref<Toggle> activateToggle;
    std::vector<Ref<RewardItemController>> rewardItems;
    Event<> onUpgraded;

    int switchesOnTheirWay = 0;
};

// The game has no template of it.
class TablePreviewModalController : public UIScreen {
public:
    static void describe(TypeDescription<TablePreviewModalController>& type);
    static constexpr const char* previewedTableId = "table_2";
    void afterLoad() override;

private:
    Task<> buildTable();
    Ref<TableLoader> tableLoader;
};
