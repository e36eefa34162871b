// What the tests of the inventory's screens share.
#pragma once
#include <gmock/gmock.h>

#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Transform.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "server/core/Routes.h"
#include "tests/support/GameTest.h"

// Helpers for tests that walk the inventory's screens as a player would and then look at what was
// saved. Widgets are named by a path that starts at some object's name; part() gives null when
// there is none, while found(), and with it wordsOn() and tap(), throws. stored() reads the
// server's side, so that a test can tell what is saved from what is merely shown.
class InventoryTest : public GameTest {
protected:
    static void giveCue(User& user, const std::string& id, int level, int cards) {
        user.inventory->cues.set(id, std::make_shared<InventoryCue>(InventoryCue{id, level, cards, nullptr}));
    }
    Inventory stored() { return *server.user(player.id).inventory; }

    // The active object whose path ends so.
    static Object* part(const std::string& path) {
        // Only the first name is searched for in the whole scene; the rest is looked up below it.
        // "Nav/Tables/Badge" becomes "Nav" and "Tables/Badge".
        const std::size_t slash = path.find('/');
        for (const Transform* const place : findAll<Transform>()) {
            Object* const found = place->object().name == path.substr(0, slash)
                                      ? place->object().findChild(path.substr(slash + 1))
                                      : nullptr;
            // Several objects may bear the first name, so an inactive match does not end the
            // search.
            if (found && found->isActive()) return found;
        }
        return nullptr;
    }
    std::string wordsOn(const std::string& path) { return found(path).getComponentInChildren<Text>()->text(); }
    void tap(const std::string& path) { press(found(path)); }
    static Object& found(const std::string& path) {
        if (Object* const object = part(path)) return *object;
        throw Exception("there is no " + path);
    }

    void goTo(const std::string& button, const std::string& path) {
        waitAndPress(button);
        waitForView(path);
        settle();
    }
    void followLink(const std::string& link, const std::string& path) {
        flow().loadHyperlink(link).done();
        waitForView(path);
        settle();
    }
    void closeModal() {
        settle();
        pressBack();
        headless.run(1);
    }

    // Before the boot: the server answers that command without doing or naming anything, which rejects its promise.
    template<class Command>
    void answerEmptily() {
        // The former hook is copied into the new one and runs first, so calls for several commands
        // add up instead of replacing each other.
        server.moreRoutes = [others = server.moreRoutes](server::Routes& routes) {
            if (others) others(routes);
            routes.command<Command>(
                [](server::Transaction&, const typename Command::Params&) { return typename Command::Result(); });
        };
        server.restart();
    }
};
