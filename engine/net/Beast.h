// Boost.Beast and Asio, for the few sources that need them. They include this first: client and server are one program,
// and the same templates built with different switches would be mixed by the linker.
#pragma once

#define BOOST_ASIO_DISABLE_CO_AWAIT
#define BOOST_BEAST_USE_STD_STRING_VIEW

#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
