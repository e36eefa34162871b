// What an event is wired to, for records in lists, which no `->` can reach. Templates write one call or several:
//
//     groups = [{delay: 0.5, send: "Panel.setActive(true)"}, {send: ["Bell.playClip", "/:Shop.close"]}]
#pragma once
#include "engine/base/WiredCalls.h"

struct Actions {
    WiredCalls calls;
    void raise() const { calls.call(nullptr); }
};
