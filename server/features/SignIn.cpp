/*
 * Proves, links, frees and exchanges identities, with addSignIn tying each handler to its command.
 * A proof, be it a texted code, a recovery code or a token, becomes a NetworkIdentity, and ownerOf
 * then tells which user that belongs to. For phone numbers and recovery codes the identity holds a
 * digest, so the same input leads to the same owner by plain comparison. Sent codes and offered
 * recovery codes wait in records of their own until they are used. A thrown refusal takes back
 * what its transaction changed, so where a wrong try is counted the refusal is returned or caught
 * instead.
 */
#include "server/features/SignIn.h"

#include "engine/data/Base64.h"
#include "engine/data/Secrets.h"
#include "game/online/accounts/CodeCommands.h"
#include "game/online/models/User.h"
#include "game/online/net/Envelopes.h"
#include "server/core/Events.h"
#include "server/core/Identities.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"

namespace server {

namespace {

// The limits on sending count only codes that are still valid: three for one asker, thirty for all
// askers under one id. The three tries belong to a single code, not to the asker.
constexpr int codeMinutes = 5, mostTries = 3, mostSends = 3, mostSendsToAll = 30;
constexpr const char* wrongCode = "INCORRECT_CODE";
// The first is counted in symbols that somebody types, the second in random bytes, so a recovery
// code has 64 bits.
constexpr std::size_t smsCodeLength = 6, recoveryCodeLength = 8;

// Gives 64 hex digits. Equal input gives equal text, which is what lets a number or a recovery
// code be looked up without being stored itself.
std::string digestOf(ByteView secret) { return hexText(sha256(secret)); }

NetworkIdentitiesResult ownIdentities(Transaction& tx) { return {std::nullopt, linkedIdentities(tx, tx.userId())}; }

// Keeps a user from locking himself out: without a guest identity he needs a second link. With one
// link and no guest identity, 1 > 1 is false and he is refused.
void unlinkOwn(Transaction& tx, const NetworkIdentity& identity) {
    require(hasGuestIdentity(tx, tx.userId()) || linkedIdentities(tx, tx.userId()).size() > 1, "LAST_IDENTITY");
    unlinkIdentity(tx, identity);
}

// ---- linking ----

NetworkIdentity provenBy(Transaction& tx, const AuthCredentials& credentials) {
    // A device proves no outside network, so it can neither be linked nor freed through here.
    require(credentials.networkId != SNID::ANONYMOUS_DEVICE, "INVALID_CREDENTIALS");
    const std::optional<NetworkIdentity> identity = provenIdentity(tx, credentials);
    return need(identity, "INVALID_CREDENTIALS");
}

NetworkIdentitiesResult connect(Transaction& tx, const ConnectToNetworkParams& asked) {
    const NetworkIdentity identity = provenBy(tx, asked.connectCredentials);
    const std::optional<std::string> owner = ownerOf(tx, identity);
    // A repeated request ends here with the list as it is. It has to come before the next check,
    // which would refuse him his own identity as being in use.
    if (owner == tx.userId()) return ownIdentities(tx);
    require(!owner, "IDENTITY_IN_USE");
    // One identity for each network: he has to disconnect the old one before he can link another
    // of the same kind.
    require(!linkedIdentity(tx, tx.userId(), identity.socialNetworkId), "NETWORK_ALREADY_LINKED");
    linkIdentity(tx, identity, tx.userId());
    return ownIdentities(tx);
}

NetworkIdentitiesResult disconnect(Transaction& tx, const DisconnectFromNetworkParams& asked) {
    // Nothing linked on that network is no error; he just gets his list back.
    if (const auto identity = linkedIdentity(tx, tx.userId(), asked.networkId)) unlinkOwn(tx, *identity);
    return ownIdentities(tx);
}

FreeNetworkIdentityResult freeIdentity(Transaction& tx, const NetworkCredentialsParams& asked) {
    const NetworkIdentity identity = provenBy(tx, asked.networkCredentials);
    // The proof alone decides here: the owner isn't compared with the caller. Numbers and recovery
    // codes are released together with the token that was shown, the other networks are simply
    // unlinked.
    const bool isSignedHere = identity.socialNetworkId == SNID::SMS || identity.socialNetworkId == SNID::RECOVERY_CODE;
    isSignedHere ? releaseIdentity(tx, identity, asked.networkCredentials.token) : unlinkIdentity(tx, identity);
    return {};
}

// Never refuses for want of an owner: an unproven identity and a proven one that nobody has linked
// both give an empty id.
GetUserIdForCredentialsResult ownerOfCredentials(Transaction& tx, const NetworkCredentialsParams& asked) {
    const std::optional<NetworkIdentity> identity = provenIdentity(tx, asked.networkCredentials);
    return {identity ? ownerOf(tx, *identity).value_or("") : ""};
}

// While a deleted user still owned them, connect would refuse his identities to everybody else.
void endTokens(Transaction& tx, const UserDeleted& event) {
    for (const NetworkIdentity& identity : linkedIdentities(tx, event.user.id)) unlinkIdentity(tx, identity);
}

// ---- phone numbers ----

struct SentCode {
    static void describe(TypeDescription<SentCode>& type) {
        type.field("asker", &SentCode::asker)
            .field("numberId", &SentCode::numberId)
            .field("handle", &SentCode::handle)
            .field("digest", &SentCode::digest)
            .field("tries", &SentCode::tries)
            .field("validUntil", &SentCode::validUntil);
    }
    // The end itself is outside: at exactly validUntil the code has run out.
    bool isValidAt(Instant now) const { return now < validUntil; }
    // The handle goes in front of the code, so the same six symbols give another digest under each
    // handle. It must therefore be set before the digest is made.
    std::string digestOfCode(const std::string& code) const { return digestOf(bytesOf(handle + code)); }

