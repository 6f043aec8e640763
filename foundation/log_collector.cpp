/*
 * Moves lines from print() into a queue, from there into the writer's own list, and then into a
 * text file. Two locks keep slow file work away from the threads that log: one for the queue, one
 * for the file. Where both are held, the file's is taken first, and that order must stay. The
 * first line starts the thread, and Quit() ends it.
 */
#include "foundation/log_collector.h"

#include <chrono>
#include <condition_variable>
#include <ctime>
#include <filesystem>
#include <fmt/chrono.h>
#include <fstream>
#include <mutex>
#include <thread>
#include <vector>

#include "foundation/debugger.h"
#include "platform/prefs/paths.h"

namespace Tessar::utils {
namespace {

std::mutex queueLock; // guards the next four; held for a moment only, as every thread logs
std::vector<std::string> logPrints;
bool openLog = false;
std::jthread gameTimer;
std::condition_variable_any wake;

std::mutex fileLock; // guards the next three, and the file
std::vector<std::string> curPrints;
std::string filePath;
bool isCreate = false;

std::atomic<int> line = 0; // lines in the current file

void WriteRegularly(std::stop_token stop) {
    std::unique_lock lock(queueLock);
    while (!stop.stop_requested()) {
        // Lets go of the lock while it waits. The predicate is never true, so only the elapsed
        // time or a stop request ends the wait.
        wake.wait_for(lock, stop, std::chrono::duration<double, std::milli>(LogCollector::updateTime),
                      [] { return false; });
        if (stop.stop_requested() || !openLog) continue;
        // TextWrite() locks the queue itself, and this mutex cannot be locked twice by one thread.
        lock.unlock();
        LogCollector::TextWrite();
        lock.lock();
    }
}

// 100-nanosecond steps since 1601.
int64_t FileTime() {
    using namespace std::chrono;
    auto sinceEpoch = system_clock::now().time_since_epoch();
    // The clock counts from 1970; the added steps move the start back to 1601.
    return duration_cast<duration<int64_t, std::ratio<1, 10'000'000>>>(sinceEpoch).count() + 116'444'736'000'000'000;
}

} // namespace

std::string LogCollector::fileName;

std::string LocalTimeOfDay() {
    using namespace std::chrono;
    auto now = system_clock::now();
    std::string text = fmt::format("{:%H:%M:%S}", fmt::localtime(system_clock::to_time_t(floor<seconds>(now))));
    // Counts steps of 100 nanoseconds, hence seven digits: 12.3 milliseconds are 123000 steps and
    // print as ".0123000".
    auto fraction = (now - floor<seconds>(now)) / nanoseconds(100);
    return fraction ? fmt::format("{}.{:07}", text, fraction) : text;
}

void LogCollector::print(const std::string& info) {
    if (!logEnabled) return;
    // Must come before the lock, as Close() takes the same one. The count grows only when lines
    // are written, so many lines queued between two writings can carry a file well past the limit.
    if (line > MAX_LINE) Close(true);
    std::lock_guard lock(queueLock);
    logPrints.push_back(info);
    openLog = true;
    if (gameTimer.joinable()) return;
    // Set before the thread starts, as the thread builds its file path from it.
    fileName = (platform::paths::PersistentData() / "LogsFile").string();
    gameTimer = std::jthread(WriteRegularly);
}

void LogCollector::TextWrite() {
    std::string newFile;
    {
        std::lock_guard lock(fileLock);
        {
            std::lock_guard queue(queueLock);
            // Appends, because lines from a failed writing may still be waiting here and have to
            // come first.
            curPrints.insert(curPrints.end(), logPrints.begin(), logPrints.end());
            logPrints.clear();
        }
        if (curPrints.empty()) return;

        std::string text;
        if (!isCreate) {
            CreateLogFile();
            filePath = newFile = fileName + "/" + std::to_string(FileTime()) + fileExtension;
            text = fmt::format("Time: {:%Y-%m-%d %H:%M:%S}\nURL : {}\n", fmt::localtime(std::time(nullptr)), filePath);
        }
        int before = line;
        for (auto& info : curPrints) {
            text += GetNowTitle() + info + "\n";
            ++line;
        }
        std::ofstream file(filePath, std::ios::app);
        if (!(file << text << std::flush)) { // the lines stay for the next time
            // Takes the numbering back too, so the same lines get the same numbers at the next
            // attempt.
            line = before;
            return;
        }
        isCreate = true;
        curPrints.clear();
    }
    // Logged without a lock, as this line comes back to print().
    if (!newFile.empty()) Debugger::Log("create a new file ... " + newFile);
}

void LogCollector::Close(bool isNew) {
    {
        std::lock_guard lock(queueLock);
        // Only pauses the thread's writing: queued lines stay, and the next print() opens it
        // again.
        openLog = false;
    }
    if (!isNew) return;
    std::lock_guard lock(fileLock);
    isCreate = false;
    line = 0;
}

void LogCollector::Quit() {
    // Comes first, so that later calls of print() return at once and do not start a new thread.
    logEnabled = false;
    std::jthread ending;
    {
        std::lock_guard lock(queueLock);
        // Moved out under the lock but joined without it, since the thread needs that lock to wake
        // up and finish.
        ending = std::move(gameTimer);
    }
    if (!ending.joinable()) return;
    ending.request_stop();
    ending.join();
    TextWrite();
    Close(true);
}

void LogCollector::CreateLogFile() {
    std::error_code error; // shows when the file is opened
    std::filesystem::create_directories(fileName, error);
}

// TextWrite() asks before it counts the line, so a file's numbers begin at 0. The time is that of
// the writing.
std::string LogCollector::GetNowTitle() { return fmt::format("[{}][{}] ", line.load(), LocalTimeOfDay()); }

} // namespace Tessar::utils
