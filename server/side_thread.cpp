/*
 * Runs queued works one by one on its own thread. Do queues a work under lock_ and returns a
 * future, Run fulfils it and then calls onDone_.
 */
#include "server/side_thread.h"

namespace Tessar::Server {

SideThread::~SideThread() {
    {
        std::lock_guard hold(lock_);
        over_ = true;
    }
    changed_.notify_one();
    thread_.join();
}

std::future<SideThread::Finish> SideThread::Do(std::function<Finish()> work, std::weak_ptr<void> asker) {
    std::packaged_task<Finish()> task(std::move(work));
    auto result = task.get_future();
    {
        std::lock_guard hold(lock_);
        works_.push_back({std::move(task), std::move(asker)});
    }
    changed_.notify_one();
    return result;
}

void SideThread::Run() {
    std::unique_lock hold(lock_);
    while (true) {
        changed_.wait(hold, [this] { return over_ || !works_.empty(); });
        if (over_) return;
        auto work = std::move(works_.front());
        works_.pop_front();
        // Its future then reports a broken promise, but nobody is left to ask.
        if (work.asker.expired()) continue;
        // Released during the work, so that Do never waits for a hash.
        hold.unlock();
        work.task();
        onDone_();
        hold.lock();
    }
}

} // namespace Tessar::Server
