#include "server/core/Identities.h"

#include "engine/data/Digest.h"
#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "server/core/Database.h"
#include "server/core/Transaction.h"
#include "server/net/Host.h"

namespace server {

namespace {

constexpr std::size_t shortestToken = 8, longestToken = 512;

// Secrets are kept as digests.
std::string storedId(const NetworkIdentity& identity) {
    const bool isSecret = identity.socialNetworkId == SNID::ANONYMOUS_DEVICE;
    return isSecret ? hexText(sha256(bytesOf(identity.socialNetworkUserId))) : identity.socialNetworkUserId;
}

}  // namespace

std::optional<NetworkIdentity> provenIdentity(const Query& opening) {
    const std::string token = opening.header("authorization");
    if (opening.header("network-id") != enumName(SNID::ANONYMOUS_DEVICE)) return std::nullopt;
    if (token.size() < shortestToken || token.size() > longestToken || token != opening.header("network-user-id"))
        return std::nullopt;
    return NetworkIdentity{SNID::ANONYMOUS_DEVICE, token};
}

std::optional<std::string> ownerOf(Transaction& tx, const NetworkIdentity& identity) {
    const auto row = tx.database().row("SELECT user FROM identities WHERE network = ? AND id = ?",
                                       {enumName(identity.socialNetworkId), storedId(identity)});
    return row ? std::optional(row->text(0)) : std::nullopt;
}

void linkIdentity(Transaction& tx, const NetworkIdentity& identity, const std::string& userId) {
    tx.database().run("INSERT INTO identities VALUES(?, ?, ?)",
                      {enumName(identity.socialNetworkId), storedId(identity), userId});
}

std::vector<NetworkIdentity> linkedIdentities(Transaction& tx, const std::string& userId) {
    std::vector<NetworkIdentity> linked;
    for (const Database::Row& row : tx.database().rows("SELECT network, id FROM identities WHERE user = ?", {userId})) {
        const auto network = fromJson<SNID>(toJson(row.text(0)));
        if (network != SNID::ANONYMOUS_DEVICE && network != SNID::USER_REFERRAL_CODE)
            linked.push_back({network, row.text(1)});
    }
    return linked;
}

}  // namespace server
