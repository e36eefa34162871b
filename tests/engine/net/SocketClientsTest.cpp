// The real clients against a server of a few lines on this machine.
#include <csignal>
#include <dlfcn.h>
#include <latch>
#include <netdb.h>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include "engine/data/Base64.h"
#include "engine/data/Files.h"
#include "engine/data/Gzip.h"
#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"
#include "tests/support/HeadlessTest.h"

namespace {
constexpr const char* unansweredName = "unanswered.test";
// Look-ups that are stuck at this moment, not a total; atomic because they may run on several
// threads.
std::atomic<int> unanswered = 0;
}  // namespace

// The system's look-up of names, which both clients call. For this one no name server answers.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    // RTLD_NEXT finds the definition after this one, the system's own, to which other names are
    // passed on. A null name is legal here, so it is tested before it becomes a string_view.
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || std::string_view(name) != unansweredName) return real(name, service, hints, found);
    ++unanswered;
    // Far longer than the 0.1 s time-outs of the test, so a client that waited for the look-up
    // would be noticed.
    sleep(10);
    --unanswered;
    return EAI_AGAIN;
}

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The server's end of one connection.
struct Line {
    // Takes one byte at a time, so nothing beyond the wanted size is swallowed and the next read
    // starts at the right place. When the connection ends or fails, it returns what has come so
    // far.
    std::string read(std::size_t size) const {
        std::string text;
        for (char c; text.size() < size && (tls ? SSL_read(tls, &c, 1) : recv(socket, &c, 1, 0)) == 1;) text += c;
        return text;
    }
    // False once the client has gone, which a script can use to end its loop.
    bool write(std::string_view text) const {
        return (tls ? SSL_write(tls, text.data(), static_cast<int>(text.size()))
                    : send(socket, text.data(), text.size(), 0)) > 0;
    }
    // An empty read means that the connection has ended; the head is then returned incomplete, or
    // empty if nothing came.
    std::string readHead() const {
        std::string head;
        for (std::string c; !head.ends_with("\r\n\r\n") && !(c = read(1)).empty();) head += c;
        return head;
    }
    // No text reaches this size, so the read lasts until the client closes its end.
    void waitForEnd() const { read(std::string::npos); }

    // Answers the opening handshake and returns the client's head, or an empty text if the client
    // left without sending one. Extra headers must each bring their own line end.
    std::string acceptWebSocket(const std::string& moreHeaders = "") const {
        const std::string head = readHead();
        if (head.empty()) return "";
        // The key is 16 bytes in Base64, thus 24 characters, after a header name of 19. WebSocket
        // clients check that the answer is the Base64 of the SHA-1 of this key with the protocol's
        // fixed text appended.
        const std::string key =
            head.substr(head.find("Sec-WebSocket-Key: ") + 19, 24) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        Bytes digest(20);
        SHA1(bytesOf(key).data(), key.size(), digest.data());
        write(
            "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
            base64(digest) + "\r\n" + moreHeaders + "\r\n");
        return head;
    }
    // Short ones only. The kinds: 1 text, 2 binary, 8 close, 9 ping.
    void writeFrame(int kind, const std::string& text) const {
        // 0x80 marks the last piece of a message. The length must stay below 126 to fit into this
        // one byte, and a server sends its frames unmasked.
        write(std::string{static_cast<char>(0x80 | kind), static_cast<char>(text.size())} + text);
    }
    // A client masks its frames, so two header bytes are followed by four mask bytes, with which
    // the text is XORed in turn. The result is the kind as a number and then the text: "1hello"
    // for a text, "9" for an empty ping.
    std::string readFrame() const {
        const std::string head = read(6);
        std::string text = read(head.at(1) & 0x7F);
        for (std::size_t i = 0; i < text.size(); ++i) text[i] ^= head[2 + i % 4];
        return std::to_string(head[0] & 15) + text;
    }

    // serve() fills these two by position, so their order matters. Without tls the line is plain
    // TCP.
    int socket;
    SSL* tls = nullptr;
};

// Signs its own certificate, for "localhost", and leaves it in that file.
std::shared_ptr<SSL_CTX> selfSigned(const std::string& file) {
    const std::shared_ptr<EVP_PKEY> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::shared_ptr<X509> owned(X509_new(), X509_free);
    X509* const certificate = owned.get();
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate), "CN", MBSTRING_ASC, bytesOf("localhost").data(), -1,
                               -1, 0);
    // Issuer and subject are the same, so the certificate is its own authority and its file can
    // serve as the list of trusted ones.
    X509_set_issuer_name(certificate, X509_get_subject_name(certificate));
    // Valid from a minute ago, so that a slight difference between clocks does no harm, and for an
    // hour.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key.get());
    X509_sign(certificate, key.get(), EVP_sha256());
    const std::shared_ptr<BIO> memory(BIO_new(BIO_s_mem()), BIO_free);
    PEM_write_bio_X509(memory.get(), certificate);
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    // The text still lies in the memory BIO, so it is written out before that is freed.
    writeFile(file, std::string_view(text, size));
    const std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    // The context takes its own references, so the certificate and the key may be released on
    // return.
    SSL_CTX_use_certificate(context.get(), certificate);
    SSL_CTX_use_PrivateKey(context.get(), key.get());
    return context;
}

