// Push tokens. This server keeps them, and sends no push message.
#include "game/online/platform/NotificationCommands.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"

namespace server {

namespace {

constexpr std::size_t mostTokens = 10;

// The devices of a user, under his id.
struct PushTargets {
    static void describe(TypeDescription<PushTargets>& type) {
        type.field("id", &PushTargets::id)
            .field("tokens", &PushTargets::tokens)
            .field("lastClickedType", &PushTargets::lastClickedType);
    }
    static constexpr const char* kind = "push-targets";
    std::string id;
    std::vector<std::string> tokens;  // the oldest first
    std::string lastClickedType;
};

// Takes the token out before adding it at the end, so a token is held once and one that comes
// again counts as the newest.
Empty registerToken(Transaction& tx, const RegisterForNotificationsParams& asked) {
    std::vector<std::string>& tokens = tx.open<PushTargets>(tx.userId()).tokens;
    std::erase(tokens, asked.id);
    // By now the token itself is out of the list, so with ten held, sending one of them again
    // drops none, while an eleventh drops the oldest.
    if (tokens.size() == mostTokens) tokens.erase(tokens.begin());
    tokens.push_back(asked.id);
    return {};
}

// A token he doesn't have is no error: nothing is erased and the answer is the same.
Empty unregisterToken(Transaction& tx, const UnregisterForNotificationsParams& asked) {
    std::erase(tx.open<PushTargets>(tx.userId()).tokens, asked.id);
    return {};
}

// Each click overwrites the one before, so only the latest type is kept.
Empty noteClick(Transaction& tx, const ClickedNotificationParams& asked) {
    tx.open<PushTargets>(tx.userId()).lastClickedType = asked.clickedType;
    return {};
}

}  // namespace

void addNotifications(Routes& routes) {
    routes.command<RegisterForNotificationsCommand>(registerToken);
    routes.command<UnregisterForNotificationsCommand>(unregisterToken);
    routes.command<ClickedNotificationCommand>(noteClick);
}

}  // namespace server
