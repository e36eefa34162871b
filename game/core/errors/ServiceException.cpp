/*
 * Lists the text fields of a server's refusal, each under the name of its member.
 */
#include "game/core/errors/ServiceException.h"

#include "engine/types/TypeDescription.h"

void ServiceException::describe(TypeDescription<ServiceException>& type) {
    type.field("message", &ServiceException::message)
        .field("errorCode", &ServiceException::errorCode)
        .field("serviceApi", &ServiceException::serviceApi);
}
