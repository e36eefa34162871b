// Who is who: credentials prove an identity, and an identity belongs to at most one user.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/online/accounts/AuthCredentials.h"

namespace server {

struct Query;
class Transaction;

// By the headers of a socket's opening. A guest's token is his id and his secret in one; other networks have nobody
// here who could vouch for them.
std::optional<NetworkIdentity> provenIdentity(const Query& opening);

std::optional<std::string> ownerOf(Transaction& tx, const NetworkIdentity& identity);
void linkIdentity(Transaction& tx, const NetworkIdentity& identity, const std::string& userId);
// Those that may be shown to him: neither the guest's nor his friend code.
std::vector<NetworkIdentity> linkedIdentities(Transaction& tx, const std::string& userId);

}  // namespace server
