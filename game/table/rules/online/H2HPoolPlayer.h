/*
 * Adds to a player of a two-player match a switch, off by default, that disables table bonuses;
 * only derived classes may copy him.
 */
#pragma once
#include "game/table/rules/RuzuDuzuPlayer.h"

// A player of a match of two.
class H2HPoolPlayer : public RuzuDuzuPlayer {
public:
    bool disableTableBonuses() const { return hasNoTableBonuses; }
    void configureTableBonuses(bool disable) { hasNoTableBonuses = disable; }

protected:
    using RuzuDuzuPlayer::RuzuDuzuPlayer;
    H2HPoolPlayer(const H2HPoolPlayer&) = default;

private:
    bool hasNoTableBonuses = false;
};