class SocketClients : public HeadlessTest {
protected:
    SocketClients() {
        // Writing to a connection that the client has closed would otherwise end the whole
        // process; now the write just fails.
        std::signal(SIGPIPE, SIG_IGN);
        // Port 0 lets the system choose a free port, which getsockname() reads back below. The
        // text keeps its colon, ready to be put behind a host.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
        // Connections queue from here on, so a client may connect before the server's thread has
        // reached accept().
        listen(listener, 4);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ':' + std::to_string(ntohs(address.sin_port));
    }
    ~SocketClients() override {
        // The order matters: shutting down wakes a thread that still waits in accept(), the
        // assignment joins it, and only then is the descriptor given back.
        shutdown(listener, SHUT_RDWR);
        server = {};
        close(listener);
    }

    // The next connection.
    void serve(std::function<void(const Line&)> script, std::shared_ptr<SSL_CTX> security = nullptr) {
        // Assigning to a jthread joins the old one first, so two scripts never compete for the
        // listener. The last script must therefore be able to end, or this waits for it.
        server = {};
        server = std::jthread([=, this] {
            const Line line{accept(listener, nullptr, nullptr), security ? SSL_new(security.get()) : nullptr};
            // After a failed TLS handshake the script is not run at all. SSL_free() accepts the
            // null of a plain line.
            if (!security || (SSL_set_fd(line.tls, line.socket) && SSL_accept(line.tls) == 1)) script(line);
            SSL_free(line.tls);
            close(line.socket);
        });
    }
    void waitUntil(const std::function<bool()>& condition) {
        // Sleeps a millisecond before each check, so that waiting for the other threads doesn't
        // keep a processor busy. A time-out fails the test but returns only from this function.
        ASSERT_TRUE(headless.runUntil([&] { return usleep(1000), condition(); }, 30'000));
    }
    HttpResponse outcomeOf(const std::shared_ptr<HttpTransfer>& transfer) {
        waitUntil([&] { return !transfer->response().isPending(); });
        return transfer->response().value();
    }
    std::string http(const std::string& path = "/") const { return "http://127.0.0.1" + port + path; }

    // Starts a new record for each socket. Closing adds its code and an error adds "error"; the
    // reason is only logged, and either one marks the end that heardToTheEnd() waits for.
    void open(WebSocketRequest request) {
        heard.clear();
        hasEnded = false;
        const auto end = [this](std::string how) {
            heard.push_back(std::move(how));
            hasEnded = true;
        };
        webSocket =
            openWebSocket(std::move(request), {.onOpen = [this] { heard.push_back("open"); },
                                               .onText = [this](std::string text) { heard.push_back(text); },
                                               .onClosed = [=](int code, std::string) { end(std::to_string(code)); },
                                               .onError =
                                                   [=](std::string reason) {
                                                       logInfo(reason);
                                                       end("error");
                                                   }});
    }
    std::vector<std::string> heardToTheEnd() {
        waitUntil([&] { return hasEnded; });
        return heard;
    }

    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::string port;
    std::jthread server;
    std::shared_ptr<WebSocket> webSocket;
    std::vector<std::string> heard;
    bool hasEnded = false;
};

TEST_F(SocketClients, APostIsSentAndItsAnswerComesWhole) {
    std::string asked;
    serve([&](const Line& line) {
        asked = line.readHead();
        // Reads exactly the two bytes of the body, because the client may keep the connection open
        // after them.
        asked += line.read(2);
        line.write("HTTP/1.1 404 Not Found\r\nAccept-Ranges: bytes\r\nContent-Length: 4\r\n\r\ngone");
    });
    const HttpResponse answer =
        outcomeOf(sendHttp({.method = "POST", .url = http("/a?b"), .headers = {{"client-os", "x"}}, .body = "{}"}));
    // The script writes to a local variable of the test, so the thread is joined before that is
    // read.
    server.join();
    EXPECT_THAT(asked, testing::AllOf(testing::StartsWith("POST /a?b "), HasSubstr("client-os: x\r\n"),
                                      testing::EndsWith("{}")));
    // A 404 is a complete exchange, so the error is empty and adds nothing to the text.
    EXPECT_EQ(std::to_string(answer.status) + answer.body + answer.error, "404gone");
    EXPECT_EQ(answer.headers.find("accept-ranges"), "bytes");
}

TEST_F(SocketClients, AStreamArrivesPieceByPieceUntilItIsAborted) {
    std::latch headArrived{1};
    serve([&](const Line& line) {
        line.readHead();
        line.write("HTTP/1.1 206 Partial Content\r\nContent-Length: 10\r\n\r\n");
        // Holds the body back until the client has reported the head, which proves that the head
        // is announced by itself.
        headArrived.wait();
        line.write("hello");
        line.waitForEnd();
    });
    std::string pieces;
    const auto transfer = sendHttp({.url = http(), .bodySink = [&](const HttpResponse& head, std::string_view piece) {
                                        if (head.status == 206) pieces += piece;
                                    }});
    waitUntil([&] { return transfer->hasHead(); });
    headArrived.count_down();
    // 5 of the 10 announced bytes. The script sends no more, so only abort() can end this
    // transfer.
    waitUntil([&] { return transfer->progress() == 0.5f; });
    transfer->abort();
    const HttpResponse answer = outcomeOf(transfer);
    EXPECT_EQ(pieces + ' ' + answer.error, "hello User Aborted");
}

TEST_F(SocketClients, AnExchangeThatDoesNotReachItsEndIsAnError) {
    serve([](const Line& line) {
        line.readHead();
        // Three bytes of ten, after which the end of the script closes the connection.
        line.write("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\ncut");
    });
    EXPECT_FALSE(outcomeOf(sendHttp({.url = http()})).isSuccess());

    serve([](const Line& line) {
        line.readHead();
        // Without a Content-Length the body lasts as long as the connection. The server writes
        // until the client hangs up; the limit is passed in the 25th piece, at 102,400 bytes.
        for (line.write("HTTP/1.1 200 OK\r\n\r\n"); line.write(std::string(4096, 'a'));) {
        }
    });
    EXPECT_THAT(outcomeOf(sendHttp({.url = http(), .largestBody = 100'000})).error, HasSubstr("too large"));

    serve([](const Line& line) { line.waitForEnd(); });
    EXPECT_THAT(outcomeOf(sendHttp({.url = http(), .timeout = Duration::fromSeconds(0.1)})).error,
                HasSubstr("timed out"));
    EXPECT_THAT(outcomeOf(sendHttp({.url = "file:///etc/passwd"})).error, HasSubstr("Protocol \"file\""));
}

TEST_F(SocketClients, ASocketCarriesTextsBothWaysUntilTheServerClosesIt) {
    std::string head;
    serve([&](const Line& line) {
        head = line.acceptWebSocket();
        // Nothing of this frame shows up among the things heard: binary messages are passed over.
        line.writeFrame(2, "binary");
        line.writeFrame(1, line.readFrame());
        // The two bytes are the closing code, high byte first: 0x0FA0 is 4000. The read after it
        // waits for the client's reply.
        line.writeFrame(8, "\x0F\xA0");
        line.readFrame();
    });
    open({.url = "ws://127.0.0.1" + port + "/ws-api/", .headers = {{"network-id", "SMS"}}});
    waitUntil([&] { return webSocket->isOpen(); });
    webSocket->send("hello");
    EXPECT_THAT(heardToTheEnd(), ElementsAre("open", "1hello", "4000"));
    server.join();
    EXPECT_THAT(head, testing::AllOf(HasSubstr("GET /ws-api/ "), HasSubstr("network-id: SMS")));
}

TEST_F(SocketClients, RequestsThatFollowEachOtherShareAConnection) {
    serve([](const Line& line) {
        // Only one connection is accepted, so the second answer can come only if the client uses
        // it again.
        for (const char* const body : {"1", "2"}) {
            line.readHead();
            line.write("HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\n" + std::string(body));
        }
    });
    const HttpRequest request{.url = http(), .timeout = Duration::fromSeconds(5)};
    EXPECT_EQ(outcomeOf(sendHttp(request)).body, "1");
    EXPECT_EQ(outcomeOf(sendHttp(request)).body, "2");
}

TEST_F(SocketClients, WhatComesPackedIsUnpacked) {
    std::string asked;
    serve([&](const Line& line) {
        asked = line.readHead();
        const std::string packed(textOf(gzip("an answer")));
        line.write("HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: " + std::to_string(packed.size()) +
                   "\r\n\r\n" + packed);
    });
    EXPECT_EQ(outcomeOf(sendHttp({.url = http()})).body, "an answer");
    server.join();
    EXPECT_THAT(asked, HasSubstr("Accept-Encoding: gzip\r\n"));

    serve([](const Line& line) {
        line.acceptWebSocket("Sec-WebSocket-Extensions: permessage-deflate\r\n");
        // The added 0x40 marks the message as compressed. The final zero byte is appended on its
        // own because a C string would end at it.
        line.writeFrame(0x41, "\xF2\x48\xCD\xC9\xC9\x07" + std::string(1, '\0'));
        line.writeFrame(8, "\x0F\xA0");
        line.readFrame();
    });
    open({.url = "ws://127.0.0.1" + port});
    EXPECT_THAT(heardToTheEnd(), ElementsAre("open", "Hello", "4000"));
}

TEST_F(SocketClients, ASocketEndsOnSilenceOnAHugeMessageAndWhenItsClosingIsIgnored) {
    const std::string url = "ws://127.0.0.1" + port;
    std::string ping;
    serve([&](const Line& line) {
        line.acceptWebSocket();
        // The ping is read but never answered, so the client hears nothing for 0.3 s and gives up.
        ping = line.readFrame();
        line.waitForEnd();
    });
    open({.url = url, .pingInterval = Duration::fromSeconds(0.02), .silenceTimeout = Duration::fromSeconds(0.3)});
    EXPECT_THAT(heardToTheEnd(), ElementsAre("open", "error"));
    server.join();
    EXPECT_EQ(ping, "9");

    serve([](const Line& line) {
        line.acceptWebSocket();
        // A length byte of 0x7F says that eight bytes of length follow, here 0x06400000. The size
        // of 10 is given because the text contains zeros. The client must refuse on this header
        // alone, since no content ever comes.
        line.write(std::string("\x81\x7F\0\0\0\0\x06\x40\0\0", 10));  // 100 MB are to follow
        line.readFrame();
    });
    open({.url = url});
    EXPECT_THAT(heardToTheEnd(), ElementsAre("open", "1009"));

    serve([](const Line& line) {
        line.acceptWebSocket();
        line.waitForEnd();
    });
    open({.url = url});
    waitUntil([&] { return webSocket->isOpen(); });
    // The server never replies to the closing frame, yet the client must report its own code 1000.
    webSocket->close();
    EXPECT_THAT(heardToTheEnd(), ElementsAre("open", "1000"));
}

TEST_F(SocketClients, NobodyWaitsForANameServerThatKeepsSilent) {
    const HttpRequest request{.url = "http://" + std::string(unansweredName), .timeout = Duration::fromSeconds(0.1)};
    EXPECT_THAT(outcomeOf(sendHttp(request)).error, HasSubstr("timed out"));

    open({.url = "ws://" + std::string(unansweredName)});
    serve([](const Line& line) {
        line.acceptWebSocket();
        line.waitForEnd();
    });
    // Replaces the socket whose look-up is still stuck; the new one must open all the same.
    open({.url = "ws://127.0.0.1" + port});
    waitUntil([&] { return webSocket->isOpen(); });

    sendHttp({.url = request.url});
    // The first request, the first socket and this request are now all stuck in their look-ups.
    waitUntil([] { return unanswered == 3; });
    webSocket = nullptr;  // the end of the game
    setWebSocketClient(nullptr);
    setHttpClient(nullptr);
    // Still three, so dropping the clients didn't wait for any look-up to return.
    EXPECT_EQ(unanswered, 3);
}

TEST_F(SocketClients, ACertificateMustBeTrustedAndNameTheHost) {
    const std::string file = application().settings.dataFolder + "/authority.pem";
    const auto security = selfSigned(file);
    const auto greet = [](const Line& line) {
        // A client that refuses the certificate may leave without sending a head; nothing is
        // written then.
        if (!line.acceptWebSocket().empty()) line.writeFrame(1, "hello");
    };
    const auto firstHeardFrom = [&](const std::string& host) {
        serve(greet, security);
        open({.url = "wss://" + host + port});
        // Only the first event counts: after the greeting the server hangs up without a closing
        // frame.
        return heardToTheEnd().at(0);
    };
    serve([](const Line& line) { line.readHead(); }, security);
    EXPECT_THAT(outcomeOf(sendHttp({.url = "https://localhost" + port})).error, HasSubstr("certificate"));
    EXPECT_EQ(firstHeardFrom("localhost"), "error");

    const std::string before = getenv("SSL_CERT_FILE") ? getenv("SSL_CERT_FILE") : "";
    setenv("SSL_CERT_FILE", file.c_str(), true);
    // Drops the client, so that the next socket gets one that takes notice of the changed
    // variable.
    setWebSocketClient(nullptr);
    EXPECT_EQ(firstHeardFrom("localhost"), "open");
    // The certificate is now trusted but names only "localhost", so the address is refused.
    EXPECT_EQ(firstHeardFrom("127.0.0.1"), "error");
    // The environment belongs to the whole process, so later tests must find it as it was.
    before.empty() ? unsetenv("SSL_CERT_FILE") : setenv("SSL_CERT_FILE", before.c_str(), true);
}

}  // namespace
