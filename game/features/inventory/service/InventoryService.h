// Applies what the server says of the inventory to the user's own record, and links each item to the catalogue.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Owner.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/online/FeatureService.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/TableBonusProgressionItem.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"

// Gives the rest of the game one place to ask about and change four kinds of owned item: cues, cue
// balls, tables and table bonuses. Lookups are const and answer at once with a shared pointer or a
// number. Selections, purchases and upgrades take the user as a shared pointer and answer later
// through a Promise, with the whole bag or with the one item changed. The private templates mirror
// this split, changeBag ending in a bag and changeBonus in a single bonus.
class InventoryService : public FeatureService, public InventoryServiceApi {
public:
    InventoryService();

    bool isValid() const override { return fullyInitialized; }
    // Const refers to the service alone: the inventory handed in is the thing that gets changed.
    void updateInventoryReferences(Inventory& inventory) const override;

    std::shared_ptr<InventoryCue> getUserInventoryCue(const User& user, const std::string& cueId) const override;
    std::shared_ptr<InventoryCue> getSelectedCue(const User& user) const override;
    std::shared_ptr<CueProgressionItem> getCueProgressionItem(const std::string& cueId, int level) const override;
    float getLowestCueAttribute(CueAttributes attribute) const override;
    float getHighestCueAttribute(CueAttributes attribute) const override;
    // The user comes as a shared pointer by value, so work still pending after the call can keep
    // the record alive. The id comes by reference and is only sure to last for the call, so later
    // steps need their own copy.
    Promise<InventoryBag> selectCue(std::shared_ptr<User> user, const std::string& cueId) override;
    Promise<std::shared_ptr<InventoryCue>> upgradeCue(std::shared_ptr<User> user, const std::string& cueId,
                                                      int level) override;
    void unlockCueIfLocked(const std::shared_ptr<InventoryCue>& cue) override;

    std::shared_ptr<InventoryCueBall> getUserInventoryCueBall(const User& user,
                                                              const std::string& cueBallId) const override;
    std::shared_ptr<InventoryCueBall> getSelectedCueBall(const User& user) const override;
    std::shared_ptr<CueBallProgressionItem> getCueBallProgressionItem(const std::string& cueBallId) const override;
    float getLowestCueBallAttribute(CueBallAttributes attribute) const override;
    float getHighestCueBallAttribute(CueBallAttributes attribute) const override;
    // BallAttributesController hides an attribute's row when this is 0 and builds the icon's path
    // from the number otherwise.
    int getCueBallAttributeLevel(const std::string& cueBallId, CueBallAttributes attribute) const override;
    Promise<InventoryBag> selectCueBall(std::shared_ptr<User> user, const std::string& cueBallId) override;
    // Keeps the address only, so the tutorial stays owned by the caller and must not be a
    // temporary. A second call replaces the first tutorial.
    void selectCueBallsLocallyDuring(const Owner& tutorial) override { runningTutorial = &tutorial; }

    std::shared_ptr<InventoryTable> getUserInventoryTable(const User& user, const std::string& tableId) const override;
    std::shared_ptr<InventoryTable> getSelectedTable(const User& user) const override;
    std::shared_ptr<TableItem> getTableItem(const std::string& tableId) const override;
    Promise<InventoryBag> selectTable(std::shared_ptr<User> user, const std::string& tableId) override;
    Promise<InventoryBag> purchaseTable(std::shared_ptr<User> user, const std::string& tableId) override;
    Promise<InventoryBag> selectTablePart(std::shared_ptr<User> user, const std::string& tableId,
                                          TablePartType tablePartType, int level) override;
    Promise<InventoryBag> purchaseTablePart(std::shared_ptr<User> user, const std::string& tableId,
                                            TablePartType tablePartType, int level) override;

    std::shared_ptr<InventoryTableBonus> getUserInventoryTableBonus(const User& user,
                                                                    TableBonusType type) const override;
    std::shared_ptr<TableBonusProgressionItem> getTableBonusProgressionItem(TableBonusType type,
                                                                            int level) const override;
    Promise<std::shared_ptr<InventoryTableBonus>> upgradeTableBonus(std::shared_ptr<User> user, TableBonusType type,
                                                                    int level) override;
    // Mind the sense of the flag: true turns the bonus off.
    Promise<std::shared_ptr<InventoryTableBonus>> setTableBonusState(std::shared_ptr<User> user, TableBonusType type,
                                                                     bool disabled) override;

private:
    // Static and read-only: it needs no service object, and the linking methods cannot alter the
    // catalogue through it.
    static const GlobalGameData& catalogue();
    // The item's type picks among the four overloads. Each writes to the item passed in, never to
    // the service's own plain fields.
    void link(InventoryCue& cue) const;
    void link(InventoryCueBall& cueBall) const;
    void link(InventoryTable& table) const;
    void link(InventoryTableBonus& bonus) const;

    void apply(User& user, const SidebandData& sideband);
    // Updated occurs in no parameter, so the caller has to name it. It stands first so that Id and
    // Item can still be deduced. The member pointer tells which field of an item is its key, and
    // its type must match the map's key type exactly.
    template<class Updated, class Id, class Item>
    void store(OrderedMap<Id, std::shared_ptr<Item>>& owned, Id Item::* id,
               const std::vector<std::shared_ptr<Item>>& items);
    // Command is deduced and taken by value, so different commands need no common base and may
    // outlive the caller's copy.
    template<class Command>
    Promise<InventoryBag> changeBag(std::shared_ptr<User> user, Command command);
    template<class Command>
    Promise<std::shared_ptr<InventoryTableBonus>> changeBonus(std::shared_ptr<User> user, Command command);

    bool fullyInitialized = false;
    Ref<const Owner> runningTutorial;
    // Holds ids, not cues, so it keeps no cue alive, and an id can be in it only once.
    OrderedSet<std::string> cuesBeingUnlocked;
};
