// The computer players. Nothing of them is stored: all follows from a player's number and the clock.
#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Random.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"

struct H2HUserData;
struct Inventory;
struct User;

namespace server {

class Catalogue;

struct PopulationData {
    static void describe(TypeDescription<PopulationData>& type);
    static constexpr const char* file = "population";
    int size = 0, avatars = 0;
    std::vector<int> tourWeights;
    int onlinePct = 0;
    Period onlineSpell;
    std::string coach;
    std::vector<std::string> introNames;
    std::vector<int> introAvatars;   // theirs, which no newcomer gets: he is to meet somebody else than himself
    std::vector<int> introMissPcts;  // of straight shots, by a person's first computer opponents: he is to win at first
    int weakerAfterLosses = 0, strongerAfterWins = 0;
    int hostsEvery = 0;  // match
    std::vector<std::string> firstNames, firstWords, secondWords;
    std::vector<std::string> womensNames;  // those of the first names that get one of the women's pictures
    std::vector<int> womensAvatars;
};

struct ComputerPlayer {
    std::string id, name, imageUrl;
    int tour = 1;  // his highest
    int tier = 1;  // of the bots
    int division = 1;
};

class Population {
public:
    static constexpr const char* coachId = "bot:ftue:1:1";

    explicit Population(const Catalogue& catalogue);

    static bool isComputer(std::string_view userId) { return userId.starts_with("bot:"); }
    const ComputerPlayer* find(const std::string& id) const { return players.find(id); }
    const ComputerPlayer& introPlayer(int number) const;
    // The players whose highest tour is that one, without the coach and the introduction's.
    const std::vector<std::string>& idsOfTour(int tour) const { return byTour.at(tour); }
    bool isOnline(const ComputerPlayer& player, Instant time) const;
    Instant spellEnd(const ComputerPlayer& player, Instant time) const;  // only then may he come or go
    Instant lastOnline(const ComputerPlayer& player, Instant time) const;
    H2HUserData matchesOf(const ComputerPlayer& player) const;
    // As if he were a person: with trophies, matches played, and a bag that fits the tour.
    User asUser(const ComputerPlayer& player) const;

    const PopulationData& data;

private:
    std::string nameOf(int number) const;
    int avatarOf(const ComputerPlayer& player) const;

    const Catalogue& catalogue;
    OrderedMap<std::string, ComputerPlayer> players;
    OrderedMap<int, std::vector<std::string>> byTour;
};

std::string avatarUrl(int number);
std::string pickAvatar(Random& random, const PopulationData& data);  // for a newcomer
// An index, each as likely as its weight.
int pickByWeight(Random& random, const std::vector<int>& weights);
// Not of an empty list.
template<class T>
const T& pickOne(Random& random, const std::vector<T>& items) {
    return items.at(random.range(0, static_cast<int>(items.size())));
}

}  // namespace server
