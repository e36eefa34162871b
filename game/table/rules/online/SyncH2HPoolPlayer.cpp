/*
 * Looks up the players of a match in turns and carries over the part of a player that this type
 * adds to its base. Both lookups return null when no fitting player is in the list.
 */
#include "game/table/rules/online/SyncH2HPoolPlayer.h"

#include "engine/types/TypeDescription.h"

void SyncH2HPoolPlayer::describe(TypeDescription<SyncH2HPoolPlayer>& type) {
    type.base<RuzuDuzuPlayer>()
        .field("userId", &SyncH2HPoolPlayer::userId)
        .field("isCueBall", &SyncH2HPoolPlayer::isCueBall)
        .field("calledPocketId", &SyncH2HPoolPlayer::calledPocketId);
}

std::shared_ptr<SyncH2HPoolPlayer> SyncH2HPoolPlayer::otherPlayer() {
    return players().size() < 2 ? nullptr : std::dynamic_pointer_cast<SyncH2HPoolPlayer>(players()[1]);
}
std::shared_ptr<SyncH2HPoolPlayer> SyncH2HPoolPlayer::getPlayer(const std::string& userId) {
    for (const Ptr& player : players()) {
        const auto found = std::dynamic_pointer_cast<SyncH2HPoolPlayer>(player);
        if (found && found->userId == userId) return found;
    }
    return nullptr;
}

SyncH2HPoolPlayer::SyncH2HPoolPlayer(const SyncH2HPoolPlayer& other)
    : H2HPoolPlayer(other), userId(other.userId), isCueBall(other.isCueBall), calledPocketId(other.calledPocketId) {
    shotNumber = other.shotNumber;
}
// fullCopy is ignored, as the base is always asked for a full copy. The userId stays that of the
// target, and a source of another player type hands over only its base part.
void SyncH2HPoolPlayer::copy(const RuzuDuzuPlayer& other, bool /*fullCopy*/) {
    H2HPoolPlayer::copy(other, true);
    if (const auto* player = dynamic_cast<const SyncH2HPoolPlayer*>(&other)) {
        isCueBall = player->isCueBall;
        calledPocketId = player->calledPocketId;
    }
}
bool SyncH2HPoolPlayer::canShowDontScratchChatMessage() const { return isLocalPlayer(); }
