#pragma once
// A bad line between the game and its server: answers come late and in pieces, and now and then it breaks. It moves on
// with the game's frames, so that the same seed brings the same troubles.

#include <deque>
#include <list>
#include <random>
#include <vector>

namespace Tessar {

class BadLine {
public:
    BadLine(int serverPort, unsigned seed); // from a port of its own to that one
    ~BadLine();
    BadLine(const BadLine&) = delete;

    int Port() const { return port_; }
    bool Frame(); // after each frame of the game; whether it broke a connection

private:
    struct Piece {
        int due; // frame
        std::vector<char> bytes;
    };
    struct Connection {
        int game, gamesEnd, server;
        bool over = false; // the server has hung up
        std::deque<Piece> answers{};
    };
    bool Chance(float part) { return std::uniform_real_distribution(0.0f, 1.0f)(random_) < part; }
    void Accept();
    bool Carry(Connection& connection); // false when it ends
    void Hold(Connection& connection, const std::vector<char>& bytes);

    std::mt19937 random_;
    int serverPort_, port_ = 0, listener_ = -1, frame_ = 0;
    bool broken_ = false; // in this frame
    std::list<Connection> connections_;
};

} // namespace Tessar
