// What a client must be told to make his copy of the user follow a change. No handler writes it: it follows from the
// change.
#pragma once
#include <string>
#include <vector>

namespace server {

// Whether anything differs that has a slice. Both texts are the user as he is stored.
bool concernsClient(const std::string& before, const std::string& after);
// As JSON; empty when nothing differs that has a slice.
std::string sidebandBetween(const std::string& before, const std::string& after);
// The members of a user as JSON names them: those that travel so, and those that he sees only at a login.
std::vector<std::string> knownUserMembers();

}  // namespace server
