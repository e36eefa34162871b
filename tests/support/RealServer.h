// For the few tests of the server that need real sockets: a bare connection, peers over it, and the program itself.
#pragma once
#include <string>
#include <sys/types.h>
#include <vector>

#include "server/net/Host.h"
#include "tests/support/Peer.h"

// To this machine. It sends what it is given, however wrong.
class RawConnection {
public:
    explicit RawConnection(int port);
    RawConnection(const RawConnection&) = delete;
    ~RawConnection();

    void write(std::string_view bytes);
    // Adds to `unread`; false when nothing came: the other side has closed, or nobody wanted to wait.
    bool read(bool waits = true);
    // Until the other side closes; throws if he doesn't within half a minute.
    std::string readToEnd();

    // Opens a WebSocket.
    void upgrade(const server::Query& opening);
    static std::string frame(std::string_view payload, int opcode = 1);

    std::string unread;
    bool isClosed = false;

private:
    int file = 0;
};

Peer::Dialer dialPort(int port);
// The whole answer, with its head.
std::string fetch(int port, const std::string& request, const std::string& moreHeaders = "");

class ScratchFolder {
public:
    ScratchFolder();
    ~ScratchFolder();
    const std::string path;
};

// corvane-server as a process; it is killed at the end.
class ServerProgram {
public:
    // Returns with the first line that it prints.
    explicit ServerProgram(std::vector<std::string> arguments);
    ~ServerProgram();

    int port() const;
    // Its exit status, or the negative signal. Signal 0 only waits.
    int end(int signal);

    pid_t pid = 0;
    std::string firstLine;

private:
    int output = -1;
};
