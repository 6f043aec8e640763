#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>

namespace Tessar::Server {

// Does what takes long, one thing after the other, while the server goes on.
class SideThread {
public:
    using Finish = std::function<void()>; // what is left to do with the result, on the server's thread

    explicit SideThread(std::function<void()> onDone) : onDone_(std::move(onDone)), thread_([this] { Run(); }) {}
    ~SideThread(); // forgets what hasn't begun

    // Left out when the asker has gone before its turn comes.
    std::future<Finish> Do(std::function<Finish()> work, std::weak_ptr<void> asker);

private:
    void Run();

    std::function<void()> onDone_; // after each work
    std::mutex lock_;
    std::condition_variable changed_;
    struct Work {
        std::packaged_task<Finish()> task;
        std::weak_ptr<void> asker;
    };
    std::deque<Work> works_;
    bool over_ = false;
    std::thread thread_; // last, as it uses the others
};

} // namespace Tessar::Server
