/*
 * Decides whether credentials prove an identity, and keeps which user owns it. `credentialsIn`
 * reads the claim, `provenIdentity` tests it, and `ownerOf` looks up the user in the table
 * `identities`. Tokens from `signedCredentials` are not stored: they are checked by computing
 * their signature again from the link's salt, so a changed or removed salt ends them together.
 */
#include "server/core/Identities.h"

#include "engine/data/Secrets.h"
#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "server/core/Database.h"
#include "server/core/Transaction.h"
#include "server/net/Host.h"

namespace server {

namespace {

// For guests' tokens only, both ends included: 8 and 512 characters pass, 7 and 513 don't.
constexpr std::size_t shortestToken = 8, longestToken = 512;

// Secrets are kept as digests.
std::string storedId(const NetworkIdentity& identity) {
    // Each lookup by identity must use this form too, or a guest's row is not found.
    const bool isSecret = identity.socialNetworkId == SNID::ANONYMOUS_DEVICE;
    return isSecret ? hexText(sha256(bytesOf(identity.socialNetworkUserId))) : identity.socialNetworkUserId;
}

// What makes the tokens of one link differ from those of the next link of the same identity.
struct LinkSalt {
    static constexpr const char* kind = "linkSalt";
    static std::string idOf(const NetworkIdentity& identity) {
        // The network's name keeps equal ids of two networks apart.
        return enumName(identity.socialNetworkId) + ':' + identity.socialNetworkUserId;
    }
    static void describe(TypeDescription<LinkSalt>& type) {
        type.field("id", &LinkSalt::id).field("salt", &LinkSalt::salt).field("heir", &LinkSalt::heir);
    }
    std::string id, salt;
    std::string heir;  // the digest of the one token of the link before that still holds
};

// Each sign-in gets a token of its own: a random head, then the signature.
std::string tokenOf(Transaction& tx, const LinkSalt& link, const std::string& head) {
    // The head stands in front in the clear, so a check can read it back and sign again. With the
    // link's id in the signed text, a token holds for no other identity.
    return head + hexText(hmacSha256(bytesOf(tx.settings().signingKey), bytesOf(link.salt + link.id + head)));
}

bool isTokenOf(Transaction& tx, const LinkSalt& link, const std::string& token) {
    constexpr std::size_t signatureLength = 64;
    // Without this the subtraction below would wrap around. Of a token of 80 characters the first
    // 16 are the head, the last 64 the signature.
    if (token.size() < signatureLength) return false;
    return isSameSecret(token, tokenOf(tx, link, token.substr(0, token.size() - signatureLength))) ||
           isSameSecret(hexText(sha256(bytesOf(token))), link.heir);
}

bool proves(Transaction& tx, const std::string& token, const NetworkIdentity& identity) {
    const auto& [network, id] = identity;
    if (network == SNID::ANONYMOUS_DEVICE)
        return token.size() >= shortestToken && token.size() <= longestToken && token == id;
    const LinkSalt* const link = tx.find<LinkSalt>(LinkSalt::idOf(identity));
    if (link && isTokenOf(tx, *link, token)) return true;
    // An outside token proves just the account that the network names for it, so that has to equal
    // the claimed id.
    const bool isOutside = network == SNID::FACEBOOK || network == SNID::GOOGLE || network == SNID::APPLE;
    return isOutside && tx.settings().outsideUserOf && tx.settings().outsideUserOf(network, token) == id;
}

void forgetOwner(Transaction& tx, const NetworkIdentity& identity) {
    tx.database().run("DELETE FROM identities WHERE network = ? AND id = ?",
                      {enumName(identity.socialNetworkId), storedId(identity)});
}

}  // namespace

std::optional<AuthCredentials> credentialsIn(const Query& opening) {
    const std::string name = opening.header("network-id");
    const auto network = tryFromJson<SNID>(toJson(name));
    // The name has to come back unchanged, whatever other spellings the reader may accept.
    if (!network || enumName(*network) != name) return std::nullopt;
    return AuthCredentials{*network, opening.header("network-user-id"), opening.header("authorization")};
}

std::optional<NetworkIdentity> provenIdentity(Transaction& tx, const AuthCredentials& credentials) {
    // A missing id counts as empty, which can't prove a guest: his token would have to equal it
    // and have 8 characters.
    const NetworkIdentity claimed{credentials.networkId, credentials.networkUserId.value_or("")};
    return proves(tx, credentials.token, claimed) ? std::optional(claimed) : std::nullopt;
}

AuthCredentials signedCredentials(Transaction& tx, const NetworkIdentity& identity) {
    LinkSalt& link = tx.open<LinkSalt>(LinkSalt::idOf(identity));
    // Made once for each link. A new salt at every sign-in would end the tokens of his other
    // devices.
    if (link.salt.empty()) link.salt = hexText(secretBytes(16));
    return {identity.socialNetworkId, identity.socialNetworkUserId, tokenOf(tx, link, hexText(secretBytes(8)))};
}

std::optional<std::string> ownerOf(Transaction& tx, const NetworkIdentity& identity) {
    const auto row = tx.database().row("SELECT user FROM identities WHERE network = ? AND id = ?",
                                       {enumName(identity.socialNetworkId), storedId(identity)});
    return row ? std::optional(row->text(0)) : std::nullopt;
}

void linkIdentity(Transaction& tx, const NetworkIdentity& identity, const std::string& userId) {
    // The primary key makes a second owner fail with an exception, so an identity must be unlinked
    // or released before it can move.
    tx.database().run("INSERT INTO identities VALUES(?, ?, ?)",
                      {enumName(identity.socialNetworkId), storedId(identity), userId});
}

void unlinkIdentity(Transaction& tx, const NetworkIdentity& identity) {
    forgetOwner(tx, identity);
    // Without the salt no signed token of this link holds any more; the next sign-in makes a new
    // one.
    if (const LinkSalt* const link = tx.find<LinkSalt>(LinkSalt::idOf(identity))) tx.remove(*link);
}

void releaseIdentity(Transaction& tx, const NetworkIdentity& identity, const std::string& heirsToken) {
    forgetOwner(tx, identity);
    LinkSalt& link = tx.open<LinkSalt>(LinkSalt::idOf(identity));
    // The heir's token was signed with the old salt and now fails that check too, so it is
    // recognized by its digest. Until `linkIdentity` is called, the identity has no owner.
    link.salt = hexText(secretBytes(16));
    link.heir = hexText(sha256(bytesOf(heirsToken)));
}

std::optional<NetworkIdentity> linkedIdentity(Transaction& tx, const std::string& userId, SNID network) {
    // Guest and friend code are left out of this list, so asking for either gives nothing; for the
    // guest there is `hasGuestIdentity`.
    for (const NetworkIdentity& identity : linkedIdentities(tx, userId))
        if (identity.socialNetworkId == network) return identity;
    return std::nullopt;
}

bool hasGuestIdentity(Transaction& tx, const std::string& userId) {
    return tx.database()
        .row("SELECT 1 FROM identities WHERE user = ? AND network = ?", {userId, enumName(SNID::ANONYMOUS_DEVICE)})
        .has_value();
}

std::vector<NetworkIdentity> linkedIdentities(Transaction& tx, const std::string& userId) {
    std::vector<NetworkIdentity> linked;
    for (const Database::Row& row : tx.database().rows("SELECT network, id FROM identities WHERE user = ?", {userId})) {
        const auto network = fromJson<SNID>(toJson(row.text(0)));
        // A guest's row holds only a digest, which would be no usable id.
        if (network != SNID::ANONYMOUS_DEVICE && network != SNID::USER_REFERRAL_CODE)
            linked.push_back({network, row.text(1)});
    }
    return linked;
}

}  // namespace server
