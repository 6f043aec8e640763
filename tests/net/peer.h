/*
 * Listens on a loopback port and plays the far end of a connection with plain blocking calls. A
 * test hands Port to the client, calls Accept, and then uses Send and Receive on the accepted line
 * until Hang ends it. The listener is separate, so it can be closed on its own to have later
 * callers refused.
 */
#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

#include "net/net_const.h"

namespace Tessar::Network {

// The other end of a connection, of which the test writes and reads every byte.
class Peer {
public:
    explicit Peer(int backlog = 8) : listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        // The port stays 0, which lets the system pick a free one; getsockname then tells which.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) || listen(listener_, backlog) ||
            getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size))
            throw std::runtime_error("no port to listen on");
        Port = ntohs(address.sin_port);
    }
    ~Peer() {
        Hang();
        StopListening();
    }

    void Accept() {
        Wait(listener_);
        line_ = accept(listener_, nullptr, nullptr);
    }
    void Send(const Bytes& bytes) {
        for (size_t sent = 0; sent < bytes.size();) {
            // MSG_NOSIGNAL turns a write to a closed line into an error; otherwise SIGPIPE would
            // end the test process.
            ssize_t count = send(line_, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) return; // the other side has given up, which is its right
            sent += count;
        }
    }
    // Exactly that many bytes, or fewer when the line ends.
    Bytes Receive(size_t size) {
        Bytes bytes(size);
        size_t got = 0;
        while (got < size) {
            Wait(line_);
            ssize_t count = recv(line_, bytes.data() + got, size - got, 0);
            if (count <= 0) break;
            got += count;
        }
        bytes.resize(got);
        return bytes;
    }
    void Hang() { Close(line_); }
    void StopListening() { Close(listener_); }

    int Port;

private:
    static void Wait(int socket) {
        pollfd wait{socket, POLLIN, 0};
        if (poll(&wait, 1, 20'000) != 1) throw std::runtime_error("the other side is silent");
    }
    static void Close(int& socket) {
        if (socket >= 0) close(socket);
        // With -1 in place, closing twice does nothing, as when the destructor follows Hang.
        socket = -1;
    }

    int listener_, line_ = -1;
};

} // namespace Tessar::Network
