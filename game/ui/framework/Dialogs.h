// Opening a view, asking the player and telling him something, in one call each:
//
//     openModal(TemplatePaths::GuildSummary, GuildSummaryLoadData{guildId});
//     if (co_await askPlayer("guilds.leave-question")) ...
//
// Wherever these take words they take a key such as "common.ok" too.
#pragma once
#include <string>

#include "engine/base/Exception.h"
#include "game/ui/framework/views/UIView.h"

// For those who don't wait: a failure to open is reported. The others use `UIManager::loadViewIntoLayer`.
void openScreen(const std::string& path, Box data = {});
void openModal(const std::string& path, Box data = {});

// Does nothing once it is gone.
void dismissIfOpen(const Ref<UIView>& screen);

// Ends when the modal has been closed, with what it gave to `dismissWith`; empty after any other way out.
Task<Box> runModal(std::string path, Box data = {});

// For what opens by itself, so that it doesn't cover what the player has opened.
Task<> untilPopupsAreClosed(CancellationToken token);

struct PlayerQuestion {
    std::string title = "common.are-you-sure", message = {};
    std::string yes = "common.yes", no = "common.no";
};
// False also for the cross, the back key and a popup that something else closed.
Promise<bool> askPlayer(const PlayerQuestion& question);
Promise<bool> askPlayer(const std::string& message, const std::string& title = PlayerQuestion().title);

// A popup with an OK; resolves when it is gone.
Promise<> tellPlayer(const std::string& message, const std::string& title = {});
// The same for a refusal or failure: the text "errors.<its code or message>" if there is one, else a general apology.
// A cancellation shows nothing.
Promise<> showProblem(const Exception& problem);

// One line at the top of the screen, which goes by itself.
void showToast(const std::string& text);
