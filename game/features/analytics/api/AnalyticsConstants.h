// The words of analytics: names of events, keys of parameters, and the texts that they carry. Reports on the other side
// rely on every letter.
#pragma once

// clang-format off
namespace AnalyticsConstants {

using Word = const char*;

// Each constant is a pointer to a literal, so == between two Words compares addresses and not
// letters. Turn one side into a std::string before comparing. Handed to an AnalyticsValue, a Word
// is kept as a std::string, not as a bool or a number.
struct GameMode {
    // One declaration covers the whole list, which works because Word is an alias for a pointer
    // type. Written out as const char* A = "a", B = "b", the star would belong to A alone and B
    // would be a plain char. New entries go in with commas before the one closing semicolon. Note
    // that TOURNAMENTS is plural as a name while its text is the singular "tournament".
    static constexpr Word
        BATTLE = "battle", FTUE = "ftue", TUTORIAL = "tutorial", H2H = "h2h", TOURNAMENTS = "tournament";
};

// The text of an event is also part of the key under which the client settings remember an event
// that is sent only once. For FIRST_PURCHASE, getClientSettingsEventName gives
// "AnalyticsEvent-first-purchase". Changing the text of such an event changes that key as well, so
// a mark stored under the old key is no longer found.
struct Event {
    // A text cannot be derived from its name. MOTD is "message-of-the-day", APPS_FLYER_TRACK is
    // "appsflyer-track" with no hyphen inside the first word, and the two H2H_CHALLENGE events
    // join their words with underscores instead of hyphens. VIEW_STORE_ITEM, VIEW_STORE_ITEM_1 and
    // VIEW_STORE_ITEM_X are three separate events, and so are a plain form and its _D1 form, such
    // as "purchase-flow" and "purchase-flow-d1".
    static constexpr Word
        FTUE_STEP_START = "ftue-step-start", FTUE_STEP_COMPLETE = "ftue-step-complete", FTUE_COMPLETE = "ftue-complete",
        DLC = "dlc", DLC_FAILURE = "dlc-failure", LOGIN = "login", FIRST_FACEBOOK_LOGIN = "first-facebook-login",
        EXTERNAL_ID_UPDATED = "external-id-updated", FACEBOOK_RECEIVE_GIFT = "facebook-receive-gift",
        GIFT_INTERACTION = "gift-interaction", SEND_CHAT = "send-chat", RECEIVE_CHAT = "receive-chat",
        EQUIP_ITEM = "equip-item", VIEW_STORE_ITEM = "view-store-item", ENTER_MENU = "enter-menu",
        CHANGE_SETTINGS = "change-settings", PURCHASE_CONFIRM_ASK = "purchase-confirm-ask",
        PURCHASE_CONFIRM = "purchase-confirm", PURCHASE_CONFIRM_FAIL = "purchase-confirm-fail",
        FIRST_PURCHASE = "first-purchase", REAL_MONEY_PURCHASE = "real-money-purchase", SOCIAL_FLOW = "social-flow",
        RATE_PROMPT_SHOW = "rate-prompt-show", RATE_PROMPT_RESPONSE = "rate-prompt-response",
        SHOW_LOGIN_SCREEN = "show-login-screen", CLICK_INVITE_FRIENDS = "click-invite-friends",
        INVITE_FLOW = "invite-flow", FORFEIT = "forfeit", START_H2H = "start-h2h",
        START_H2H_CANCELLED = "start-h2h-cancelled", START_H2H_FAILED = "start-h2h-failed",
        H2H_MATCHMAKING_START = "h2h-matchmaking-start", H2H_MATCHMAKING_CANCELLED = "h2h-matchmaking-cancelled",
        H2H_MATCHMAKING_FAILED = "h2h-matchmaking-failed", H2H_MATCHMAKING_SUCCESS = "h2h-matchmaking-success",
        FRIEND_MATCH_REJECTED = "friend-match-rejected", REMATCH = "rematch", EXIT_H2H = "exit-h2h",
        CURRENCY_FLOW = "currency-flow", NEW_USER = "new-user", FIRST_LOGIN_TODAY = "first-login-today",
        SHUTTING_DOWN = "shutting-down", MOTD = "message-of-the-day", PAUSED = "paused", RESUMED = "resumed",
        SCREEN_START = "screen-start", MATCH_RESULT_REWARDS = "match-result-rewards", VIDEO_REWARD = "video-reward",
        PURCHASE_FLOW = "purchase-flow", PURCHASE_IAP_ITEM = "purchase-iap-item",
        PURCHASE_IAP_USD_A = "purchase-iap-usd-a", PURCHASE_IAP_USD_B = "purchase-iap-usd-b",
        PURCHASE_IAP_USD_C = "purchase-iap-usd-c", ADJUST_REVENUE = "adjust-revenue",
        ADJUST_TRACKING_FAILURE = "adjust-tracking-failure", ADJUST_TRACK = "adjust-track",
        APPS_FLYER_REVENUE = "appsflyer-revenue", APPS_FLYER_TRACKING_FAILURE = "appsflyer-tracking-failure",
        APPS_FLYER_TRACK = "appsflyer-track", STORE_FULFILL = "store-fulfill", FIREBASE_REVENUE = "firebase-revenue",
        FIREBASE_TRACKING_FAILURE = "firebase-tracking-failure", H2H_CHALLENGE_INITAITED = "h2h_challenge_initiated",
        H2H_CHALLENGE_RECEIVED = "h2h_challenge_received", IOS_ATT = "ios-att", LOAD_TIMES = "load-times",
        AD_IMPRESSION_REVENUE = "ad-impression-revenue", TOURNAMENT = "tournament",
        VIEW_STORE_ITEM_1 = "view-store-item-1", BATTLE_RESULTS = "battle-results", RESTART_BATTLE = "restart-battle",
        START_BATTLE = "start-battle", STAGE_RESULTS = "stage-results", LEAVE_BATTLE = "leave-battle",
        BATTLE_SELECT_ENTER = "battle-select-enter", PLAYED_H2H = "played-h2h",
        H2H_TOUR_SELECT_ENTER = "h2h-tour-select-enter", H2H_TOUR_SELECT_LEAVE = "h2h-tour-select-leave", SHOT = "shot",
        SHOT_TIMER_EXPIRED = "shot-timer-expired", TUTORIAL_ENTER = "tutorial-enter", TUTORIAL_LEAVE = "tutorial-leave",
        PURCHASE_CONFIRM_ASK_D1 = "purchase-confirm-ask-d1", SPENT_PREMIUM_CURRENCY_D1 = "spent-premium-currency-d1",
        ENTERED_H2H_X_D1 = "entered-h2h-x-d1", ENTERED_H2H_X = "entered-h2h-x", ENTERED_BATTLE_X = "entered-battle-x",
        ENTERED_TOURNAMENTS_X = "entered-tournaments-x", ENTERED_TOURNAMENTS_X_D1 = "entered-tournaments-x-d1",
        PURCHASE_FLOW_D1 = "purchase-flow-d1", COLLECT_MISSION = "collect-mission",
        COLLECT_MISSION_D1 = "collect-mission-d1", CLAIM_BAG_REWARDS_X = "claim-bag-rewards-x",
        VIEW_STORE_ITEM_X = "view-store-item-x", AWARD_BAG = "award-bag";
};

// An event holds its parameters in a map where addIfMissing keeps the first value of a key. Two
// constants with equal text would share one entry, and the second value would be dropped without
// notice. Compare a new text with this list and with the pool list that inherits it.
struct Parameter {
    // Upper and lower case make different keys: TIME is "TIME" and MP_TIME is "time", and one
    // event can carry both. Some texts also differ from their names. CLICK_FACEBOOK is "CLICK_FB",
    // DIFFICULTY is "EVENT_DIFFICULTY", and IMAGE, SLOT, GIFT_TYPE, GIFT_AMOUNT and FRIENDS_COUNT
    // have texts in lower case. Use the constant and do not type the key by hand, since a typed
    // "DIFFICULTY" would make a new key beside the intended one.
    static constexpr Word
        CLIENT_APP_VERSION = "CLIENT_APP_VERSION", IS_CLIENT = "IS_CLIENT", IS_NEW_USER = "IS_NEW_USER",
        REWARD_TYPE = "REWARD_TYPE", REWARD_ITEM = "REWARD_ITEM", REWARD_AMOUNT = "REWARD_AMOUNT",
        LOCATION = "LOCATION", LOCATION_OPENED = "LOCATION_OPENED", PURCHASE_LOCATION = "PURCHASE_LOCATION",
        SCORE = "SCORE", TARGET_SCORE = "TARGET_SCORE", FPS_AVG = "FPS_AVG", AVG_FRAMETIME_MS = "AVG_FRAMETIME_MS",
        MAX_FRAMETIME_MS = "MAX_FRAMETIME_MS", NUM_HITCHES = "NUM_HITCHES", HITCH_THRESHOLD = "HITCH_THRESHOLD",
        POWER = "POWER", OPPONENT_ID = "OPPONENT_ID", TROPHIES_EARNED = "TROPHIES_EARNED",
        USER_TROPHIES = "USER_TROPHIES", OPPONENT_TROPHIES = "OPPONENT_TROPHIES", OPPONENT_ELO = "OPPONENT_ELO",
        IN_FTUE_BOT_MATCH = "IN_FTUE_BOT_MATCH", MAX_TROPHIES = "MAX_TROPHIES", COINS_OUT = "COINS_OUT",
        COINS_IN = "COINS_IN", COINS_NET = "COINS_NET", COINS_NET_PERCENTAGE = "COINS_NET_PERCENTAGE",
        TOTAL_COINS = "TOTAL_COINS", TICKETS_OUT = "TICKETS_OUT", TICKETS_IN = "TICKETS_IN", REAL_MONEY = "REAL_MONEY",
        REWARD_PREMIUM = "REWARD_PREMIUM", REWARD_VIRTUAL = "REWARD_VIRTUAL", MATCH_RESULTS = "MATCH_RESULTS",
        TOTAL_PLAY_TIME = "TOTAL_PLAY_TIME", TOTAL_EVENT_TIME = "TOTAL_EVENT_TIME",
        PLAYER_TIMED_OUT = "PLAYER_TIMED_OUT", TURNS_TAKEN = "TURNS_TAKEN", OPPONENT_TYPE = "OPPONENT_TYPE",
        MATCH_STATUS = "MATCH_STATUS", COST_VC = "COST_VC", PLAY_NUMBER = "PLAY_NUMBER", REPLAYS_LEFT = "REPLAYS_LEFT",
        HOW = "HOW", WHAT = "WHAT", MODE = "MODE", RATING = "RATING", CLICK_GUEST = "CLICK_GUEST",
        CLICK_FACEBOOK = "CLICK_FB", CLICK_APPLE = "CLICK_APPLE", CLICK_GOOGLE = "CLICK_GOOGLE",
        CLICK_RECOVERY_CODE = "CLICK_RECOVERY_CODE", CLICK_PHONE_NUMBER = "CLICK_PHONE_NUMBER", EVENT = "EVENT",
        TYPE = "TYPE", SOURCE = "SOURCE", PRICE = "PRICE", USD = "USD", USD_PRICE = "USD_PRICE",
        LOCAL_PRICE = "LOCAL_PRICE", LOCAL_PRICEVALUE = "LOCAL_PRICEVALUE", STORE_BUNDLE_ID = "STORE_BUNDLE_ID",
        CURRENCY = "CURRENCY", LOCAL_CURRENCY = "LOCAL_CURRENCY", TROPHIES = "TROPHIES", WALLET_PC = "WALLET_PC",
        WALLET_VC = "WALLET_VC", PLAYER_DIVISION = "PLAYER_DIVISION", PLAYER_DIVISION_NAME = "PLAYER_DIVISION_NAME",
        PLAYER_MAXDIVISION = "PLAYER_MAXDIVISION", PLAYER_MAXDIVISION_NAME = "PLAYER_MAXDIVISION_NAME",
        LOGIN_SOURCE = "LOGIN_SOURCE", LAST_LOGIN = "LAST_LOGIN", BUILD_VERSION = "BUILD_VERSION",
        BUNDLE_NAME = "BUNDLE_NAME", VIRTUAL_CURRENCY = "VIRTUAL_CURRENCY", PREMIUM_CURRENCY = "PREMIUM_CURRENCY",
        REWARD_SEASON_POINTS = "REWARD_SEASON_POINTS", TIME = "TIME", MENU = "MENU", MATCH_ID = "MATCH_ID",
        RANK = "RANK", NUM_PLAYERS = "NUM_PLAYERS", RESULT = "RESULT", ITEM_NAME = "ITEM_NAME", ITEM_TYPE = "ITEM_TYPE",
        ITEM_COST = "ITEM_COST", CURRENCY_TYPE = "CURRENCY_TYPE", ITEM_ID = "ITEM_ID", SETTING = "SETTING",
        ACTION = "ACTION", CONTEXT = "CONTEXT", ERROR_CODE = "ERROR_CODE", TIME_REMAINING = "TIME_REMAINING",
        TIME_LIMIT = "TIME_LIMIT", DIFFICULTY = "EVENT_DIFFICULTY", TRANSACTION_ID = "TRANSACTION_ID",
        PLAYER_SCORE = "PLAYER_SCORE", TIEBREAKER_SCORE = "TIEBREAKER_SCORE", FLOW_DIRECTION = "FLOW_DIRECTION",
        ITEM_COUNT = "ITEM_COUNT", CURRENCY_SHORTFALL = "CURRENCY_SHORTFALL", ENTRY_FEE = "ENTRY_FEE",
        ENTRY_CURRENCY = "ENTRY_CURRENCY", DATE_JOINED = "DATE_JOINED", ELIMINATED = "ELIMINATED",
        CURRENT_STAGE = "CURRENT_STAGE", TOTAL_STAGES = "TOTAL_STAGES", STAGE = "STAGE", TOUR_LEVEL = "TOUR_LEVEL",
        NUM_ITEMS = "NUM_ITEMS", NUM_BYTES = "NUM_BYTES", BAG_TYPE = "BAG_TYPE", IMAGE = "image", SLOT = "slot",
        DISPLAY_TIME = "DISPLAY_TIME", MESSAGE_TYPE = "MESSAGE_TIME", MESSAGE_BODY = "MESSAGE_BODY",
        MESSAGE_HEADER = "MESSAGE_HEADER", MESSAGE_ID = "MESSAGE_ID", MESSAGE = "MESSAGE", SENDER = "SENDER",
        RECIPIENT = "RECIPIENT", EXTERNAL_ID = "EXTERNAL_ID", UID = "UID", SESSION_ID = "SESSION_ID",
        PLAYER_NAME = "PLAYER_NAME", PLAYER_DEVICE_NAME = "PLAYER_DEVICE_NAME",
        PLAYER_DEVICE_MODEL = "PLAYER_DEVICE_MODEL", PLAYER_DEVICE_TYPE = "PLAYER_DEVICE_TYPE", PLATFORM = "PLATFORM",
        LEVEL = "LEVEL", LEVEL_NUMBER = "LEVEL_NUMBER", DIVISION = "DIVISION", DIVISION_ID = "DIVISION_ID",
        TOTAL_H2H_WINS = "TOTAL_H2H_WINS", TOTAL_H2H_LOSSES = "TOTAL_H2H_LOSSES",
        TOTAL_H2H_TROPHIES = "TOTAL_H2H_TROPHIES", TOTAL_H2H_TOURS_ATTEMPTED = "TOTAL_H2H_TOURS_ATTEMPTED",
        TOTAL_H2H_TOURS_COMPLETED = "TOTAL_H2H_TOURS_COMPLETED",
        TOTAL_BATTLE_FINAL_ROUNDS_REACHED = "TOTAL_BATTLE_FINAL_ROUNDS_REACHED", IS_FREE = "IS_FREE", SCREEN = "SCREEN",
        VIDEO_WATCHED = "VIDEO_WATCHED", AUTHORIZATION_STATUS = "AUTHORIZATION_STATUS", REASON = "REASON",
        LANGUAGE_SELECTED = "LANGUAGE_SELECTED", STEP = "STEP", REVENUE = "REVENUE", SENT_BY = "SENT_BY",
        SENT_TO = "SENT_TO", SEND_PLATFORM = "SEND_PLATFORM", FRIEND = "FRIEND", GUEST_PRESENCE = "GUEST_PRESENCE",
        HOST_DIVISION_ID = "HOST_DIVISION_ID", GUEST_DIVISION_ID = "GUEST_DIVISION_ID", USER_LOBBY_ID = "USER_LOBBY_ID",
        GIFT_TYPE = "gift-type", GIFT_AMOUNT = "gift-amount", FRIENDS_COUNT = "friends-count",
        EVENT_NAME = "EVENT_NAME", STAGE_NUMBER = "STAGE_NUMBER", BATTLE_NAME = "BATTLE_NAME",
        TOURNAMENT_ID = "TOURNAMENT_ID", TOURNAMENT_INSTANCE_ID = "TOURNAMENT_INSTANCE_ID",
        DIFFICULTY_NUM = "DIFFICULTY_NUM", SHOT_NUM = "SHOT_NUM", SHOTS_REMAINING = "SHOTS_REMAINING",
        MAX_SHOTS = "MAX_SHOTS", USER_SHOTS = "USER_SHOTS", OPPONENT_SHOTS = "OPPONENT_SHOTS",
        MATCH_SESSION_END_REASON = "MATCH_SESSION_END_REASON", COUNT = "COUNT", ROUND = "ROUND", LAYOUT = "LAYOUT",
        TOTAL_ROUNDS = "TOTAL_ROUNDS", BATTLE_STAGE_TYPE = "BATTLE_STAGE_TYPE", MAX_LEVEL_NUMBER = "MAX_LEVEL_NUMBER",
        MAX_CHALLENGE_NUMBER = "MAX_CHALLENGE_NUMBER", TOTAL_LEVELS_COMPLETE = "TOTAL_LEVELS_COMPLETE",
        TOTAL_LEVELS_UNLOCKED = "TOTAL_LEVELS_UNLOCKED", TOTAL_LEVELS_ATTEMPTED = "TOTAL_LEVELS_ATTEMPTED",
        TOTAL_CHALLENGES_COMPLETE = "TOTAL_CHALLENGES_COMPLETE",
        TOTAL_CHALLENGES_ATTEMPTED = "TOTAL_CHALLENGES_ATTEMPTED",
        TOTAL_CHALLENGE_ATTEMPTS = "TOTAL_CHALLENGE_ATTEMPTS", TOTAL_CHALLENGES_UNLOCKED = "TOTAL_CHALLENGES_UNLOCKED",
        TOTAL_LEVEL_CHALLENGE_ATTEMPTS = "TOTAL_LEVEL_CHALLENGE_ATTEMPTS",
        TOTAL_LEVEL_CHALLENGES_COMPLETED = "TOTAL_LEVEL_CHALLENGES_COMPLETED",
        TOTAL_LEVEL_CHALLENGES = "TOTAL_LEVEL_CHALLENGES", CHALLENGE = "CHALLENGE",
        NUM_CHALLENGES_THIS_LEVEL = "NUM_CHALLENGES_THIS_LEVEL", USER_SCORE = "USER_SCORE",
        OPPONENT_SCORE = "OPPONENT_SCORE", TOUR_ID = "TOUR_ID", STARS = "STARS", LONGEST_STREAK = "LONGEST_STREAK",
        CHALLENGE_TIER = "CHALLENGE_TIER", TIMES_CHALLENGE_ATTEMPTED = "TIMES_CHALLENGE_ATTEMPTED",
        TIMES_CHALLENGE_COMPLETED = "TIMES_CHALLENGE_COMPLETED", MISSION_ID = "MISSION_ID", LAYOUT_ID = "LAYOUT_ID",
        CHALLENGE_NUMBER = "CHALLENGE_NUMBER", MP_DISTINCTID = "MP_DISTINCTID", MP_TIME = "time";
};

// Some texts equal keys in Parameter, among them WALLET_PC, TOTAL_H2H_WINS and LANGUAGE_SELECTED.
// Within one dictionary both constants name the same entry, so only one of the two values can
// stand there.
struct UserValue {
    // Names that look alike can still be separate keys: TOTAL_TROPHIES here is not
    // TOTAL_H2H_TROPHIES in Parameter, and DIVISION_MAX here is not PLAYER_MAXDIVISION there.
    static constexpr Word
        TOTAL_LOGINS = "TOTAL_LOGINS", WALLET_PC = "WALLET_PC", WALLET_VC = "WALLET_VC",
        FACEBOOK_NAME = "FACEBOOK_NAME", DIVISION_CURRENT = "DIVISION_CURRENT", DIVISION_MAX = "DIVISION_MAX",
        TOTAL_BATTLES_ENTERED = "TOTAL_BATTLES_ENTERED", TOTAL_BATTLES_COMPLETE = "TOTAL_BATTLES_COMPLETE",
        TOTAL_H2H_WINS = "TOTAL_H2H_WINS", TOTAL_H2H_LOSSES = "TOTAL_H2H_LOSSES", TOTAL_TROPHIES = "TOTAL_TROPHIES",
        TOTAL_BATTLES_WON = "TOTAL_BATTLES_WON", TOTAL_BATTLES_STAGE_3 = "TOTAL_BATTLES_STAGE_3",
        TOTAL_CHALLENGES_PLAYED = "TOTAL_CHALLENGES_PLAYED", H2H_CHALLENGE_ENTERED = "H2H_CHALLENGE_ENTERED",
        TOURNAMENT_TOP10 = "TOURNAMENT_TOP10", TOURNAMENT_WINS = "TOURNAMENT_WINS", FRIEND_COUNT = "FRIEND_COUNT",
        FRIEND_CODE = "FRIEND_CODE", GUILD_ID = "GUILD_ID", LANGUAGE_SELECTED = "LANGUAGE_SELECTED";
};

// Nothing in the types ties a value to its key. Constants of Value and of Parameter are both plain
// Words, so the compiler accepts them in swapped places. CURRENCY exists in both groups, as the
// key "CURRENCY" and as the value "currency", and only the group's name tells them apart.
struct Value {
    // TRUE_VALUE and FALSE_VALUE match what AnalyticsEvent::boolToString returns, but a real bool
    // in an AnalyticsValue is written as "True" or "False", so the two ways give different texts.
    // NULL_VALUE and NONE are ordinary texts and do get reported; to leave a key out, pass an
    // absent AnalyticsValue. COMPLETE and COMPLETED are two distinct values, and GUILD is in
    // capitals, unlike its neighbours.
    static constexpr Word
        FACEBOOK = "facebook", APPLE = "apple", BOOT = "boot", FB_INCENTIVE = "fb-incentive",
        MENU_SETTINGS = "settings", CHANGE_PROFILE_IMAGE = "change-profile-image", LEADERBOARDS = "leaderboards",
        JOIN = "join", CREATE = "create", CHAT = "chat", GUILD = "GUILD", MAIN = "main", HISTORY = "history",
        TOASTER = "toaster", PROFILE_MODAL = "profile_modal", LEAGUE = "league", TRUE_VALUE = "true",
        FALSE_VALUE = "false", CURRENCY = "currency", H2H_MATCH = "h2h-match", MATCH_RESULTS = "match-results",
        UNKNOWN = "unknown", SUCCESS = "success", FAILURE = "failure", START = "start", END = "end",
        MYSTERY_BOX_SPEEDUP = "mystery-box-speedup", MAIN_MENU = "main-menu", SPEEDUP = "speedup",
        FREE_BAG = "free-bag", MYSTERY_BOX = "mystery-box", CHALLENGE_REPLAY = "challenges-replay",
        CHALLENGE_REWIND = "challenges-rewind", PREMIUM = "premium", VIRTUAL = "virtual", TICKETS = "tickets",
        STORE = "store", NEWS = "news", ENTRY_FEES = "entry-fees", ALL = "all", CHAT_TYPE_HUMAN_TEXT = "human-text",
        CHAT_TYPE_CANNED_TEXT = "pre-canned", CHAT_TYPE_EMOJI = "emoji", WON = "won", LOST = "lost", TIED = "tied",
        ELIMINATED = "eliminated", ADVANCED = "advanced", COMPLETED = "completed", COMPLETE = "complete",
        ABANDON = "abandon", FORFEIT = "forfeit", NONE = "none", NULL_VALUE = "null", ACCEPT = "accept",
        DISMISS = "dismiss", VIDEO_REWARD = "video-reward", FREE = "free", ERROR = "error", INFO = "info",
        MOTD = "motd", ACCEPT_AND_SEND = "accept-and-send", SEND_AND_REQUEST = "send-and-request",
        TOURNAMENT = "tournament", TOURNAMENT_SCORE_POSTED = "tournament_score_posted";
};

// The pool namespace has its own Screen that inherits this one, so a text added here appears under
// both names.
struct Screen {
    // Words are joined by underscores here, as in "main_store", while the value STORE is just
    // "store".
    static constexpr Word
        MAIN_STORE = "main_store", LOSER_OFFER = "loser_offer", FIRST_TIME_OFFER = "first_time_offer",
        INTERSTITIAL = "interstitial";
};

struct InviteSendType {
    // Both texts are bare words without a hint of invites, so a report can place them only by the
    // key they are sent with.
    static constexpr Word
        INTERNAL = "internal", EXTERNAL = "external";
};

struct InviteSource {
    // The text has a hyphen where the name has an underscore, so the name cannot stand in for it.
    static constexpr Word
        FRIEND_INVITE = "friend-invite";
};

struct OpponentType {
    // Plain words in lower case, while the key OPPONENT_TYPE is in capitals.
    static constexpr Word
        BOT = "bot", HUMAN = "human";
};

struct MatchStatus {
    // The same text "unknown" also stands in Value and in MatchEndReason. In a report only the key
    // shows which of them was meant.
    static constexpr Word
        UNKNOWN = "unknown";
};

// WON, LOST, FORFEIT, ELIMINATED and UNKNOWN repeat texts from Value as literals of their own. A
// change in one group does not reach the other, so texts that must stay equal have to be edited in
// both.
struct MatchEndReason {
    // The prefix "opponent-" is all that separates the other side's forfeit from the plain one:
    // "opponent-forfeit" against "forfeit".
    static constexpr Word
        OPPONENT_FORFEIT = "opponent-forfeit", FORFEIT = "forfeit", LOST = "lost", WON = "won",
        ELIMINATED = "eliminated", PLACED = "placed", UNKNOWN = "unknown";
};

struct ResultStringValues {
    // "done" is a different text from "complete" and "completed" in Value, so they are not
    // interchangeable in a report.
    static constexpr Word
        DONE = "done";
};

}  // namespace AnalyticsConstants

