#include "game/features/tutorial/aids/TableAid.h"

#include "game/online/Current.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

void TableAid::onFrame() {
    RuzuDuzuGameManager* const game = RuzuDuzuGameManager::instance();
    if (hasBegun || !game || !currentUser()) return;
    hasBegun = true;
    game->OnEnableControl.add(*this, [this](bool hasControl) {
        if (hasControl) onOwnTurn();
    });
    begin(*game);
}
