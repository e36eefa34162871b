/*
 * Talks to a server over loopback TCP with plain POSIX calls, and runs the server as a child
 * process. RawConnection gathers incoming bytes in `unread`; `upgrade` takes the HTTP head off it,
 * and SocketLine then cuts WebSocket frames from the same buffer, so the upgrade has to come
 * first. `dialPort` hands such lines to a Peer. ServerProgram waits for the first printed line,
 * from which `port` reads where to connect.
 */
#include "tests/support/RealServer.h"

#include <arpa/inet.h>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <netinet/tcp.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Exception.h"
#include "engine/data/Folders.h"
#include "engine/data/Guid.h"

namespace {

// The limit for one wait for bytes, not for a whole answer: it begins anew with each `read`.
constexpr int mostMilliseconds = 30'000;
constexpr int textCode = 1, closeCode = 8, pingCode = 9, pongCode = 10;

class SocketLine final : public PeerLine {
public:
    SocketLine(int port, const server::Query& opening) : connection(port) { connection.upgrade(opening); }

    void send(const std::string& frame) override { connection.write(RawConnection::frame(frame)); }
    bool isOpen() const override { return !connection.isClosed; }

    // Takes complete frames from the buffer and reads more when there is none. Pings and closes
    // are answered with their own payload and the loop goes on, so the caller sees nothing but
    // text frames.
    std::optional<std::string> receive(bool waits) override {
        while (true) {
            const auto frame = takeFrame();
            if (!frame && !connection.read(waits)) return std::nullopt;
            if (!frame) continue;
            if (frame->first == textCode) return frame->second;
            if (frame->first == pingCode) connection.write(RawConnection::frame(frame->second, pongCode));
            if (frame->first == closeCode) connection.write(RawConnection::frame(frame->second, closeCode));
        }
    }

private:
    std::optional<std::pair<int, std::string>> takeFrame() {
        std::string& bytes = connection.unread;
        if (bytes.size() < 2) return std::nullopt;
        std::size_t length = bytes[1] & 0x7F;
        // Lengths up to 125 stand in the second byte itself; 126 announces two more bytes and 127
        // eight, highest first. The bytes 81 7E 01 00 mean a head of 4 and a length of 256, so the
        // frame is complete with 260 bytes.
        const std::size_t head = length < 126 ? 2 : length == 126 ? 4 : 10;
        if (bytes.size() < head) return std::nullopt;
        if (head > 2) length = 0;
        // Without the cast a byte above 0x7F would be negative where char is signed, and would
        // spoil the higher bits.
        for (std::size_t i = 2; i < head; ++i) length = length << 8 | static_cast<unsigned char>(bytes[i]);
        if (bytes.size() < head + length) return std::nullopt;
        const std::pair frame(bytes[0] & 0x0F, bytes.substr(head, length));
        bytes.erase(0, head + length);
        return frame;
    }

    RawConnection connection;
};

}  // namespace

