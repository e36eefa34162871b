/*
 * Sends requests through the request service over a scripted network and checks both what goes out
 * and what comes back. A test first lines up the answers, then calls sendRequest, and settle lets
 * the work run; only after that are the promises and the recorded requests looked at. Answers are
 * used in the order in which they were lined up. The last test needs no network and turns JSON
 * into objects and back directly.
 */
#include "game/online/config/BootConfig.h"
#include "game/online/config/UpdatedGlobalDataRequest.h"
#include "game/online/net/JsonService.h"
#include "game/online/net/RequestServiceApi.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

using enum RequestErrorCode;
using Requests = ScriptedLinkTest;

TEST_F(Requests, APostCarriesItsPayloadAndIdentityAndAGetNeither) {
    UpdatedGlobalDataRequest post({{{"a", "1"}}});
    post.identity = {"device", "SMS", "secret"};
    answerRequestsWith(R"({"invalidKeys":["a"]})");
    // 299 is the last status that still counts as a success; the other test has 304 and 503 fail.
    network->answerNext(299, "{}");
    const auto posted = service<RequestServiceApi>().sendRequest(post);
    const auto got = service<RequestServiceApi>().sendRequest(BootConfigRequest());
    settle();

    EXPECT_EQ(posted.value().invalidKeys, std::vector<std::string>{"a"});
    EXPECT_EQ(got.state(), PromiseState::resolved);
    const HttpRequest &first = network->requests.at(0), &second = network->requests.at(1);
    EXPECT_EQ(first.method + ' ' + first.url + ' ' + first.body,
              R"(POST https://server.test/api/gameData/updated {"shaHashes":{"a":"1"}})");
    EXPECT_EQ(first.headers.find("authorization"), "secret");
    EXPECT_EQ(second.method + second.body, "GET");
    EXPECT_FALSE(second.headers.find("authorization") || second.headers.find("Content-Type"));
}

// Whatever goes wrong, the caller gets the same type of exception, with a code and a message. A
// transport error wins even over status 200 with a readable body. The deep nesting and the 100 MiB
// of blanks must end as ordinary failures too, and not in a crash.
TEST_F(Requests, EveryFailureIsARequestException) {
    const struct {
        HttpResponse answer;
        RequestErrorCode code;
        std::string message;
    } cases[] = {
        {{.status = 200, .body = "{}", .error = "cut"}, UNKNOWN_ERROR, "UNKNOWN_ERROR"},
        {{.status = 503, .body = "{}"}, UNKNOWN_ERROR, "Unexpected HTTP status code 503"},
        {{.status = 304}, UNKNOWN_ERROR, "No response received: responseCode = 304"},
        {{.status = 200, .body = "null"}, UNKNOWN_ERROR, "UNKNOWN_ERROR"},
        {{.status = 200, .body = R"({"result":{"authCon)"}, UNKNOWN_ERROR, "UNKNOWN_ERROR"},
        {{.status = 200, .body = R"({"result":[]})"}, UNKNOWN_ERROR, "UNKNOWN_ERROR"},
        {{.status = 200, .body = R"({"result":)" + std::string(100'000, '[')}, UNKNOWN_ERROR, "UNKNOWN_ERROR"},
        {{.status = 200, .body = "{}" + std::string(100 << 20, ' ')}, UNKNOWN_ERROR, "UNKNOWN_ERROR"},
        {{.status = 200, .body = R"({"OOSCode":14,"result":{}})"}, UNKNOWN_ERROR, "Invalid oosCode TOO_LATE"},
        {{.status = 200, .body = R"({"OOSCode":"UNKNOWN","exception":{"errorCode":"MAINTENANCE_MODE"}})"},
         MAINTENANCE_MODE,
         "MAINTENANCE_MODE"},
    };
    for (const auto& each : cases) {
        // Cut to 60 characters, because one of the bodies is over a hundred million long.
        SCOPED_TRACE(each.answer.body.substr(0, 60));
        network->answers.push_back(each.answer);
        const auto result = service<RequestServiceApi>().sendRequest(BootConfigRequest());
        result.fail(*link, [] {});
        settle();
        const auto* const failure = failureAs<RequestException>(result.failure());
        // Ends the test here, since the next lines read through the pointer.
        ASSERT_TRUE(failure);
        EXPECT_EQ(failure->errorCode, each.code);
        // Only the beginning is compared, so a message may go on with details.
        EXPECT_THAT(failure->message(), testing::StartsWith(each.message));
    }
}

// Enumerations are written as numbers, here 6 for SMS, but are read by name as well. Null members
// are left out unless asked for, and unknown ones such as "more" are ignored. Missing members
// matter only with ERROR_ON_MISSING_MEMBERS. Unreadable text gives an empty result and no
// exception.
TEST(LocalJson, HasNumbersForEnumerationsAndGivesNothingForWhatItCannotRead) {
    using Json = JsonConvertExtension;
    const AuthCredentials credentials{SNID::SMS, {}, "t"};
    EXPECT_EQ(Json::Serialize(credentials), R"({"networkId":6,"token":"t"})");
    EXPECT_EQ(Json::Serialize(credentials, Json::INCLUDE_NULL_VALUES),
              R"({"networkId":6,"networkUserId":null,"token":"t"})");
    EXPECT_EQ(Json::Deserialize<AuthCredentials>(R"({"networkId":"SMS","token":"t","more":1})"), credentials);
    EXPECT_FALSE(Json::Deserialize<AuthCredentials>(R"({"more":1})", Json::ERROR_ON_MISSING_MEMBERS));
    for (const char* text : {"", "null", "{"}) EXPECT_FALSE(Json::Deserialize<AuthCredentials>(text)) << text;
}

}  // namespace
