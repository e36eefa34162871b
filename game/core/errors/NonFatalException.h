// A failure that is reported as handled and doesn't stop the game.
#pragma once
#include "engine/base/Exception.h"

class NonFatalException : public Exception {
public:
    using Exception::Exception;
};
