#pragma once
// Keeps log lines and writes them to a file every few seconds, on a thread of its own.

#include <atomic>
#include <string>

namespace Tessar::utils {

// "12:30:05.1234567"; the fraction is left out when it is zero.
std::string LocalTimeOfDay();

class LogCollector {
public:
    static constexpr double updateTime = 5000; // milliseconds between two writings
    static constexpr int MAX_LINE = 4000;      // a file with more lines gets a successor
    static constexpr const char* fileExtension = ".txt";

    static inline std::atomic<bool> logEnabled = false; // the file switch
    static std::string fileName;                        // the folder of the log files, once there is a line

    static void print(const std::string& info); // queues one line
    static void TextWrite();                    // writes the queued lines now
    static void Close(bool isNew);              // stops writing until the next line; isNew: that one begins a new file
    static void Quit();                         // writes what is left and ends the thread; the switch is off then
    static void CreateLogFile();                // makes sure that the folder exists
    static std::string GetNowTitle();           // number of the next line and time of day
};

} // namespace Tessar::utils
