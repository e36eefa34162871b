// The two outside sign-in networks, as far as a desktop has them.
#include "engine/async/Task.h"
#include "engine/device/Device.h"

namespace {

constexpr std::size_t mostCalls = 200;

// The answer is a by-value parameter, so the coroutine keeps its own copy while it waits for the
// frame.
template<class T>
Task<T> later(T answer) {
    co_await nextFrame();
    co_return answer;
}

// The promise is resolved from the sheet's callback, so the caller waits until the player has
// dismissed the notice.
template<class T>
Promise<T> afterApology(T answer) {
    const Promise<T> told;
    device().sheet.tellUnavailable([told, answer] { told.resolve(answer); });
    return told;
}

}  // namespace

// ---- SocialNetwork ----

void SocialNetwork::note(std::string call) {
    // The oldest call makes room before the new one is added, which keeps the list at 200.
    if (calls.size() == mostCalls) calls.erase(calls.begin());
    calls.push_back(std::move(call));
}

Promise<> SocialNetwork::start() {
    started = script.starts;
    return Task<>(nextFrame());
}

Promise<SocialLoginAnswer> SocialNetwork::logIn(const std::vector<std::string>& readPermissions) {
    std::string call = "log in";
    for (const std::string& permission : readPermissions) call += ' ' + permission;
    note(call);
    // A scripted error wins over a scripted user. With neither, the player is told and the login
    // counts as cancelled.
    if (!script.loginError.empty()) return later(SocialLoginAnswer{.error = script.loginError});
    if (!script.user) return afterApology(SocialLoginAnswer{.isCancelled = true});
    // Set at once, so isLoggedIn is already true before the answer arrives a frame later.
    currentToken = script.user;
    return later(SocialLoginAnswer());
}

Promise<SocialAnswer> SocialNetwork::get(const std::string& pathWithQuery) {
    note("get " + pathWithQuery);
    const auto scripted = script.answers.find(pathWithQuery);
    // The path must match a scripted one exactly, query included, and a login must have come
    // first.
    if (!isLoggedIn() || scripted == script.answers.end()) return later(SocialAnswer{.error = "not available"});
    return later(SocialAnswer{scripted->second});
}

Promise<std::string> SocialNetwork::invite(const SocialInvitation& invitation) {
    note("invite " + invitation.data);
    return script.invited ? Promise<std::string>(later(*script.invited)) : afterApology(std::string());
}

void SocialNetwork::logAppEvent(const SocialAppEvent& event) { note("event " + event.name); }

// ---- AccountSignIn ----

Promise<std::optional<std::string>> AccountSignIn::signIn(const std::string& webClientId, bool silent) {
    using Answer = std::optional<std::string>;
    calls.push_back((silent ? "sign in silently for " : "sign in for ") + webClientId);
    // A silent attempt must not open a sheet; it goes on below and ends with an empty answer.
    if (script.error.empty() && !script.authCode && !silent) return afterApology(Answer());
    // The script is passed as a parameter rather than captured: parameters live in the coroutine,
    // while captures would go with the temporary lambda.
    return [](Script answer) -> Task<Answer> {
        co_await nextFrame();
        if (!answer.error.empty()) throw Exception(answer.error);
        co_return answer.authCode;
    }(script);
}