    // The asker is a user's id when he verifies his number and the caller's address when somebody
    // signs in. The number and the code are kept as digests only.
    std::string asker, numberId, handle, digest;
    int tries = 0;
    Instant validUntil;
};

// The codes that were sent. They are stored under a user's id while he proves a number, and under the number's id
// while somebody signs in with it. Anybody may ask for a number's code, so each asker has his own codes, sends and
// tries: he can neither void nor block another's.
struct SentCodes {
    static constexpr const char* kind = "sentCode";
    static void describe(TypeDescription<SentCodes>& type) {
        type.field("id", &SentCodes::id).field("codes", &SentCodes::codes).field("due", &SentCodes::due);
    }
    std::string id;
    std::vector<SentCode> codes;  // the latest is last
    // Follows the code that was sent last. All codes last equally long, so by then the earlier
    // ones have run out too and the whole record can go.
    std::optional<Instant> due;
};

void forgetCodes(Transaction& tx, SentCodes& sent) { tx.remove(sent); }

// Takes 7 to 15 digits after one optional plus sign; spaces and dashes are refused. "+1234567" and
// "1234567" give the same identity, so a number can't be linked twice by being written
// differently.
NetworkIdentity identityOfNumber(std::string_view number) {
    if (number.starts_with('+')) number.remove_prefix(1);
    require(number.size() >= 7 && number.size() <= 15 && number.find_first_not_of("0123456789") == number.npos,
            "INVALID_PHONE_NUMBER");
    return {SNID::SMS, digestOf(bytesOf(number))};
}

// Adds a code to the record `id` and counts it against `asker`. The result points into that
// record's list, so it has to be read before the list changes or is removed.
const SentCode& sendCode(Transaction& tx, const std::string& id, const std::string& asker,
                         const std::string& phoneNumber) {
    constexpr std::string_view symbols = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";
    SentCodes& sent = tx.open<SentCodes>(id);
    // Comes before the counting, so that codes that have run out free their places.
    std::erase_if(sent.codes, [&](const SentCode& code) { return !code.isValidAt(tx.now()); });
    // Whoever has none yet gets one, whatever the others have asked for.
    const auto sentToHim = std::ranges::count(sent.codes, asker, &SentCode::asker);
    // With thirty valid codes from others, an asker without one still gets his first, but his
    // second is refused until some have run out.
    require(sentToHim == 0 || (sentToHim < mostSends && std::ssize(sent.codes) < mostSendsToAll),
            "MAX_SMS_SEND_ATTEMPTS");
    std::string code;
    for (const uint8_t byte : secretBytes(smsCodeLength)) code += symbols[byte % symbols.size()];
    SentCode& added = sent.codes.emplace_back();
    added.asker = asker;
    added.numberId = identityOfNumber(phoneNumber).socialNetworkUserId;
    // The id in front lets numberProvenBy find the record again from the handle alone.
    added.handle = id + ':' + hexText(secretBytes(16));
    added.digest = added.digestOfCode(code);
    sent.due = added.validUntil = tx.now() + Duration::fromMinutes(codeMinutes);
    // The last step, after everything that may refuse. Only here is the code at hand as plain
    // text; what stays is its digest.
    if (tx.settings().sendCode) tx.settings().sendCode(phoneNumber, code);
    return added;
}

// Why it isn't a code that he was sent, the last or an earlier one; null when it is. `last` counts the wrong tries.
const char* tryCode(Transaction& tx, const SentCodes* sent, SentCode* last, std::string typed) {
    // A `last` that isn't null points into `sent`, so this check also covers the use of `sent`
    // further down.
    if (!last || !last->isValidAt(tx.now())) return "VERIFICATION_NOT_STARTED_OR_EXPIRED";
    if (last->tries >= mostTries) return "MAX_CODE_ATTEMPTS";
    // The symbols are all capitals, so small letters may be typed as well.
    std::ranges::transform(typed, typed.begin(), [](unsigned char letter) { return std::toupper(letter); });
    // An earlier message may arrive late, so any valid code of the same asker for the same number
    // will do, not just the last.
    const auto isIt = [&](const SentCode& code) {
        return code.asker == last->asker && code.numberId == last->numberId && code.isValidAt(tx.now()) &&
               isSameSecret(code.digestOfCode(typed), code.digest);
    };
    if (std::ranges::any_of(sent->codes, isIt)) return nullptr;
    // The first two wrong tries give INCORRECT_CODE. The third brings the count to 3 and already
    // reports the limit; after that even the right code is refused.
    return ++last->tries < mostTries ? wrongCode : "MAX_CODE_ATTEMPTS";
}

SentCode* lastOf(SentCodes* sent) { return sent && !sent->codes.empty() ? &sent->codes.back() : nullptr; }

// Null when no code was sent, when the last has run out and when its tries are used up. In each of
// these cases he may start anew, also with another number.
const SentCode* codeToBeTyped(Transaction& tx, const std::string& userId) {
    const SentCode* const last = lastOf(tx.find<SentCodes>(userId));
    return last && last->isValidAt(tx.now()) && last->tries < mostTries ? last : nullptr;
}

StartAccountVerificationResult startVerification(Transaction& tx, const PhoneNumberParams& asked) {
    const NetworkIdentity number = identityOfNumber(asked.phoneNumber);
    require(!linkedIdentity(tx, tx.userId(), SNID::SMS), "USER_ALREADY_VERIFIED");
    require(!ownerOf(tx, number), "PHONE_NUMBER_ALREADY_IN_USE");
    const SentCode* const running = codeToBeTyped(tx, tx.userId());
    // The same number may be asked for again, within the limits of sendCode.
    require(!running || running->numberId == number.socialNetworkUserId,
            "VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER");
    return {true, sendCode(tx, tx.userId(), tx.userId(), asked.phoneNumber).validUntil};
}

CompleteAccountVerificationResult completeVerification(Transaction& tx,
                                                       const CompleteAccountVerificationParams& asked) {
    SentCodes* const sent = tx.find<SentCodes>(tx.userId());
    SentCode* const last = lastOf(sent);
    // Returned, since a throw would take back the count of wrong tries.
    if (const char* const why = tryCode(tx, sent, last, asked.code)) return {Refusal(why).record()};
    // Copied out, because `last` points into the record that is removed below. The code that
    // matched may be an earlier one, but tryCode has made sure that it was for this same number.
    const NetworkIdentity number{SNID::SMS, last->numberId};
    // Asked again, since somebody else may have linked the number after the code was sent.
    require(!ownerOf(tx, number), "PHONE_NUMBER_ALREADY_IN_USE");
    require(!linkedIdentity(tx, tx.userId(), SNID::SMS), "USER_ALREADY_VERIFIED");
    tx.remove(*sent);
    linkIdentity(tx, number, tx.userId());
    return {std::nullopt, linkedIdentities(tx, tx.userId()), signedCredentials(tx, number)};
}

UnverifyAccountResult unverify(Transaction& tx, const Empty&) {
    const std::optional<NetworkIdentity> number = linkedIdentity(tx, tx.userId(), SNID::SMS);
    unlinkOwn(tx, need(number, "USER_NOT_VERIFIED"));
    return {true, std::nullopt, linkedIdentities(tx, tx.userId())};
}

// The asker isn't signed in, so his address stands for him and the codes lie under the number's
// id. Every refusal, a badly written number too, becomes part of the result.
InitiateSmsAuthResult initiateSmsAuth(Transaction& tx, const PhoneNumberParams& asked) try {
    const NetworkIdentity number = identityOfNumber(asked.phoneNumber);
    require(ownerOf(tx, number).has_value(), "PHONE_NUMBER_NOT_FOUND");
    const SentCode& sent = sendCode(tx, number.socialNetworkUserId, tx.callerAddress, asked.phoneNumber);
    return {sent.handle, sent.validUntil};
} catch (const Refusal& refused) {
    return {.exception = refused.record()};
}

NetworkIdentity numberProvenBy(Transaction& tx, ByteView proof) {
    const auto typed = tryFromJson<SmsCodeCredentials>(textOf(proof));
    require(typed && typed->phoneNumberHash, wrongCode);
    const std::string& handle = *typed->phoneNumberHash;
    // "abc:12" leads to the record "abc". Without a colon the whole text is taken as the id.
    SentCodes* const sent = tx.find<SentCodes>(handle.substr(0, handle.find(':')));
    SentCode* last = nullptr;
    // The wrong tries are counted on the code that the handle names, not on the latest in the
    // record. If none matches, `last` stays null and tryCode refuses.
    if (sent)
        for (SentCode& code : sent->codes)
            if (isSameSecret(code.handle, handle)) last = &code;
    if (const char* const why = tryCode(tx, sent, last, typed->code)) throw Refusal(why);
    const NetworkIdentity number{SNID::SMS, last->numberId};
    // One success uses up all codes for this number, also those that other askers were sent.
    tx.remove(*sent);
    return number;
}

// ---- recovery codes ----

// The one that a user was shown and hasn't confirmed yet.
struct OfferedRecoveryCode {
    static constexpr const char* kind = "offeredRecoveryCode";
    static void describe(TypeDescription<OfferedRecoveryCode>& type) {
        type.field("id", &OfferedRecoveryCode::id).field("digest", &OfferedRecoveryCode::digest);
    }
    std::string id, digest;
};

RecoveryCodeRecord generateRecoveryCode(Transaction& tx, const Empty&) {
    const Bytes code = secretBytes(recoveryCodeLength);
    // A new offer overwrites the one before, so only the code shown last can be confirmed. A code
    // that is already linked goes on working until then.
    tx.open<OfferedRecoveryCode>(tx.userId()).digest = digestOf(code);
    return {code};
}

NetworkIdentitiesResult confirmRecoveryCode(Transaction& tx, const RecoveryCodeRecord& asked) {
    const NetworkIdentity code{SNID::RECOVERY_CODE, digestOf(asked.recoveryCode)};
    // Confirming twice succeeds: the first time has removed the offer, so the second would
    // otherwise be refused.
    if (ownerOf(tx, code) == tx.userId()) return ownIdentities(tx);
    const OfferedRecoveryCode* const offered = tx.find<OfferedRecoveryCode>(tx.userId());
    require(offered && offered->digest == code.socialNetworkUserId, wrongCode);
    tx.remove(*offered);
    // A user has one recovery code at a time. This doesn't go through unlinkOwn, which could
    // refuse it as his last identity, because the new one is linked right after.
    if (const auto older = linkedIdentity(tx, tx.userId(), SNID::RECOVERY_CODE)) unlinkIdentity(tx, *older);
    linkIdentity(tx, code, tx.userId());
    return ownIdentities(tx);
}

// Nobody counts wrong ones: a guess names no player, so a limit would shut out those who have the right code, and 64
// random bits can't be guessed.
std::optional<NetworkIdentity> linkedRecoveryCode(Transaction& tx, ByteView typed) {
    const NetworkIdentity code{SNID::RECOVERY_CODE, digestOf(typed)};
    return ownerOf(tx, code) ? std::optional(code) : std::nullopt;
}

// ---- tokens ----

Bytes decoded(const std::string& token) try { return fromBase64(token); } catch (const Exception&) {
    return {};
}

// Null becomes INCORRECT_CODE in upgradeToken, whatever the cause. A texted code is used up by
// this call, even if its number has no owner any more.
std::optional<NetworkIdentity> identityBehind(Transaction& tx, const AuthCredentials& proof) {
    switch (proof.networkId) {
        case SNID::ANONYMOUS_DEVICE:
            return std::nullopt;
        case SNID::RECOVERY_CODE:
            return linkedRecoveryCode(tx, decoded(proof.token));
        case SNID::SMS: {
            const NetworkIdentity number = numberProvenBy(tx, decoded(proof.token));
            return ownerOf(tx, number) ? std::optional(number) : std::nullopt;
        }
        default:
            return provenIdentity(tx, proof);
    }
}

// It writes its own envelope, so that a wrong try is refused there and counted all the same.
Reply upgradeToken(Transaction& tx, const Query& query) {
    ServiceResponse response;
    response.serverTime = tx.now();
    try {
        const auto proof = tryFromJson<AuthCredentials>(query.body);
        const auto identity = proof ? identityBehind(tx, *proof) : std::nullopt;
        response.result.text = toJson(signedCredentials(tx, need(identity, wrongCode)));
    } catch (const Refusal& refused) {  // here, so that the count of wrong tries stays
        response.exception = refused.record();
    }
    // The status is 200 for a refusal too; the envelope tells the difference.
    return {200, "application/json", toJson(response)};
}

// It would sign in as anybody.
AuthCredentials refuseTestToken(Transaction&, const NetworkIdentity&) { throw Refusal("NOT_ALLOWED"); }

}  // namespace

// A linked number outweighs any code. After three wrong tries or five minutes, IN_PROGRESS falls
// back to NOT_VERIFIED.
AccountVerificationCode verificationStatusOf(Transaction& tx, const std::string& userId) {
    if (linkedIdentity(tx, userId, SNID::SMS)) return AccountVerificationCode::VERIFIED;
    return codeToBeTyped(tx, userId) ? AccountVerificationCode::IN_PROGRESS : AccountVerificationCode::NOT_VERIFIED;
}

void addSignIn(Routes& routes) {
    routes.command<ConnectToNetworkCommand>(connect);
    routes.command<DisconnectFromNetworkCommand>(disconnect);
    routes.command<FreeNetworkIdentityCommand>(freeIdentity);
    routes.command<GetUserIdForCredentialsCommand>(ownerOfCredentials);
    routes.on<UserDeleted>(endTokens);

    routes.command<StartAccountVerificationCommand>(startVerification);
    routes.command<CompleteAccountVerificationCommand>(completeVerification, {.isRemembered = false});
    routes.command<UnverifyAccountCommand>(unverify);
    routes.request<InitiateSmsAuthRequest>(initiateSmsAuth);
    routes.due<SentCodes>(forgetCodes);

    routes.command<GenerateRecoveryCodeCommand>(generateRecoveryCode, {.isRemembered = false});
    routes.command<ConfirmRecoveryCodeCommand>(confirmRecoveryCode);

    routes.page("POST", UpgradeTokenRequest::path, upgradeToken);
    routes.request<GenerateTestJwtRequest>(refuseTestToken);
}

}  // namespace server
