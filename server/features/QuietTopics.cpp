// Topics that the client expects after its login and in which this server offers nothing.
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/checkpoint/api/CheckpointChallengeTopic.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeTopic.h"
#include "game/features/luckyshot/api/LuckyShotTopic.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"

namespace server {

namespace {

template<class M>
TopicState empty(Transaction&) {
    return {std::make_shared<M>()};
}

template<class M, class Data, std::shared_ptr<Data> M::* data>
TopicState withEmpty(Transaction&) {
    const auto message = std::make_shared<M>();
    (*message).*data = std::make_shared<Data>();
    return {message};
}

}  // namespace

void addQuietTopics(Routes& routes) {
    routes.topic("checkpointchallenge",
                 withEmpty<CheckpointChallengeDataUpdatedMessage, CheckpointChallengeData,
                           &CheckpointChallengeDataUpdatedMessage::updatedCheckpointChallengeData>);
    routes.topic("h2hchallenge", withEmpty<H2HChallengeDataUpdatedMessage, H2HChallengeData,
                                           &H2HChallengeDataUpdatedMessage::updatedH2HChallengeData>);
    routes.topic("luckyshot", empty<LuckyShotDataUpdatedMessage>);
}

}  // namespace server