// Close-on-exec keeps the socket out of a server started later; a copy there would hold the
// connection open after `close`.
RawConnection::RawConnection(int port) : file(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
    const int on = 1;
    setsockopt(file, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    // A failed connect doesn't throw but counts as closed: `upgrade` then throws, and `readToEnd`
    // returns an empty string.
    isClosed = connect(file, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0;
}

RawConnection::~RawConnection() { close(file); }

void RawConnection::write(std::string_view bytes) {
    // `send` may take just a part, hence the loop. MSG_NOSIGNAL turns a write to a closed
    // connection into an error, where SIGPIPE would end the test program. The rest is then
    // dropped.
    for (ssize_t sent; !bytes.empty() && (sent = send(file, bytes.data(), bytes.size(), MSG_NOSIGNAL)) > 0;)
        bytes.remove_prefix(sent);
}

bool RawConnection::read(bool waits) {
    pollfd wanted{file, POLLIN, 0};
    if (isClosed || poll(&wanted, 1, waits ? mostMilliseconds : 0) < 1) return false;
    char piece[16 << 10];
    const ssize_t count = recv(file, piece, sizeof piece, 0);
    if (count > 0) unread.append(piece, count);
    // Zero bytes mean that the other side has closed, and a negative count is an error; both close
    // the connection for good. A timeout returns earlier and leaves it open, which is how
    // `readToEnd` tells them apart.
    return !(isClosed = count <= 0);
}

std::string RawConnection::readToEnd() {
    while (read()) {
    }
    if (!isClosed) throw Exception("The server keeps the connection open.");
    return unread;
}

void RawConnection::upgrade(const server::Query& opening) {
    std::string request = "GET " + opening.target +
                          " HTTP/1.1\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                          "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n";
    for (const auto& [name, value] : opening.headers) request += name + ": " + value + "\r\n";
    write(request + "\r\n");
    while (unread.find("\r\n\r\n") == std::string::npos) {
        if (!read()) throw Exception("The server opens no socket.");
    }
    // Removes no more than the head, as the first frames may have arrived together with it.
    unread.erase(0, unread.find("\r\n\r\n") + 4);
}

// Its mask is zero, which leaves the payload as it is.
std::string RawConnection::frame(std::string_view payload, int opcode) {
    const int lengthBytes = payload.size() < 126 ? 0 : payload.size() < 65536 ? 2 : 8;
    // The high bit of the first byte marks a final frame, that of the second a masked one, as the
    // protocol demands of clients. A payload of 300 bytes gives 126 there, then the bytes 1 and
    // 44.
    std::string head{static_cast<char>(0x80 | opcode), static_cast<char>(0x80 | (lengthBytes == 0   ? payload.size()
                                                                                 : lengthBytes == 2 ? 126
                                                                                                    : 127))};
    for (int i = lengthBytes - 1; i >= 0; --i) head += static_cast<char>(payload.size() >> 8 * i);
    return head.append(4, '\0').append(payload);
}

Peer::Dialer dialPort(int port) {
    return [port](const server::Query& opening) { return std::make_unique<SocketLine>(port, opening); };
}

std::string fetch(int port, const std::string& request, const std::string& moreHeaders) {
    RawConnection connection(port);
    // `Connection: close` asks the server to end the connection, which `readToEnd` waits for.
    // Lines in `moreHeaders` have to bring their own line ends.
    connection.write(request + " HTTP/1.1\r\nHost: pool:7\r\nConnection: close\r\n" + moreHeaders + "\r\n");
    return connection.readToEnd();
}

ScratchFolder::ScratchFolder() : path(std::filesystem::temp_directory_path() / ("corvane-" + newGuid())) {
    std::filesystem::create_directory(path);
}
ScratchFolder::~ScratchFolder() { std::filesystem::remove_all(path); }

ServerProgram::ServerProgram(std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), programFolder() + "/corvane-server");
    std::vector<char*> words;
    // The pointers lead into `arguments`, which mustn't change from here until the program is
    // started.
    for (std::string& argument : arguments) words.push_back(argument.data());
    words.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw Exception("There is no pipe.");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    for (const int stream : {STDOUT_FILENO, STDERR_FILENO}) posix_spawn_file_actions_adddup2(&actions, ends[1], stream);
    const bool hasStarted = posix_spawn(&pid, words[0], &actions, nullptr, words.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    // With this end still open here, the loop below would wait forever for a program that ends
    // without printing a line.
    close(ends[1]);
    output = ends[0];
    if (!hasStarted) throw Exception("Can't start " + arguments[0]);
    for (char sign; read(output, &sign, 1) == 1 && sign != '\n';) firstLine += sign;
}

ServerProgram::~ServerProgram() {
    // After `end` the pid is 0, and `kill` with 0 would hit the test's own process group.
    if (pid) end(SIGKILL);
    close(output);
}

// Takes the number behind the last colon; throws if the program printed none.
int ServerProgram::port() const { return std::stoi(firstLine.substr(firstLine.rfind(':') + 1)); }

int ServerProgram::end(int signal) {
    int status = 0;
    kill(pid, signal);
    // Clearing the pid keeps the destructor from killing again, and also means that `end` can be
    // called just once. An exit with 3 gives 3, an end by SIGTERM gives -15.
    waitpid(std::exchange(pid, 0), &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}
