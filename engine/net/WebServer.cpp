/*
 * Runs a small HTTP server on a pool of four threads. The constructor binds the port, but
 * connections are taken only after `Run`. Each one gets an `Exchange`, which carries a single
 * request through reading and answering and closes its socket when it is released. The destructor
 * stops the pool and waits for its threads, since their callbacks use the listener.
 */
#include "engine/net/WebServer.h"

#include <sys/socket.h>

// clang-format off
#include "engine/net/Beast.h"
#include <boost/asio/thread_pool.hpp>
// clang-format on

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/net/Url.h"

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;

struct WebServer::Listener {
    struct Exchange {
        tcp::socket socket;
        boost::beast::flat_buffer buffer{};
        http::request<http::string_body> request{};
    };

    void accept() {
        acceptor.async_accept([this](boost::system::error_code failure, tcp::socket socket) {
            if (failure) return;
            // The socket, buffer and request must outlive the asynchronous read, so its callback
            // shares ownership of them.
            const auto exchange = std::make_shared<Exchange>(Exchange{std::move(socket)});
            http::async_read(exchange->socket, exchange->buffer, exchange->request,
                             [this, exchange](boost::system::error_code unread, std::size_t) {
                                 if (!unread) answer(*exchange);
                             });
            // Comes as soon as the read is under way, so a slow client doesn't hold up the next
            // connection.
            accept();
        });
    }

    void answer(Exchange& exchange) const {
        const std::string target(exchange.request.target());
        // Only a target that begins with the path reaches the responder; another gets a 404 with
        // an empty body.
        http::response<http::string_body> response(
            target.starts_with(path) ? http::status::ok : http::status::not_found, 11);
        try {
            if (response.result() == http::status::ok) response.body() = responder(target);
        } catch (...) {
        }
        response.set(http::field::content_type, "text/html; charset=utf-8");
        response.keep_alive(false);
        // Derives the Content-Length from the body, so it has to come after the body is set.
        response.prepare_payload();
        // Taking the error code keeps `write` from throwing in a pool thread when the client has
        // already left.
        boost::system::error_code gone;
        http::write(exchange.socket, response, gone);
    }

    Responder responder;
    std::string path, prefix;
    // Declared before the acceptor, which runs on the pool and so has to be destroyed first.
    asio::thread_pool workers{4};
    tcp::acceptor acceptor{workers};
};

WebServer::WebServer(const std::string& prefix, Responder responder) : listener(std::make_unique<Listener>()) {
    const std::size_t freePort = prefix.find(":0/");  // no address of a client has it
    std::optional<Url> url =
        Url::parse(freePort == std::string::npos ? prefix : std::string(prefix).erase(freePort, 2));
    if (!url) throw Exception(prefix + " is no address to listen on");
    if (freePort != std::string::npos) url->port = 0;
    listener->responder = std::move(responder);
    listener->path = url->path;
    // The host has to be a numeric address: `make_address` throws for a name such as localhost.
    listener->acceptor =
        tcp::acceptor(listener->workers, {asio::ip::make_address(url->host), static_cast<unsigned short>(url->port)});
    // Asks the bound socket for its port, since for port 0 the system has only now chosen one.
    listener->prefix =
        "http://" + url->host + ":" + std::to_string(listener->acceptor.local_endpoint().port()) + url->path;
}

WebServer::~WebServer() {
    Stop();
    listener->workers.join();
}

std::string WebServer::prefix() const { return listener->prefix; }

void WebServer::Run() {
    logInfo("Kicking up a webserver real quick.");
    listener->accept();
}

void WebServer::Stop() {
    // A stopped pool accepts nothing more, but the system could still queue connections on the
    // port, hence the shutdown. The descriptor stays the acceptor's to close.
    listener->workers.stop();
    shutdown(listener->acceptor.native_handle(), SHUT_RDWR);
}
