// Keeps the cue ball in play, on the table and in the HUD, and uses one of a consumable kind up once a table: at the
// first aim or shot, and after that at each change to another one. The driver tells the server, which counts alike: the
// way to the standard ball and back costs nothing.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"

class CueBallButtonController;
class PlayerHudElementController;
class RuzuDuzuPlayer;
struct InventoryCueBall;
struct User;

// Made by `makeOwner`.
class CueBallSystem : public Owner {
public:
    using CueBall = std::shared_ptr<InventoryCueBall>;

    // The panel may be null.
    CueBallSystem(std::shared_ptr<User> user, PlayerHudElementController* panel, CueBallButtonController& button,
                  std::shared_ptr<RuzuDuzuPlayer> player);

    Event<const CueBall&> SendCueBallDeductUpdate, SendCueBallEquipUpdate;
    bool playerHasFirstShot = false, playerHasShotOrAimed = false;  // at this table
    bool consumedViaShot = false;                                   // and not by a change

    // Null before the first. The inventory replaces its entries, so it is looked up anew; a lent one may not be there.
    CueBall CurrentlyEquippedCueBall() const;
    bool HasConsumed() const;
    const std::string& lastConsumedId() const { return consumedId; }
    void resetConsumedCueBall() { consumedId.clear(); }
    void setConsumedCueBall();

    // The last one of its kind stays on the table when the inventory falls back on the plain one.
    void assignPlayerSpecifiedCueBall(const CueBall& cueBall, bool playEquipCueBallAnim);
    void assignPlayerDefaultCueBall(bool playEquipAnim);
    // Uses one up, unless that has happened.
    void processCueBall();

    void playFirstCueBallEquipAnim(bool hardReset);
    void forceChangeCueBallButtonImage(const std::string& cueBallId);
    void addDebugLine(std::string line) { debugTraces.push_back(std::move(line)); }
    std::string getCueBallSystemDebuggingInfo() const;

private:
    void equip(const CueBall& cueBall, bool playEquipCueBallAnim, bool forcePlay);
    bool isConsumable() const;
    void consumeCueBall();

    const std::shared_ptr<User> user;
    const Ref<PlayerHudElementController> panel;
    const Ref<CueBallButtonController> button;
    const std::shared_ptr<RuzuDuzuPlayer> player;
    CueBall equipped;
    std::string consumedId;  // what this table has used up last
    std::vector<std::string> debugTraces;
};
