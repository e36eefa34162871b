/*
 * Checks that described records survive the trip to JSON and back, which looser forms of text are
 * accepted, and how bad text is refused. The small types at the top carry descriptions that the
 * reader and the writer follow, and the fixture registers the variants before a test begins. Many
 * checks read a text, write the result and compare strings, so a wrong value, order or number
 * format shows up as different text. Where reading must fail, tryFromJson has to give something
 * false, while fromJson has to throw a JsonException that names the place.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>
#include <map>
#include <set>

#include "engine/base/OrderedMap.h"
#include "engine/data/Bytes.h"
#include "engine/data/Instant.h"
#include "engine/math/Color.h"
#include "engine/math/Quat.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"

using testing::HasSubstr;

namespace {

// The value 500 is far from its position in the list, so a number in a text has to be matched by
// value: 500 reads as wins, and the map key "0" reads as gold.
enum class ChestKind { gold, wins = 500 };
void describe(EnumDescription<ChestKind>& type) {
    type.value("gold", ChestKind::gold).value("_500Wins", ChestKind::wins);
}

// The values are bits: left is 1, right is 2 and both is 1 + 2 = 3. The description gives no name
// to both, so 3 has to be written as the two names it is made of.
enum class Sides : std::uint8_t { none, left, right, both };
void describe(EnumDescription<Sides>& type) {
    type.flags().value("None", Sides::none).value("Left", Sides::left).value("Right", Sides::right);
}

// Can be created itself, unlike Requirement, so a grant whose "type" is unknown can still be read
// as a plain Grant with its id.
struct Grant {
    virtual ~Grant() = default;
    std::string id;
    static void describe(TypeDescription<Grant>& type) { type.field("id", &Grant::id); }
};
struct CoinGrant : Grant {
    std::int64_t coins = 0;
    static void describe(TypeDescription<CoinGrant>& type) {
        type.variantOf<Grant>("CoinGrant").field("coins", &CoinGrant::coins);
    }
};
struct CueGrant : Grant {
    std::vector<int> cues;
    static void describe(TypeDescription<CueGrant>& type) {
        type.variantOf<Grant>("CueGrant").field("cues", &CueGrant::cues);
    }
};
// Abstract, so there is no plain object to fall back on when the "type" is unknown; reading has to
// fail instead.
struct Requirement {
    virtual ~Requirement() = default;
    virtual bool isMet() const = 0;
    static void describe(TypeDescription<Requirement>&) {}
};
struct LevelRequirement : Requirement {
    int level = 0;
    bool isMet() const override { return true; }
    // Gives two names for two uses: the full one appears in "$type" when type names are switched
    // on, the short one in "type" among the variants of Requirement.
    static void describe(TypeDescription<LevelRequirement>& type) {
        type.name("Club.LevelRequirement")
            .variantOf<Requirement>("LevelRequirement")
            .field("level", &LevelRequirement::level);
    }
};

struct Finish {
    std::string name = "plain";
    float shine = 0;
    static void describe(TypeDescription<Finish>& type) {
        type.field("name", &Finish::name).field("shine", &Finish::shine);
    }
};

struct Percent {  // stored from 0 to 1, shown as "50%"
    // The cast drops the fraction, so 0.255 would come out as "25%". The tests use 0.25, 0.5, 0.75
    // and 1, which a float holds exactly and which therefore come back unchanged.
    static std::string write(float share) { return std::to_string(static_cast<int>(share * 100)) + "%"; }
    static float read(const std::string& text) {
        if (!text.ends_with('%')) throw Exception("expected a percentage");
        // stof stops at the percent sign, so "50%" gives 50 and then 0.5.
        return std::stof(text) / 100;
    }
};

// Puts one field of each interesting sort side by side: optional, polymorphic, recursive, renamed,
// converted, hidden and computed. The order of the fields in describe is the order in which they
// are written, and the tests compare whole strings, so moving a line there changes the expected
// texts.
struct Chest {
    ChestKind kind = ChestKind::gold;
    std::optional<Finish> finish;
    std::vector<std::shared_ptr<Grant>> grants;
    OrderedMap<std::string, int> keys;
    std::shared_ptr<Chest> inner;
    float chance = 1;
    std::vector<float> shares;
    std::string secret = "kept";
    int sum = 0;

    // Runs after a record has been read. It adds to sum instead of setting it, so it relies on sum
    // still being 0 and on being called once; the inner chest must already have its own sum.
    void addUp() {
        for (const auto& [name, count] : keys) sum += count;
        if (inner) sum += 100 * inner->sum;
    }
    static void describe(TypeDescription<Chest>& type) {
        type.field("kind", &Chest::kind)
            .field("finish", &Chest::finish)
            .field("grants", &Chest::grants)
            .field("keys", &Chest::keys, jsonName("chest_keys"))
            .field("inner", &Chest::inner)
            .field("chance", &Chest::chance, convertedBy<Percent>)
            .field("shares", &Chest::shares, itemsConvertedBy<Percent>)
            .field("secret", &Chest::secret, notInJson)
            .field("sum", &Chest::sum, onlyWritten)
            .afterRead(&Chest::addUp);
    }
};

struct JsonTest : testing::Test {
    // Runs for each test, so the same types are registered again and again within one process;
    // that has to be harmless.
    JsonTest() { registerTypes<CoinGrant, CueGrant, LevelRequirement>(); }
};

TEST_F(JsonTest, ARecordWithEverythingComesBackAsItWas) {
    // Members stand in the order of the description, and empty optionals and pointers are left
    // out, as the writer does it. The keys zinc, brass and "" are deliberately unsorted, to show
    // that OrderedMap keeps the order of the text.
    const std::string text =
        R"({"kind":"_500Wins","finish":{"name":"\"Oak\" \\ Ünïcødé \n","shine":0.1},)"
        R"("grants":[{"type":"CoinGrant","id":"a","coins":9007199254740993},{"type":"CueGrant","id":"b","cues":[1,2]}],)"
        R"("chest_keys":{"zinc":1,"brass":2,"":3},)"
        R"("inner":{"kind":"gold","grants":[],"chest_keys":{"tin":5},"chance":"100%","shares":[],"sum":5},)"
        R"("chance":"50%","shares":["25%","75%"],"sum":506})";
    const auto chest = fromJson<Chest>(text);
    EXPECT_EQ(toJson(chest), text);
    // The cast succeeds only if "type" made a real CoinGrant and not just its base.
    const auto* const coins = dynamic_cast<const CoinGrant*>(chest.grants[0].get());
    ASSERT_TRUE(coins);
    // This is 2^53 + 1, which a double can't hold; a detour through floating point would give
    // 9007199254740992.
    EXPECT_EQ(coins->coins, 9007199254740993);
    // The keys give 1 + 2 + 3 = 6 and the inner chest gives 100 * 5. The "sum" members in the text
    // must be ignored: had they been read as starting values, the inner sum would be 10 and the
    // outer one 506 + 6 + 1000 = 1512.
    EXPECT_EQ(chest.sum, 506);  // the inner record was finished first
    EXPECT_EQ(chest.secret, "kept");
}

TEST_F(JsonTest, ReadsWhatPeersAndOldFilesWrite) {
    // The pairs cover names in another case, unknown members with nested content, numbers where
    // text is expected and the reverse, "type" after the members that depend on it, and a byte
    // order mark. The text 1.50 keeps its last zero when it becomes an id. In the escapes, d83c
    // with dfb1 makes the single character U+1F3B1, while the lone d83c turns into U+FFFD. The
    // number 1e-50 is too small for a float and becomes 0, the default of shine.
    const struct {
        const char *text, *same;  // both read as the same chest
    } cases[] = {
        {R"({"KIND": 500, "Unknown": {"a": [1, {"b": null}]}, "finish": null})", R"({"kind":"_500Wins"})"},
        {R"({"kind":"_500WINS","finish":{"name":5}})", R"({"kind":500,"finish":{"name":"5"}})"},
        {R"({"grants":[{"coins":5.0,"id":1.50,"type":"CoinGrant"}]})",
         R"({"grants":[{"type":"CoinGrant","coins":"5","id":"1.50"}]})"},
        {R"({"grants":[{"id":"x","type":"NewGrant"}]})", R"({"grants":[{"id":"x"}]})"},
        {R"({"finish":{"name":"\u00e9\ud83c\udfb1\ud83c","shine":1e-50}})", R"({"finish":{"name":"é🎱\ufffd"}})"},
        {"\xEF\xBB\xBF {} \r\n", "{}"},
    };
    // Both sides are written by the same writer, so only differences in what was read can show.
    for (const auto& [text, same] : cases) EXPECT_EQ(toJson(fromJson<Chest>(text)), toJson(fromJson<Chest>(same)));
}

// Reads and writes with the same settings, so the result is the form the writer prefers, whatever
// form came in.
template<class T>
std::string again(const std::string& text, const JsonSettings& settings = JsonSettings::standard) {
    return toJson(fromJson<T>(text, settings), settings);
}

TEST_F(JsonTest, ValuesOfEveryKindKeepTheirForm) {
    const float infinity = std::numeric_limits<float>::infinity();
    // Each float gets the shortest digits that read back as the same float, and whole ones keep
    // ".0" so that they don't turn into integers. JSON has no number for infinity, hence the
    // quoted words.
    EXPECT_EQ(toJson(std::vector{2.f, 0.1f, -0.f, 16777216.f, 1e-7f, 123.456f, 3.4028235e38f, infinity, -infinity}),
              R"([2.0,0.1,-0.0,16777216.0,1e-07,123.456,3.4028235e+38,"Infinity","-Infinity"])");
    // The smallest and the largest double, and the result of 0.1 + 0.2, which needs all 17 digits
    // to come back exactly.
    for (const std::string text : {
             R"([2.0,0.1,-0.0,5e-324,0.30000000000000004,1.7976931348623157e+308,"Infinity"])",
         }) {
        EXPECT_EQ(again<std::vector<double>>(text), text);
    }
    EXPECT_EQ(again<std::vector<std::int64_t>>("[-9223372036854775808,9223372036854775807]"),
              "[-9223372036854775808,9223372036854775807]");
    EXPECT_EQ(again<std::uint64_t>("18446744073709551615"), "18446744073709551615");
    EXPECT_EQ((again<std::map<int, bool>>(R"({"7":true,"-1":false})")), R"({"-1":false,"7":true})");
    // A key can also be an enum's number in quotes; it is written back by name.
    EXPECT_EQ((again<OrderedMap<ChestKind, int>>(R"({"_500Wins":1,"0":2})")), R"({"_500Wins":1,"gold":2})");
    // The second "b" is dropped and the rest sorted, both by the set itself.
    EXPECT_EQ(again<std::set<std::string>>(R"(["b","a","b"])"), R"(["a","b"])");
    EXPECT_EQ((again<std::tuple<int, std::string, std::pair<bool, float>>>(R"([1,"x",[true,0.5]])")),
              R"([1,"x",[true,0.5]])");
    // A list that is too short leaves the remaining items at zero.
    EXPECT_EQ((again<std::array<int, 3>>("[1,2]")), "[1,2,0]");
    // The items of a vector<bool> are packed bits without an address, so a reader can't simply
    // fill each one through a pointer.
    EXPECT_EQ(again<std::vector<bool>>("[true,false]"), "[true,false]");
    // Base64 of no, one, two and three bytes, which covers both lengths of padding and none; the
    // last one also needs the characters / and +.
    for (const std::string text : {R"("")", R"("AA==")", R"("AP8=")", R"("AP/+")"}) {
        EXPECT_EQ(again<Bytes>(text), text);
    }
    const std::string moment = R"("2024-03-05T14:07:09.045Z")";
    EXPECT_EQ(again<Instant>(moment), moment);
    // The hours run on past 24 instead of turning into a day.
    EXPECT_EQ(toJson(Duration::fromHours(25.5)), R"("25:30:00")");
    EXPECT_FALSE(tryFromJson<Instant>(R"("2024-13-05T14:07:09Z")"));
    EXPECT_EQ(again<Quat>(R"({"w":1,"x":0.5})"), R"({"x":0.5,"y":0.0,"z":0.0,"w":1.0})");
    EXPECT_EQ(again<Color>(R"("#FF0000")"), R"({"r":1.0,"g":0.0,"b":0.0,"a":1.0})");
    EXPECT_EQ(again<Sides>(R"("left, right")"), R"("Left, Right")");
    // No named flag covers the bit 4, so the number itself is kept.
    EXPECT_EQ(again<Sides>("4"), "4");
    // A null in a list has to be written, or the items after it would move; an empty field of a
    // record is simply left out.
    EXPECT_EQ(again<std::vector<std::optional<int>>>("[1,null]"), "[1,null]");
}

TEST_F(JsonTest, AnyValueKeepsWholeNumbersFloatsAndTextApart) {
    const std::string text = R"({"b":[5,5.0,"5",null,true,18446744073709551615],"a":{"":-1}})";
    const auto value = fromJson<JsonValue>(text);
    EXPECT_EQ(toJson(value), text);
    // as tells whether the value is of exactly that kind, whereas to, further down, converts the
    // text "5" into a number.
    EXPECT_TRUE(value["b"][0].as<std::int64_t>() && value["b"][1].as<double>() && value["b"][2].as<std::string>());
    // A missing member or index gives a null value that can be asked further, so a long path needs
    // no checks on the way.
    EXPECT_TRUE(value["c"][7]["d"].isNull());
    EXPECT_EQ(value["b"][2].to<int>(), 5);

    // RawJson keeps the very characters, including the odd spaces and the last zero of 1.50.
    const std::string raw = R"([{ "id" : 1.50,"x":[ ] },null])";
    EXPECT_EQ(again<std::vector<RawJson>>(raw), raw);
}

TEST_F(JsonTest, SettingsChangeWhatIsWrittenAndRefused) {
    const auto chest = fromJson<Chest>(R"({"kind":500,"grants":[{"type":"CueGrant"}]})");
    // The three settings show in the next line: 500 instead of the name, "finish":null, and a
    // grant without its "type".
    const std::string numbers = toJson(chest, {.enumsAsNames = false, .writeNulls = true, .families = false});
    EXPECT_THAT(numbers, HasSubstr(R"({"kind":500,"finish":null,"grants":[{"id":"","cues":[]}],"chest_keys":{})"));
    EXPECT_EQ(toJson(fromJson<JsonValue>(R"({"a":[],"b":[1,{"c":2}]})"), {.indent = 2}),
              "{\n  \"a\": [],\n  \"b\": [\n    1,\n    {\n      \"c\": 2\n    }\n  ]\n}");
    EXPECT_FALSE(tryFromJson<Finish>(R"({"nam":"x"})", {.failOnUnknownMembers = true}));

    // With families off there is no "type", so the object's class is carried by "$type", which is
    // written here because a LevelRequirement sits behind a pointer to Requirement.
    const JsonSettings typed{.typeNames = TypeNames::whenDifferent, .families = false};
    const std::string requirement = R"({"$type":"Club.LevelRequirement","level":3})";
    EXPECT_EQ(again<std::shared_ptr<Requirement>>(requirement, typed), requirement);
    EXPECT_FALSE(tryFromJson<std::shared_ptr<Requirement>>(R"({"$type":"System.Process","level":3})", typed));

    JsonSettings converting;
    // Applies to floats in general for these settings; the description of Finish mentions no
    // converter for shine.
    addConverter<float, Percent>(converting);
    EXPECT_EQ(again<Finish>(R"({"name":"x","shine":"50%"})", converting), R"({"name":"x","shine":"50%"})");
}

TEST_F(JsonTest, AFailureNamesThePlaceAndTheChoices) {
    // A message is made of the name of the source, the line, the path to the value and the
    // problem. Some cases check only the end of it. 9223372036854775808 is 2^63, one more than an
    // int64 holds, and 1e39 is above the largest float, about 3.4e38. Of the broken characters, C3
    // lacks its second byte, and ED A0 80 encodes half of a surrogate pair, which UTF-8 forbids.
    const struct {
        const char *text, *message;
    } cases[] = {
        {"{\"inner\": {\n \"kind\": \"silver\"}}",
         "shop.json:2: inner.kind: there is no value \"silver\"; there are: gold _500Wins"},
        {R"({"grants":[{"type":"CueGrant","cues":[1,"x"]}]})",
         "shop.json:1: grants[0].cues[1]: expected a number, found \"x\""},
        {R"({"grants":[{"coins":9223372036854775808,"type":"CoinGrant"}]})",
         "grants[0].coins: 9223372036854775808 doesn't fit"},
        {R"({"grants":[{"type":"CueGrant","cues":[2.5]}]})", "cues[0]: expected a whole number, found 2.5"},
        {R"({"chance":"half"})", "shop.json:1: chance: expected a percentage"},
        {R"({"finish":7})", "finish: expected an object, found 7"},
        {R"({"finish":{"shine":1e39}})", "finish.shine: 1e39 is too large"},
        {"{\"finish\":{\"name\":\"a\xC3(\"}}", "finish.name: a broken character"},
        {"{\"finish\":{\"name\":\"\xED\xA0\x80\"}}", "finish.name: a broken character"},
        {R"({"kind":"gold"} x)", "the text should end here, but there is x"},
        {"", "there is no text"},
    };
    for (const auto& [text, message] : cases) {
        try {
            fromJson<Chest>(text, JsonSettings::standard, "shop.json");
            ADD_FAILURE() << text << " was read";
        } catch (const JsonException& problem) {
            EXPECT_THAT(problem.message(), HasSubstr(message));
        }
    }
    // Without a name for the source the message says "JSON". The whole message is compared here,
    // so the list of choices must hold just the registered variants of Requirement.
    try {
        fromJson<std::vector<std::shared_ptr<Requirement>>>(R"([{"type":"Other"}])");
        ADD_FAILURE();
    } catch (const JsonException& problem) {
        EXPECT_EQ(problem.message(), "JSON:1: [0]: there is no \"type\" \"Other\"; there are: LevelRequirement");
    }
}

TEST_F(JsonTest, BrokenTextFailsCleanly) {
    for (const char* text : {"01",      "-",           "+1",     ".5",   "1.",  "1e",      "--1",      "0x10",
                             "1 2",     "nul",         "[1,]",   "[1",   "{,}", "{\"a\"}", "{\"a\":}", "{a:1}",
                             "\"\\x\"", "\"\\u12g4\"", "\"\n\"", "\"\\", "tru", "]",       "inf",      "nan"}) {
        EXPECT_FALSE(tryFromJson<JsonValue>(text)) << text;
        // RawJson only passes the text on, yet it has to refuse the same broken texts as the
        // others.
        EXPECT_FALSE(tryFromJson<RawJson>(text)) << text;
        EXPECT_FALSE(tryFromJson<double>(text)) << text;
    }
    // Each beginning of a good text, in memory that ends where the text ends
    const std::string whole =
        R"({"kind":"gold","finish":{"name":"\u00e9 é"},"grants":[{"type":"CueGrant","cues":[1]}]})";
    // The outer brace closes with the last character, so every shorter part is incomplete. At
    // length 0 the view may even have a null pointer.
    for (std::size_t length = 0; length < whole.size(); ++length) {
        const std::vector<char> part(whole.begin(), whole.begin() + length);
        EXPECT_FALSE(tryFromJson<Chest>(std::string_view(part.data(), length))) << length;
    }
    // A reader that calls itself for each level would run out of stack here, so there must be a
    // limit on depth. The second check goes through an unknown member, because skipping a value
    // needs the same limit.
    const std::string deep(1000000, '[');
    EXPECT_FALSE(tryFromJson<JsonValue>(deep));
    EXPECT_FALSE(tryFromJson<Chest>("{\"x\":" + deep));
    const auto ring = std::make_shared<Chest>();
    ring->inner = ring;
    EXPECT_THROW(toJson(ring), Exception);
    // The chest owns itself through inner, so without this it would never be freed.
    ring->inner.reset();
}

}  // namespace

namespace {

struct Parcel {
    static void describe(TypeDescription<Parcel>& type) { type.field("weight", &Parcel::weight); }
    virtual ~Parcel() = default;
    int weight = 1;
};
// Has no description of its own but inherits the static describe of Parcel, so nothing except its
// runtime type tells it apart.
struct ForgottenParcel : Parcel {};

}  // namespace

// Writing such an object as a Parcel would silently lose what the variant adds, so it has to
// throw, both behind a pointer and as a plain reference. A real Parcel needs no registration.
TEST(Json, AVariantThatNobodyRegisteredIsNotWrittenAsItsBase) {
    const std::shared_ptr<Parcel> parcel = std::make_shared<ForgottenParcel>();
    EXPECT_THROW(toJson(parcel), Exception);
    EXPECT_THROW(toJson(*parcel), Exception);
    EXPECT_EQ(toJson(std::make_shared<Parcel>()), R"({"weight":1})");
}
