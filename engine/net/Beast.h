// Boost.Beast and Asio, for the few sources that need them. They include this first: client and server are one program,
// and the same templates built with different switches would be mixed by the linker.
#pragma once

#define BOOST_ASIO_DISABLE_CO_AWAIT
#define BOOST_BEAST_USE_STD_STRING_VIEW
// One of them ends the program when the other side says goodbye and keeps the line open. Without it the read fails.
#define BOOST_DISABLE_ASSERTS

#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

// What both sides offer: JSON shrinks to a tenth. The client's messages are small and need a short window only, which
// saves the server memory.
inline boost::beast::websocket::permessage_deflate packedMessages() {
    boost::beast::websocket::permessage_deflate offer;
    offer.client_enable = offer.server_enable = true;
    offer.server_max_window_bits = 14;
    offer.client_max_window_bits = 12;
    offer.compLevel = 6;
    return offer;
}
