// Keeps the player from pressing anything for as long as it exists, on whichever way its scope is left:
//
//     const InputLock lock("JOIN_CLUB_LOCK");
//     co_await guilds->joinGuild(id);
#pragma once
#include <cstdint>
#include <string>
#include <utility>

class Owner;

enum class LockVisual { none, spinner };  // the spinner comes only when the wait lasts

class [[nodiscard("the lock ends with this object")]] InputLock {
public:
    InputLock() = default;  // holds nothing
    explicit InputLock(std::string key, LockVisual visual = LockVisual::spinner);
    // Ends with its holder at the latest, also when the task in which it stands never goes on.
    InputLock(const Owner& holder, std::string key, LockVisual visual = LockVisual::spinner);
    InputLock(InputLock&& other) noexcept : ticket(std::exchange(other.ticket, 0)) {}
    InputLock& operator=(InputLock&& other) noexcept;
    ~InputLock() { release(); }

    void release();

private:
    std::uint64_t ticket = 0;
};