// With the words of pool.
namespace GameAnalyticsConstants {

using AnalyticsConstants::Word;

// Inheritance makes the general words reachable through the pool name: GameMode::BATTLE in this
// namespace is the "battle" of the base. The members are static, so no object is needed. A member
// declared here with a name that the base already has would hide the base's one, and the code
// would still compile while reporting another text.
struct GameMode : AnalyticsConstants::GameMode {
    // TOURNAMENT carries the same text as the inherited TOURNAMENTS, so a report cannot show which
    // name was used. CHECKPOINT_CHALLENGE is reported as "side-event", and the H2H_ names lose
    // their prefix, as in "fastbreak". TEST_SIMULTANEOUSH_H2H is the one entry here whose text has
    // underscores.
    static constexpr Word
        CAMPAIGN_CHALLENGE = "campaign-challenge", H2H_FASTBREAK = "fastbreak", H2H_EIGHTBALL = "eightball",
        H2H_NINEBALL = "nineball", TEST_POOL = "test-pool", LUCKY_SHOT = "lucky-shot", CORVANE_SHOT = "corvane-shot",
        TEST_SIMULTANEOUSH_H2H = "test_simultaneous_h2h", TOURNAMENT = "tournament",
        CHECKPOINT_CHALLENGE = "side-event", GRANDPRIX = "grandprix", CLUB = "club";
};

// AnalyticsName is the short name for this group, and through the base it also reaches the general
// events: AnalyticsName::LOGIN is "login".
struct Event : AnalyticsConstants::Event {
    // SIDE_EVENT has the text "side-event", which is also that of CHECKPOINT_CHALLENGE in
    // GameMode. FEATURED_OFFERS and TOURNAMENT_RESULTS have underscores in their texts, unlike the
    // hyphenated entries around them, so copy the exact letters when looking one up in a report.
    static constexpr Word
        SELECT_NON_DEFAULT_CUE_BALL = "select-non-default-cue-ball",
        SELECT_NON_DEFAULT_CUE_BALL_D1 = "select-non-default-cue-ball-d1", CONSUME_BALL = "consume-ball",
        ACQUIRE_BALL = "acquire-ball", PURCHASE_TABLE_PART = "purchase-table-part",
        TABLE_BONUS_AWARDED = "table-bonus-awarded", SPEND_CUE_SHARDS = "spend-cue-shards",
        SPEND_CUE_SHARDS_D1 = "spend-cue-shards-d1", ENTERED_8BALL_X = "entered-8ball-x",
        ENTERED_FASTBREAK_X = "entered-fastbreak-x", ENTERED_SOLO_X = "entered-solo-x", SIDE_EVENT = "side-event",
        FEATURED_OFFERS = "featured_offers", TOURNAMENT_RESULTS = "tournament_results";
};

// One identifier can have another text in each group. CHECKPOINT_CHALLENGE is "SIDE_EVENT" as a
// key here, "side-event" as a mode and "side_event" as a value. Taking it from the wrong group
// compiles and reports the wrong spelling, so check the group and not just the member.
struct Parameter : AnalyticsConstants::Parameter {
    // A C++ name cannot begin with a digit, so the key "3D" is called THREE_D, and "USED_3D"
    // follows as USED_THREE_D. CHECKPOINT_CHALLENGE_TOKEN is "ENERGY", while its _OUT and _IN
    // forms keep their long names as text. IN_FTUE_MATCHES is plural, but its key is the singular
    // "IN_FTUE_MATCH". LUCKY_SHOT, LUCKY_SHOT_IN and LUCKY_SHOT_ID are three keys, apart from the
    // mode "lucky-shot".
    static constexpr Word
        SHOTMETER_NUM_HITCHES = "SHOTMETER_NUM_HITCHES", H2H_TICKETS_OUT = "H2H_TICKETS_OUT",
        H2H_TICKETS_IN = "H2H_TICKETS_IN", BATTLE_TICKETS_OUT = "BATTLE_TICKETS_OUT",
        BATTLE_TICKETS_IN = "BATTLE_TICKETS_IN", TOURNAMENT_TICKETS_OUT = "TOURNAMENT_TICKETS_OUT",
        TOURNAMENT_TICKETS_IN = "TOURNAMENT_TICKETS_IN",
        CHECKPOINT_CHALLENGE_TOKEN_OUT = "CHECKPOINT_CHALLENGE_TOKEN_OUT",
        CHECKPOINT_CHALLENGE_TOKEN_IN = "CHECKPOINT_CHALLENGE_TOKEN_IN", CHECKPOINT_CHALLENGE_TOKEN = "ENERGY",
        LUCKY_SHOT = "LUCKY_SHOT", LUCKY_SHOT_IN = "LUCKY_SHOT_IN", REWARD_TICKETS = "REWARD_TICKETS",
        REWARD_TICKETS_H2H = "REWARD_TICKETS_H2H", REWARD_TICKETS_BATTLE = "REWARD_TICKETS_BATTLE",
        REWARD_TICKETS_TOURNAMENT = "REWARD_TICKETS_TOURNAMENT", CUE = "CUE", CUE_LEVEL = "CUE_LEVEL",
        CUE_BALL = "CUE_BALL", CUE_BALL_CATEGORY = "CUE_BALL_CATEGORY", TABLE = "TABLE", SUNK = "SUNK", FOUL = "FOUL",
        SPIN = "SPIN", ANGLE = "ANGLE", THREE_D = "3D", ZOOM = "ZOOM", USED_THREE_D = "USED_3D",
        USED_ZOOM = "USED_ZOOM", CHEST_TYPE = "CHEST_TYPE", TOTAL_STARS_EARNED = "TOTAL_STARS_EARNED",
        TOTAL_STARS = "TOTAL_STARS", RULES_1STAR = "RULES_1STAR", RULES_2STAR = "RULES_2STAR",
        RULES_3STAR = "RULES_3STAR", BALLS_REMAINING = "BALLS_REMAINING", TOTAL_BALLS = "TOTAL_BALLS",
        GEMS_OUT = "GEMS_OUT", GEMS_IN = "GEMS_IN", CUE_SHARDS = "CUE_SHARDS",
        SOLO_TOTAL_STARS_EARNED = "SOLO_TOTAL_STARS_EARNED", SOLO_3STAR_WINS_FIRST_TRY = "SOLO_3STAR_WINS_FIRST_TRY",
        CUEBALL_ITEM = "CUEBALL_ITEM", CUE_ITEM = "CUE_ITEM", TABLE_BONUS_SHARD_ITEM = "TABLE_BONUS_SHARD_ITEM",
        TABLE_PART_SHARD_ITEM = "TABLE_PART_SHARD_ITEM", TABLE_SHARD_ITEM = "TABLE_SHARD_ITEM", FASTBREAK = "FASTBREAK",
        OWN_SUNK = "OWN_SUNK", OPPONENT_SUNK = "OPPONENT_SUNK", TOTAL_FOULS = "TOTAL_FOULS",
        SCRATCHED_8_BALL = "SCRATCHED_8_BALL", TABLES_PLAYED = "TABLES_PLAYED", SPECIAL_SHOT = "SPECIAL_SHOT",
        TABLE_COUNT = "TABLE_COUNT", CHECKPOINT_CHALLENGE = "SIDE_EVENT", COHORT = "COHORT", BOT_TIER = "BOT_TIER",
        TIE_BREAKER_SHOT = "TIE_BREAKER_SHOT", USER_TIE_BREAKER_DISTANCE = "USER_TIE_BREAKER_DISTANCE",
        OPPONENT_TIE_BREAKER_DISTANCE = "OPPONENT_TIE_BREAKER_DISTANCE", IN_FTUE_MATCHES = "IN_FTUE_MATCH",
        LUCKY_SHOT_ID = "LUCKY_SHOT_ID", SHOT_TYPE = "SHOT_TYPE", PUZZLE_ID = "PUZZLE_ID",
        RING_STATUS_START_INNER = "RING_STATUS_START_INNER", RING_STATUS_START_SECOND = "RING_STATUS_START_SECOND",
        RING_STATUS_START_THIRD = "RING_STATUS_START_THIRD", RING_STATUS_START_OUTER = "RING_STATUS_START_OUTER",
        RING_STATUS_END_INNER = "RING_STATUS_END_INNER", RING_STATUS_END_SECOND = "RING_STATUS_END_SECOND",
        RING_STATUS_END_THIRD = "RING_STATUS_END_THIRD", RING_STATUS_END_OUTER = "RING_STATUS_END_OUTER",
        FEATURED_OFFER_ID = "FEATURED_OFFER_ID", ITEMS = "ITEMS", DISPLAY_ORDER = "DISPLAY_ORDER",
        TOURNAMENT_LINK_ID = "TOURNAMENT_LINK_ID", ELIGIBLE_FOR_LINKED_TOURNAMENT = "ELIGIBLE_FOR_LINKED_TOURNAMENT",
        ELIGIBLE_DIVISIONS = "ELIGIBLE_DIVISIONS", TOTAL_RESETS = "TOTAL_RESETS", GRANDPRIX = "GRANDPRIX",
        EVENT_ID = "EVENT_ID", FIRST_PARTY_ID = "FIRST_PARTY_ID";
};

// No short name is declared for this group at the end of the file, so callers write
// GameAnalyticsConstants::UserValue in full.
struct UserValue : AnalyticsConstants::UserValue {
    // USER_SELECTED_CUE_SHARDS has the text "CUE_SHARDS", the same as Parameter::CUE_SHARDS, so in
    // one dictionary the two are a single entry. Its neighbours USER_SELECTED_CUE,
    // USER_SELECTED_CUE_BALL and USER_SELECTED_TABLE do have texts equal to their names.
    static constexpr Word
        TOTAL_8BALL_WINS = "TOTAL_8BALL_WINS", TOTAL_8BALL_LOSSES = "TOTAL_8BALL_LOSSES",
        TOTAL_FASTBREAK_WINS = "TOTAL_FASTBREAK_WINS", TOTAL_FASTBREAK_LOSSES = "TOTAL_FASTBREAK_LOSSES",
        TOTAL_8BALL_TROPHIES = "TOTAL_8BALL_TROPHIES", MAX_8BALL_TOUR_UNLOCKED = "MAX_8BALL_TOUR_UNLOCKED",
        MAX_FASTBREAK_TOUR_UNLOCKED = "MAX_FASTBREAK_TOUR_UNLOCKED", USER_SELECTED_CUE_BALL = "USER_SELECTED_CUE_BALL",
        USER_SELECTED_CUE = "USER_SELECTED_CUE", USER_SELECTED_TABLE = "USER_SELECTED_TABLE",
        TOTAL_CUE_BALLS = "TOTAL_CUE_BALLS", TOTAL_CUE_BALLS_PC = "TOTAL_CUE_BALLS_PC",
        TOTAL_CUE_BALLS_PAID = "TOTAL_CUE_BALLS_PAID", TOTAL_CUE_BALLS_SEASON = "TOTAL_CUE_BALLS_SEASON",
        TOTAL_CUE_BALLS_TROPHY = "TOTAL_CUE_BALLS_TROPHY", USER_SELECTED_CUE_SHARDS = "CUE_SHARDS",
        WALLET_TICKETS = "WALLET_TICKETS", WALLET_TICKETS_H2H = "WALLET_TICKETS_H2H", WALLET_ENERGY = "WALLET_ENERGY";
};

// AnalyticsWord is the short name for this group and also gives the general values, such as
// AnalyticsWord::SUCCESS for "success".
struct Value : AnalyticsConstants::Value {
    // The separators vary from entry to entry. CHECKPOINT_CHALLENGE is "side_event", yet its _INFO
    // and _ENERGY forms are "side-event-rules" and "side-event-energy"; CUE_BALL is "cue_ball",
    // but CUE_UPGRADE is "cue-upgrade". CORVANE_CUP is in capitals while CORVANE_SHOT is not.
    // PIN_BAG is cut down to "pin".
    static constexpr Word
        PIN_BAG = "pin", CASE = "case", CUE_UPGRADE = "cue-upgrade", CUE_SCHOOL_MENU = "cue-school-menu",
        CHECKPOINT_CHALLENGE = "side_event", CHECKPOINT_CHALLENGE_INFO = "side-event-rules",
        CHECKPOINT_CHALLENGE_ENERGY = "side-event-energy", CORVANE_CUP = "CORVANE_CUP", CORVANE_SHOT = "corvane-shot",
        ENDLESS_OFFER = "endless-offer", TABLE = "table", CUE = "cue", CUE_BALL = "cue_ball",
        TABLE_BONUS_ITEM = "table-bonus-item", TABLE_PURCHASE = "table-purchase", STARS = "stars",
        TABLE_SCREEN = "table-screen", AIM = "aim", POWER = "power", SHOT = "shot", REWARDS = "rewards",
        MISSIONS = "missions", ACHIEVEMENT_MENU = "achievement_menu", EVENT_REWARD = "event_reward",
        TOURNAMENT_LEADERS = "tournament_leaders", SEASON_REWARD = "season-reward", FEATURED_OFFER = "featured-offer",
        OPEN = "open", SWIPE = "swipe", TAP_PURCHASE = "tap-purchase", CLOSE = "close";
};

// Empty, yet needed: this namespace imports only Word from the general one, so without this struct
// the name GameAnalyticsConstants::Screen would not exist. With it, MAIN_STORE and the others are
// found through the base, and a pool screen can be added here without touching the general list.
struct Screen : AnalyticsConstants::Screen {};

// Adds no texts of its own; INTERNAL and EXTERNAL come from the base.
struct InviteSendType : AnalyticsConstants::InviteSendType {};

// Passes FRIEND_INVITE on from the base unchanged.
struct InviteSource : AnalyticsConstants::InviteSource {};

// BOT and HUMAN are inherited, so both namespaces give the same two texts.
struct OpponentType : AnalyticsConstants::OpponentType {};

// With the inherited UNKNOWN this group has three texts, while code that uses the general
// MatchStatus sees only "unknown".
struct MatchStatus : AnalyticsConstants::MatchStatus {
    static constexpr Word
        HOME = "home", AWAY = "away";
};

// The general reasons stay valid here, so MatchEndReason::WON and MatchEndReason::SUNK_8_BALL can
// be used through the same name.
struct MatchEndReason : AnalyticsConstants::MatchEndReason {
    // Here the 8 stands between hyphens, "sunk-8-ball", while the event ENTERED_8BALL_X writes
    // "8ball" in one piece. A search for one spelling does not find the other.
    static constexpr Word
        SUNK_8_BALL = "sunk-8-ball", OPPONENT_SCRATCHED = "opponent-scratched",
        OPPONENT_SUNK_8_BALL = "opponent-sunk-8-ball";
};

// Adds to the inherited "done", which remains available through this name.
struct ResultStringValues : AnalyticsConstants::ResultStringValues {
    // FOULED is the text "fouled" and is separate from the key Parameter::FOUL, which is "FOUL".
    static constexpr Word
        TOOK_SHOT = "took-shot", FOULED = "fouled";
};

// Unlike the groups above, this one has no general counterpart to inherit from. Its members match
// the endings of TOTAL_CUE_BALLS_PC, _PAID, _SEASON and _TROPHY in UserValue.
struct AcquiredByCategory {
    // The texts are in mixed case, so they do not fit those endings letter by letter. Joining
    // "TOTAL_CUE_BALLS_" and PAID gives "TOTAL_CUE_BALLS_Paid", which is not the key
    // "TOTAL_CUE_BALLS_PAID"; pick the UserValue constant instead.
    static constexpr Word
        PC = "PC", PAID = "Paid", SEASON = "Season", TROPHY = "Trophy";
};

}  // namespace GameAnalyticsConstants
// clang-format on

// The groups that most calls need.
using AnalyticsName = GameAnalyticsConstants::Event;
using AnalyticsKey = GameAnalyticsConstants::Parameter;
using AnalyticsWord = GameAnalyticsConstants::Value;
using AnalyticsMode = GameAnalyticsConstants::GameMode;
