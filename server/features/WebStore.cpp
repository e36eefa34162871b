// The store in the browser: one page, on which no money is taken. The game signs its player in with a token that is
// good for an hour, and Buy leaves a grant that he collects in the game.
#include <charconv>

#include "engine/data/Secrets.h"
#include "engine/net/Url.h"
#include "game/features/store/api/AuthenticateXsollaUserCommand.h"
#include "game/online/models/Store.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/StoreShelf.h"

namespace server {

namespace {

// The end is written into the token, so a change here affects tokens made afterwards and not those
// already handed out.
const Duration tokenLasts = Duration::fromHours(1);
// The 16 bytes of an order are 32 hexadecimal signs in the form, the length that leaveGrant
// insists on.
constexpr std::size_t mostGrants = 20, orderIdBytes = 16;
// Checked when the shelf is drawn and again when an order comes in, since a form can name another
// item.
constexpr std::string_view soldType = "premiumPack";

// ---- who he is ----

std::string tokenFor(Transaction& tx, const std::string& userId, std::int64_t endSeconds) {
    // The end in seconds, the user's id and the signature, with dots between. The signed text
    // starts with a word of its own, so that a signature made with this key over other text
    // doesn't pass for a token.
    const std::string claim = std::to_string(endSeconds) + '.' + userId;
    return claim + '.' + hexText(hmacSha256(bytesOf(tx.settings().signingKey), bytesOf("webstore:" + claim)));
}

// Null unless this server has signed it and its hour isn't over.
User* holderOf(Transaction& tx, const std::string& token) {
    // The id is what lies between the first and the last dot, so it may hold dots itself. With one
    // dot or none both searches agree, and there is no token to read.
    const std::size_t first = token.find('.'), last = token.rfind('.');
    if (first == last) return nullptr;
    std::int64_t end = 0;
    // Text that is no number leaves the end at 0. That needs no check: the token is rebuilt from
    // what was read and compared whole, so 12x, read as 12, doesn't match either.
    std::from_chars(token.data(), token.data() + first, end);
    const std::string userId = token.substr(first + 1, last - first - 1);
    // The user is looked up after signature and time have passed. In the very second of its end
    // the token is already over.
    return isSameSecret(token, tokenFor(tx, userId, end)) && end > tx.now().unixSeconds() ? tx.findUser(userId)
                                                                                          : nullptr;
}

// The payload grants nothing: the token is for whoever is signed in to the game.
AuthenticateXsollaUserResult authenticate(Transaction& tx, const AuthenticateXsollaUserParams&) {
    return {tokenFor(tx, tx.user().id, (tx.now() + tokenLasts).unixSeconds())};
}

// ---- the page ----

// A field of a query or a form; empty when it isn't there.
std::string fieldOf(std::string_view fields, const std::string& name) {
    // The sign put in front lets the first field be found like the others, and keeps a name from
    // matching the tail of a longer one. In token=a&item=b, item is found at 8 and its value
    // starts at 8 + 6 = 14. Behind the last field there is no further sign; the huge length that
    // results is cut at the end of the text.
    const std::string all = '&' + std::string(fields), start = '&' + name + '=';
    const std::size_t at = all.find(start);
    if (at == all.npos) return "";
    return percentDecode(std::string_view(all).substr(at + start.size(), all.find('&', at + 1) - at - start.size()));
}

// Quotes are replaced too, as cardOf puts values between double quotes. The ampersand becomes a
// numeric reference with its code, 38.
std::string escaped(std::string_view text) {
    std::string safe;
    for (const char sign : text)
        safe += std::string_view("&<>\"'").find(sign) == text.npos ? std::string(1, sign)
                                                                   : "&#" + std::to_string(sign) + ';';
    return safe;
}

std::string dollarsOf(const StoreItemDefn& item) {
    char digits[32];
    // Two decimals whatever the price: 5 becomes 5.00. The digits have no closing zero, so the
    // text ends at the returned pointer.
    return {digits, std::to_chars(digits, std::end(digits), item.firstPrice(), std::chars_format::fixed, 2).ptr};
}

Reply pageWith(Transaction& tx, const std::string& content, int status = 200) {
    constexpr std::string_view place = "{content}";
    std::string html = readFile(tx.catalogue().folder + "/webstore.html");
    // The file must contain the place holder: without it replace throws. Its first occurrence is
    // filled.
    html.replace(html.find(place), place.size(), content);
    // The page holds the token and fresh orders, so it isn't to be cached; the token can also
    // stand in the address, which mustn't go along to other sites.
    return {
        status, "text/html; charset=utf-8", html, {{"cache-control", "no-store"}, {"referrer-policy", "no-referrer"}}};
}

Reply signInPage(Transaction& tx, int status) {
    const std::string link = "corvane://xsolla-authorization?operationPayload=" + hexText(secretBytes(8));
    return pageWith(tx,
                    "<h2>Sign in with your game</h2><p>Run this, and say Yes in the game:</p><code>./play --link '" +
                        link + "'</code>",
                    status);
}

// Each card has an order of its own, so a form that is sent twice buys once.
std::string cardOf(const StoreItemDefn& item, const std::string& token) {
    const auto hidden = [](const std::string& name, const std::string& value) {
        return "<input type=hidden name=" + name + " value=\"" + escaped(value) + "\">";
    };
    // The token travels in the form, so that the order says by itself who is buying. A pack must
    // have at least one entry in its items, or at throws.
    return "<form method=post action=/webstore>" + hidden("token", token) + hidden("item", item.storeItemId) +
           hidden("order", hexText(secretBytes(orderIdBytes))) + "<b>" +
           std::to_string(item.metadata.items.at(0).quantity) + " Cash</b><span>$" + dollarsOf(item) +
           "</span><button>Buy</button></form>";
}

Reply shelfPage(Transaction& tx, const User& user, const std::string& token) {
    std::string content = "<h2>Welcome, " + escaped(user.username) + "</h2>";
    if (const std::size_t waiting = user.store->webStorePurchaseGrants.size())
        content += "<p class=good>Waiting for you on the game's home screen: " + std::to_string(waiting) + "</p>";
    content += "<main>";
    for (const auto& item : shelfOf(tx, user)) {
        if (item->storeItemType == soldType) content += cardOf(*item, token);
    }
    return pageWith(tx, content + "</main>");
}

void leaveGrant(Transaction& tx, User& user, std::string_view form) {
    const auto item = productOf(tx, user, fieldOf(form, "item"));
    const std::string order = fieldOf(form, "order");
    require(item && item->storeItemType == soldType && order.size() == 2 * orderIdBytes &&
                order.find_first_not_of("0123456789abcdef") == order.npos,
            "INVALID_ITEM");
    // Comes before redeemOrder, so that an order turned away for want of room hasn't been noted as
    // used.
    auto& grants = user.store->webStorePurchaseGrants;
    require(grants.size() < mostGrants, "TOO_MANY_UNCOLLECTED_PURCHASES");
    const std::string id = "web-" + order, price = dollarsOf(*item);
    // A repeated order adds nothing and raises no error: he sees his shelf again, as after the
    // first.
    if (!redeemOrder(tx, id)) return;
    grants.push_back(std::make_shared<WebStorePurchaseGrant>(
        WebStorePurchaseGrant{id, {item->storeItemId, tx.now(), "USD", '$' + price, price, id}, item}));
}

Reply webStore(Transaction& tx, const Query& query) {
    if (!tx.settings().sellsForMoney) return pageWith(tx, "<h2>This server sells nothing</h2>", 403);
    const bool isOrder = query.method == "POST";
    // Without a question mark find gives npos, and adding 1 makes that 0: the whole path is
    // searched, and no token is found in it.
    const std::string fields = isOrder ? query.body : query.target.substr(query.target.find('?') + 1);
    const std::string token = fieldOf(fields, "token");
    User* const user = holderOf(tx, token);
    // A first visit without a token is answered with 200; a token that doesn't hold, or an order
    // without one, with 403.
    if (!user) return signInPage(tx, token.empty() && !isOrder ? 200 : 403);
    // Before the page is drawn, so that its count of waiting purchases includes this one.
    if (isOrder) leaveGrant(tx, *user, fields);
    return shelfPage(tx, *user, token);
}

}  // namespace

void addWebStore(Routes& routes) {
    routes.command<AuthenticateXsollaUserCommand>(authenticate, {.isRemembered = false});
    for (const char* method : {"GET", "POST"}) routes.page(method, "/webstore", webStore);
}

}  // namespace server
