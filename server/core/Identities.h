// Who is who: credentials prove an identity, and an identity belongs to at most one user.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/online/accounts/AuthCredentials.h"

namespace server {

struct Query;
class Transaction;

// In the headers of a socket's opening.
std::optional<AuthCredentials> credentialsIn(const Query& opening);
// A guest's token is his id and his secret in one. All others need a token that this server has signed, or one of an
// outside network for which the settings vouch.
std::optional<NetworkIdentity> provenIdentity(Transaction& tx, const AuthCredentials& credentials);
// They hold until the identity is unlinked.
AuthCredentials signedCredentials(Transaction& tx, const NetworkIdentity& identity);

std::optional<std::string> ownerOf(Transaction& tx, const NetworkIdentity& identity);
void linkIdentity(Transaction& tx, const NetworkIdentity& identity, const std::string& userId);
void unlinkIdentity(Transaction& tx, const NetworkIdentity& identity);
// Unlinks it for somebody who takes it over: his token alone goes on holding.
void releaseIdentity(Transaction& tx, const NetworkIdentity& identity, const std::string& heirsToken);
std::optional<NetworkIdentity> linkedIdentity(Transaction& tx, const std::string& userId, SNID network);
bool hasGuestIdentity(Transaction& tx, const std::string& userId);
// The identities that may be shown to him: neither the guest's nor his friend code.
std::vector<NetworkIdentity> linkedIdentities(Transaction& tx, const std::string& userId);

}  // namespace server
