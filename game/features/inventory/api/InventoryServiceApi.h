// Keeps the user's inventory in step with the server and linked to the catalogue, and changes it for the player.
// Look-ups give null for what isn't there. A command that fails rejects its promise and changes nothing.
#pragma once
#include <memory>
#include <string>

#include "engine/async/Promise.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/TableBonusProgressionItem.h"
#include "game/online/models/TableItem.h"

struct User;

enum class CueAttributes { Power, Spin, StickAngle, Time, MeterLength };

enum class CueBallAttributes {
    TargetLineLength,
    CueBallLineLength,
    CurveLineLength,
    BankShotLength,
    MeterSpeedReduction,
    PullBackSpeed,
    MeterForgiveness,
    ComboLineLength,
    CaromLineLength,
    KickLineLength
};

class InventoryServiceApi {
public:
    virtual ~InventoryServiceApi() = default;

    // The user has logged in and his items are linked.
    virtual bool isValid() const = 0;
    // Links each item to its row of the catalogue: also for the inventories of other players.
    virtual void updateInventoryReferences(Inventory& inventory) const = 0;

    // ---- cues ----

    virtual std::shared_ptr<InventoryCue> getUserInventoryCue(const User& user, const std::string& cueId) const = 0;
    virtual std::shared_ptr<InventoryCue> getSelectedCue(const User& user) const = 0;
    virtual std::shared_ptr<CueProgressionItem> getCueProgressionItem(const std::string& cueId, int level) const = 0;
    // Over all levels of all cues.
    virtual float getLowestCueAttribute(CueAttributes attribute) const = 0;
    virtual float getHighestCueAttribute(CueAttributes attribute) const = 0;
    virtual Promise<InventoryBag> selectCue(std::shared_ptr<User> user, const std::string& cueId) = 0;
    virtual Promise<std::shared_ptr<InventoryCue>> upgradeCue(std::shared_ptr<User> user, const std::string& cueId,
                                                              int level) = 0;
    // Upgrades a cue from level 0 as soon as its cards suffice.
    virtual void unlockCueIfLocked(const std::shared_ptr<InventoryCue>& cue) = 0;

    static bool isInventoryCueUpgradeable(const std::shared_ptr<InventoryCue>& cue) {
        return cue && cue->config && cue->config->nextLevelCueProgressionItem;
    }
    // By its cards; coins aren't looked at.
    static bool isInventoryCueUpgradeableAndAffordable(const std::shared_ptr<InventoryCue>& cue) {
        return isInventoryCueUpgradeable(cue) &&
               cue->upgradePoints >= cue->config->nextLevelCueProgressionItem->instances;
    }

    // ---- cue balls ----

    virtual std::shared_ptr<InventoryCueBall> getUserInventoryCueBall(const User& user,
                                                                      const std::string& cueBallId) const = 0;
    virtual std::shared_ptr<InventoryCueBall> getSelectedCueBall(const User& user) const = 0;
    // Also one of the lucky shot's.
    virtual std::shared_ptr<CueBallProgressionItem> getCueBallProgressionItem(const std::string& cueBallId) const = 0;
    // Over all but "cueball_0". CurveLineLength has no values: infinity and 0.
    virtual float getLowestCueBallAttribute(CueBallAttributes attribute) const = 0;
    virtual float getHighestCueBallAttribute(CueBallAttributes attribute) const = 0;
    // For the first three attributes, how many lower values there are among all cue balls; else 0. Throws for a cue
    // ball that the catalogue lacks.
    virtual int getCueBallAttributeLevel(const std::string& cueBallId, CueBallAttributes attribute) const = 0;
    virtual Promise<InventoryBag> selectCueBall(std::shared_ptr<User> user, const std::string& cueBallId) = 0;
    // As long as the tutorial lives, a cue ball that he owns is selected at once, and the server isn't told.
    virtual void selectCueBallsLocallyDuring(const Owner& tutorial) = 0;

    // ---- tables ----

    virtual std::shared_ptr<InventoryTable> getUserInventoryTable(const User& user,
                                                                  const std::string& tableId) const = 0;
    virtual std::shared_ptr<InventoryTable> getSelectedTable(const User& user) const = 0;
    virtual std::shared_ptr<TableItem> getTableItem(const std::string& tableId) const = 0;
    virtual Promise<InventoryBag> selectTable(std::shared_ptr<User> user, const std::string& tableId) = 0;
    virtual Promise<InventoryBag> purchaseTable(std::shared_ptr<User> user, const std::string& tableId) = 0;
    virtual Promise<InventoryBag> selectTablePart(std::shared_ptr<User> user, const std::string& tableId,
                                                  TablePartType tablePartType, int level) = 0;
    virtual Promise<InventoryBag> purchaseTablePart(std::shared_ptr<User> user, const std::string& tableId,
                                                    TablePartType tablePartType, int level) = 0;

    // ---- table bonuses ----

    virtual std::shared_ptr<InventoryTableBonus> getUserInventoryTableBonus(const User& user,
                                                                            TableBonusType type) const = 0;
    virtual std::shared_ptr<TableBonusProgressionItem> getTableBonusProgressionItem(TableBonusType type,
                                                                                    int level) const = 0;
    virtual Promise<std::shared_ptr<InventoryTableBonus>> upgradeTableBonus(std::shared_ptr<User> user,
                                                                            TableBonusType type, int level) = 0;
    virtual Promise<std::shared_ptr<InventoryTableBonus>> setTableBonusState(std::shared_ptr<User> user,
                                                                             TableBonusType type, bool disabled) = 0;

    static bool isInventoryTableBonusUpgradeable(const std::shared_ptr<InventoryTableBonus>& bonus) {
        return bonus && bonus->config && bonus->config->nextLevelTableBonusProgressionItem;
    }
    static bool isInventoryTableBonusUpgradeableAndAffordable(const std::shared_ptr<InventoryTableBonus>& bonus) {
        return bonus && bonus->canBeUpgraded();
    }
};
