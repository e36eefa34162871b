// A plainer tables screen, for a template that moves by its animator: the tables as a group of toggles, and parts that
// are chosen by number. The game has no template of it.
#pragma once
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/views/UIScreen.h"

class ScrollView;
struct TableItem;
class TablesItemController;
class Template;
class Text;

class TablesController : public UIScreen {
public:
    static void describe(TypeDescription<TablesController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

    void setInventoryDirty() { inventoryDirty = true; }
    void handlePartCategoryChange(TablePartType type);
    void choosePart(TablePartType type, int level);  // one that he lacks is only tried on
    void chooseTable(std::shared_ptr<TableItem> table);

    void onTablesButton();
    void onCustomizeButton() { handlePartCategoryChange(TablePartType::felt); }
    void onBonusButton() { enterState("bonus"); }
    void onResetButton();

protected:
    void onFrame() override;

private:
    void refresh();
    void enterState(const std::string& state);
    void showSelectedTable();

    Ref<Text> titleField;
    std::shared_ptr<Template> tableItemTemplate;
    Ref<ScrollView> tablesScrollRect;  // its content has a toggle group

    std::vector<Ref<TablesItemController>> tablesItemControllers;
    std::shared_ptr<TableItem> selectedTable;
    std::optional<TablePartType> currentPartType;
    bool inventoryDirty = false;
};
