// What the popup of a friend's challenge is opened with.
#pragma once
#include <memory>
#include <optional>

struct FriendMatchLobby;

struct FriendChallengeLoadData {
    std::shared_ptr<FriendMatchLobby> lobby;
    std::optional<float> showForSeconds = {};  // then it is put off
};
