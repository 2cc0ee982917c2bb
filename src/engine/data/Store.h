#pragma once
#include "engine/base/Containers.h"
#include <functional>
#include <optional>

// Files of the writable folder. The main thread says what a file shall hold; one writer thread puts it there: written
// aside, flushed, renamed, so that a kill at any moment leaves the old or the new file. Files put in one frame are
// replaced one after the other with nothing between.
class Store {
public:
    explicit Store(std::string folder);
    ~Store();                                          // waits for the writer

    // `seal` runs on the writer thread, e.g. to encipher; what did not change since the last time is not written.
    void put(const std::string& name, std::string content, std::function<std::string(std::string)> seal = {});
    void remove(const std::string& name);
    // What the file holds, or will hold once the writer is done. None when there is no such file.
    std::optional<std::string> get(const std::string& name);
    bool has(const std::string& name);
    void keepAside(const std::string& name);           // a file that can't be read: kept as "name.bad", "name.bad2", ...

    void frame();                                      // hands this frame's files to the writer
    bool flush();                                      // waits until all is on the disk; false when a write failed
    const std::string& folder() const { return root; }

private:
    struct Writer;
    std::string root;
    std::unique_ptr<Writer> writer;
};
