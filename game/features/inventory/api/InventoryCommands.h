// The commands that change the inventory. Their results bring the bag, cue or bonus; all else comes as sideband data.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/net/ClientCommand.h"

// The result of six commands: all that select or purchase something. The optional is empty until a
// bag has been read into it, so look before using it.
struct UpdatedBagResult {
    static void describe(TypeDescription<UpdatedBagResult>& type);
    std::optional<InventoryBag> updatedBag;
};
// The pointer starts as null, as does the one in the bonus result below.
struct UpdatedCueResult {
    static void describe(TypeDescription<UpdatedCueResult>& type);
    std::shared_ptr<InventoryCue> updatedInventoryCue;
};
struct UpdatedTableBonusResult {
    static void describe(TypeDescription<UpdatedTableBonusResult>& type);
    std::shared_ptr<InventoryTableBonus> updatedInventoryTableBonus;
};

struct SelectCueParams {
    static void describe(TypeDescription<SelectCueParams>& type);
    std::string cueId;
};
// Each command is a type of its own, though it adds nothing to its base but the inherited
// constructors. That lets it be registered by itself, while the template arguments fix what it
// sends and what it gets back.
struct SelectCueCommand : ClientCommand<SelectCueParams, UpdatedBagResult> {
    using ClientCommand::ClientCommand;
};

// The level is a target, not a step: for a cue at level 2 it is 3, and sending that twice asks for
// 3 both times, never for 4.
struct UpgradeCueParams {
    static void describe(TypeDescription<UpgradeCueParams>& type);
    std::string cueId;
    int level = 0;  // to reach
};
struct UpgradeCueCommand : ClientCommand<UpgradeCueParams, UpdatedCueResult> {
    using ClientCommand::ClientCommand;
};

struct SelectCueBallParams {
    static void describe(TypeDescription<SelectCueBallParams>& type);
    std::string cueBallId;
};
struct SelectCueBallCommand : ClientCommand<SelectCueBallParams, UpdatedBagResult> {
    using ClientCommand::ClientCommand;
};

// Selecting and purchasing need the same data, so they share this struct.
struct TableIdParams {
    static void describe(TypeDescription<TableIdParams>& type);
    std::string tableId;
};
struct SelectTableCommand : ClientCommand<TableIdParams, UpdatedBagResult> {
    using ClientCommand::ClientCommand;
};
// Differs from SelectTableCommand in nothing but its type. The compiler won't notice if one is
// used for the other.
struct PurchaseTableCommand : ClientCommand<TableIdParams, UpdatedBagResult> {
    using ClientCommand::ClientCommand;
};

// One part is named by all three together: the table, the kind of part and its level. The defaults
// are just zero values, so a caller has to set each of them.
struct TablePartParams {
    static void describe(TypeDescription<TablePartParams>& type);
    std::string tableId;
    TablePartType tablePartType{};
    int level = 0;
};
struct SelectTablePartCommand : ClientCommand<TablePartParams, UpdatedBagResult> {
    using ClientCommand::ClientCommand;
};
// As with whole tables, params and result match those of the select command, and only the type
// tells them apart.
struct PurchaseTablePartCommand : ClientCommand<TablePartParams, UpdatedBagResult> {
    using ClientCommand::ClientCommand;
};

// Carries the state that is wanted, not a request to flip it, so the sender must know which one he
// wants. Left alone, it asks for a bonus that isn't disabled.
struct SetTableBonusStateParams {
    static void describe(TypeDescription<SetTableBonusStateParams>& type);
    TableBonusType tableBonusType{};
    bool disabled = false;
};
struct SetTableBonusStateCommand : ClientCommand<SetTableBonusStateParams, UpdatedTableBonusResult> {
    using ClientCommand::ClientCommand;
};

// The level is a target here too, as for cues.
struct UpgradeTableBonusParams {
    static void describe(TypeDescription<UpgradeTableBonusParams>& type);
    TableBonusType tableBonusType{};
    int level = 0;  // to reach
};
struct UpgradeTableBonusCommand : ClientCommand<UpgradeTableBonusParams, UpdatedTableBonusResult> {
    using ClientCommand::ClientCommand;
};
