/*
 * Turns a one-line sketch into a GameLayout. layoutFromSketch splits the text into words and hands
 * them in order to one Sketch, whose read picks the meaning of each by its first character or as a
 * keyword. The order of words matters: the first plain square becomes the cue ball, and later ones
 * become targets with the order number reached so far. Bad words end in an Exception, so no
 * partial layout is returned.
 */
#include "server/catalogue/Sketch.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "engine/base/Exception.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/layouts/ChallengeMetaInfo.h"

namespace server {

namespace {

using BallType = ChallengeBall::BallType;

constexpr float squareSize = 0.125f, ballRadius = 0.035f;
// Balls touch in a rack: neighbours in a row are two side steps, 0.07, apart, and the row step is
// the height of a triangle with that side, the root of 0.07² - 0.035².
constexpr float rowStep = 0.0606217f, sideStep = 0.035f;  // within a rack; see Rack8Ball.txt
// Targets take ids 1 to 8 and other balls count up from here, so the two ranges cannot meet.
constexpr int firstOtherId = 9;

const std::map<char, BallType> signs = {{'#', BallType::ObstacleBall},
                                        {'!', BallType::DeadBall},
                                        {'*', BallType::ExplodingBall},
                                        {'~', BallType::NothingBall}};

// For each size, the rows from the tip, in side steps.
const std::map<std::string_view, std::vector<std::vector<int>>> racks = {{"", {{0}}},
                                                                         {"x3", {{0}, {-1, 1}}},
                                                                         {"x4", {{0}, {-1, 1}, {0}}},
                                                                         {"x5", {{0}, {-1, 1}, {-2, 2}}},
                                                                         {"x6", {{0}, {-1, 1}, {-2, 0, 2}}}};

[[noreturn]] void failAt(std::string_view word) {
    throw Exception("\"" + std::string(word) + "\" means nothing in a sketch");
}

// The origin is i4, the middle of the grid. e4 is four columns before it, so x is -4 * 0.125 =
// -0.5 and z is 0.
Vec3 placeOf(std::string_view square, float height) {
    if (square.size() != 2 || square[0] < 'a' || square[0] > 'q' || square[1] < '0' || square[1] > '8') failAt(square);
    return {static_cast<float>(square[0] - 'i') * squareSize, height, static_cast<float>(square[1] - '4') * squareSize};
}

class Sketch {
public:
    Sketch() { meta().randomType = ChallengeMetaInfo::RandomType::NoRandomization; }

    void read(std::string_view word) {
        if (word == ">") {
            // Targets read from here on share the next order number, until another ">" comes.
            ++order;
        } else if (word == "flip") {
            meta().randomType = ChallengeMetaInfo::RandomType::FlipOverY;
        } else if (word == "once") {
            meta().invalidatePocketOnSinkingBall = true;
        } else if (word == "turning") {
            meta().pocketVariation = ChallengeMetaInfo::PocketVariation::RotateClockwise;
        } else if (word.starts_with('@')) {
            markPockets(word.substr(1));
        } else if (word.starts_with('(') && word.ends_with(')')) {
            layout.mTargetRings.emplace_back().position = placeOf(word.substr(1, word.size() - 2), 0);
        } else if (signs.contains(word[0])) {
            // These balls carry order 0, while targets start at 1.
            addBall(nextOtherId++, placeOf(word.substr(1), ballRadius)).challengeBallConfig = {signs.at(word[0]), 0};
        } else if (layout.mPoolBalls.empty()) {
            addBall(0, placeOf(word, ballRadius));
        } else {
            addTargets(word);
        }
    }

    GameLayout layout{
        .name = "", .mPoolBalls = {}, .mTargetRings = {}, .challengeMetaInfo = ChallengeMetaInfo::SerializableData()};

private:
    // The initializer of layout fills challengeMetaInfo before the constructor's body runs, so it
    // can be dereferenced.
    ChallengeMetaInfo::SerializableData& meta() { return *layout.challengeMetaInfo; }

    // Callers set the ball's config through the returned reference at once, before another ball is
    // appended. The cue ball is left without one.
    GameLayout::MPoolBall& addBall(int id, Vec3 position) {
        GameLayout::MPoolBall& ball = layout.mPoolBalls.emplace_back();
        ball.id = id;
        ball.position = position;
        return ball;
    }

    void addTargets(std::string_view word) {
        // placeOf comes first because it rejects words shorter than two characters, for which
        // substr(2) below would be out of range.
        Vec3 row = placeOf(word.substr(0, 2), ballRadius);
        if (!racks.contains(word.substr(2))) failAt(word);
        // For m4x5 the tip is at x 0.5; the second row lies at 0.5606 with z ±0.035, the third at
        // 0.6212 with z ±0.07 and no ball between.
        for (const std::vector<int>& sides : racks.at(word.substr(2))) {
            for (const int side : sides) {
                if (nextTargetId == firstOtherId) throw Exception("a sketch has at most eight target balls");
                addBall(nextTargetId++, row + Vec3{0, 0, static_cast<float>(side) * sideStep}).challengeBallConfig = {
                    BallType::TargetBall, order};
            }
            row.x += rowStep;
        }
    }

    void markPockets(std::string_view digits) {
        if (digits.empty() || digits.find_first_not_of("012345") != std::string_view::npos) failAt(digits);
        meta().usePocketRule = meta().useSameNumberOfPockets = true;
        // Starts a fresh list, so a second "@" word replaces the pockets of the first.
        meta().validPocketIds.emplace();
        for (const char digit : digits) meta().validPocketIds->push_back(digit - '0');
    }

    int order = 1, nextTargetId = 1, nextOtherId = firstOtherId;
};

}  // namespace

GameLayout layoutFromSketch(std::string_view sketch) {
    std::string spaced;
    // Puts spaces around ">" so that "m2>o5" is read as three words.
    for (const char sign : sketch) spaced += sign == '>' ? " > " : std::string(1, sign);
    std::istringstream words(spaced);
    Sketch reader;
    for (std::string word; words >> word;) reader.read(word);
    return reader.layout;
}

}  // namespace server
