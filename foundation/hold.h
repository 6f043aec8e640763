#pragma once

namespace Tessar {

// What several may want to stand still at the same time, such as game time. It goes on when the last of them lets go.
class Held {
public:
    explicit constexpr Held(void (*changed)()) : changed_(changed) {}
    bool Any() const { return count_ > 0; } // somebody holds it
    void EndAll();                          // nobody does any longer, whoever had taken it

private:
    friend class Hold;
    void (*changed_)(); // told after it began to be held, and after it went on
    int count_ = 0;
    int ended_ = 0; // how often all were ended: older holds are worth nothing
};

// Somebody's share in it. A member of whoever needs it: it lets go with its owner. Where something ends, say so all the
// same, as what was dropped stays until the frame is over.
class Hold {
public:
    explicit Hold(Held& what) : what_(what) {}
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;

    void Take(); // once, however often it is called
    void Release();
    void Set(bool on) { on ? Take() : Release(); }
    bool Taken() const { return taken_ && since_ == what_.ended_; }

private:
    Held& what_;
    bool taken_ = false;
    int since_ = 0;
};

} // namespace Tessar
