// The counts on the inventory's tabs and cards: new cues, and what can be bought or upgraded now. Each hides at zero.
#pragma once
#include <memory>

#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/lists/Badges.h"

struct InventoryTable;
struct TableItem;

// They count for the player who is logged in.
namespace TableBadgeCounters {

int getCountOfTableParts(const InventoryTable* table, TablePartType partType);  // levels that he can buy
int getCountOfTableParts(const InventoryTable* table);                          // of all five
int getCountOfTablePartsPerTable();                                             // of all tables that aren't hidden
int getCountOfTablesUnlockedAndPurchasable();
int getCountOfTableBonuses(TableBonusType bonusType);  // levels in a row that its points cover
int getCountOfTableBonuses();

}  // namespace TableBadgeCounters

// A badge that counts anew whenever the inventory changes.
class InventoryBadge : public BadgeController {
public:
    void refresh() { setAmount(count()); }

protected:
    void onWake() override;
    virtual int count() const = 0;
    std::shared_ptr<InventoryTable> shownTable() const;  // that of the tables screen, if he has anything of it

private:
    std::shared_ptr<TableItem> tableItem;
};

// Cues that are new, or have an upgrade that is.
class CueBadgeUIWidget : public InventoryBadge {
public:
    static void describe(TypeDescription<CueBadgeUIWidget>& type);

protected:
    int count() const override;
};

class TablesTabBadge : public InventoryBadge {
public:
    static void describe(TypeDescription<TablesTabBadge>& type);

protected:
    int count() const override { return TableBadgeCounters::getCountOfTablesUnlockedAndPurchasable(); }
};

class TableBonusesTabBadge : public InventoryBadge {
public:
    static void describe(TypeDescription<TableBonusesTabBadge>& type);

protected:
    int count() const override { return TableBadgeCounters::getCountOfTableBonuses(); }
};

class TableCustomizationTabBadge : public InventoryBadge {
public:
    static void describe(TypeDescription<TableCustomizationTabBadge>& type);

protected:
    int count() const override { return TableBadgeCounters::getCountOfTableParts(shownTable().get()); }
};

class TablePartCategoryBadgeUIWidget : public InventoryBadge {
public:
    static void describe(TypeDescription<TablePartCategoryBadgeUIWidget>& type);

protected:
    int count() const override { return TableBadgeCounters::getCountOfTableParts(shownTable().get(), tablePartType); }

private:
    TablePartType tablePartType = TablePartType::felt;
};

// All that the tables screen has for him.
class MyTablesBadgeUIWidget : public InventoryBadge {
public:
    static void describe(TypeDescription<MyTablesBadgeUIWidget>& type);

protected:
    int count() const override;
};
