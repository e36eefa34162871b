// The levels of one kind of part, for the table that the tables screen shows. A level that he lacks is only tried on.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/online/models/ModelEnums.h"

struct TableItem;
class TablesItemController;

class TablePartsView : public Component {
public:
    static void describe(TypeDescription<TablePartsView>& type);

    void open(std::shared_ptr<TableItem> tableItem);  // at the kind that was shown last
    void close();                                     // what was tried on comes off
    bool isOpen() const { return table != nullptr; }
    void showCategory(TablePartType type);
    void resetPart() { choose(0).forget(); }

protected:
    void onWake() override;

private:
    int fittedLevel() const;
    void redraw();
    void showLevel();
    Task<> choose(int level);
    Task<bool> confirmPurchase(int level);
    Task<> purchase(Ref<TablesItemController> slot);

    std::vector<Ref<TablesItemController>> slots;  // from level 1

    std::shared_ptr<TableItem> table;
    TablePartType viewingPart = TablePartType::felt;
    std::optional<int> triedOn;  // a level of that kind; without one the fitted level is shown
};

// The state of the menus' table in which its camera looks at that part.
const char* sceneStateOf(TablePartType type);
// Puts the parts that he has chosen on that table, if the menus' table is that one.
Promise<> dressMenuTable(const std::string& tableId);
