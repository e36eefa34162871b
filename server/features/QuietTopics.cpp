// Topics that the client expects after its login and in which this server offers nothing.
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

}  // namespace

void addQuietTopics(Routes& routes) {
    routes.topic("luckyshot", empty<LuckyShotDataUpdatedMessage>);
}

}  // namespace server
