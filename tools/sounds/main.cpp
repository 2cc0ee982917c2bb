#include "Wave.h"
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <thread>

// Makes all sounds of the game: `sounds FOLDER`. The build has them written into assets/sound. They are the same on every machine.
int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: sounds FOLDER\n");
        return 2;
    }
    const std::filesystem::path folder = arguments[1];
    std::filesystem::create_directories(folder);

    std::vector<Job> jobs = pieces();  // the long ones first
    for (Job& job : effects()) jobs.push_back(std::move(job));
    std::atomic<size_t> next = 0;
    std::atomic<int> failed = 0;
    const auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();) {
            try {
                jobs[i].make((folder / jobs[i].file).string());
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s: %s\n", jobs[i].file.c_str(), error.what());
                ++failed;
            }
        }
    };
    std::vector<std::thread> others(std::clamp(std::thread::hardware_concurrency(), 1u, 8u) - 1);
    for (std::thread& other : others) other = std::thread(work);
    work();
    for (std::thread& other : others) other.join();
    return failed ? 1 : 0;
}
