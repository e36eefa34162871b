// The player's tables. The one that he taps stands in its room behind the screen, and is his from then on if he owns
// it. Two more tabs have its parts and his table bonuses.
#pragma once
#include "engine/async/Task.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/NewestRequest.h"
#include "game/ui/framework/views/UIScreen.h"

class Looks;
class Wait;
class ScrollView;
class TablePartsView;
class TablesItemController;
class Template;
class Text;

class TablesScreenController : public UIScreen, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<TablesScreenController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    void processDeepLink() override;

    TablesItemController* GetSelectedTable() const { return selectedTableController.get(); }

    void onTablesButton();
    void onCustomizeButton();
    void onBonusButton();
    void onResetButton();
    void onTablesViewEnter();
    void onBonusViewEnter();
    void loadStoredTabledToSelect();  // when the curtain has fallen

private:
    using Item = Ref<TablesItemController>;
    enum class Tab { tables, parts, bonuses };

    bool isOpen() const { return isAlive() && loadState() == LoadState::DONE_LOADING; }
    Wait wait(float duration);
    void keepLastChoice();
    void showTab(Tab now);
    void listTables();
    void listBonuses();
    Item equippedItem() const;
    void showTitle();
    void scrollTo(const TablesItemController& item);
    Task<> autoUnlock();

    void handleOnTableSelected(Item item);
    Task<> loadTable(Item item);
    Task<bool> download(Item item);
    Task<> equip(Item item);
    Task<> showInScene(Item item);
    void raiseCurtain();
    Task<> purchase(Item item);

    Ref<Looks> looks;  // parts, bonuses, defaultTable; changing, loading and unnamed while a table comes
    Ref<Text> titleField, originField;
    std::shared_ptr<Template> tableItemTemplate;
    Ref<ScrollView> tablesScrollRect;
    std::vector<Item> bonusControllers;  // pocket, felt, bumper
    Ref<TablePartsView> partsView;
    Event<> onChangeTable;  // the curtain falls; `loadStoredTabledToSelect` must follow

    std::vector<Item> tables;
    Item selectedTableController, storedTableToSelect;
    Tab tab = Tab::tables;
    Promise<> selection = Promise<>::resolved();  // the last that was sent
    NewestRequest newestChange;
};
