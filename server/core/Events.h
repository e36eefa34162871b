// What the core tells the features. They hear it with `Routes::on`, inside the transaction in which it happens.
#pragma once
#include <string>

#include "engine/data/Instant.h"

struct User;

namespace server {

struct ServerStarted {
    Instant downSince;  // or since it last wrote anything
};

// A new account, still empty: each feature gives him his start.
struct UserCreated {
    User& user;
};

// Before anybody else in this transaction sees him: the moment to catch up on what ended while nobody looked.
struct UserLoaded {
    User& user;
};

// Last of all, in every transaction that has loaded him: the moment for what always follows from his other values. Only
// he may be changed.
struct UserToBeStored {
    User& user;
};

// What is sent now follows the login's answer and the topics.
struct UserLoggedIn {
    User& user;
};

// A friend's link with this code has started his game.
struct InvitationFollowed {
    std::string code;
};

// He is about to be removed, with all documents of his id.
struct UserDeleted {
    User& user;
};

enum class Presence { began, cut, resumed, ended };  // of a session

struct PresenceChanged {
    std::string userId;
    Presence presence{};
    Instant since;  // for one that was cut: when the server last heard of him
};

}  // namespace server
