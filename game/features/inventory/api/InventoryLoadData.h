// What the inventory's modals are opened with. That of a table bonus takes its `TableBonusType`.
#pragma once
#include <functional>
#include <memory>
#include <string>

struct CueBallProgressionItem;
struct CueProgressionItem;

// Compares a cue with the one in use.
struct CueInfoLoadData {
    std::shared_ptr<CueProgressionItem> cue;
    std::function<void()> onEquipConfirmed = {};
    std::function<void()> onWindowClosed = {};
    bool disableUpgrading = false, hideTopHud = false;
};

struct CueBallInfoLoadData {
    std::string cueBallId;
};

// Sells packs of a cue ball, and equips it.
struct CueBallPurchaseLoadData {
    std::shared_ptr<CueBallProgressionItem> cueBall;
    std::function<void()> onEquip = {};
    bool disableOOCFlow = false;  // packs that he can't pay are grey, instead of leading to the store
    std::string autoEquipCueBallIdIfAcquired = {};
};

// The short form of that modal, with three ranked attributes in place of the gauges.
struct BallInfoLoadData {
    std::shared_ptr<CueBallProgressionItem> cueBall;
    std::function<void()> inventoryCallback = {};  // after it was equipped
    bool disableOOCFlow = false;
};
