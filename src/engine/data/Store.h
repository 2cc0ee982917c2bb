#pragma once
#include "engine/base/Containers.h"
#include <functional>
#include <optional>

// Files of the writable folder. The main thread says what a file shall hold; one writer thread puts it there. The files
// of one frame count all or none, also after a kill: they are written aside and flushed, then a list of them is put
// down, then they are renamed. A start that finds the list finishes the renames.
class Store {
public:
    struct InUse : Failure { using Failure::Failure; };

    // Throws InUse while another store has the folder, and Failure when this user may not read it or one of its files.
    explicit Store(std::string folder);
    ~Store();                                          // waits for the writer

    // `seal` makes the file's bytes out of the content, e.g. enciphers it. It runs on the writer thread, and on the main one when
    // get() asks for a file that isn't written yet. What did not change since the last time is not written.
    void put(const std::string& name, std::string content, std::function<std::string(std::string)> seal = {});
    void remove(const std::string& name);
    // What the file holds, or will hold once the writer is done. None when there is no such file, or when the disk can't give
    // it: then it is renamed to "name.bad".
    std::optional<std::string> get(const std::string& name);
    bool has(const std::string& name);
    void copyAside(const std::string& name);           // a file that is not sound: kept as "name.bad", "name.bad2", ...
    void keepAside(const std::string& name);           // the same, and it is removed

    bool changed() const;                              // something was put or removed in this frame
    void frame();                                      // hands this frame's files to the writer
    bool flush();                                      // waits until all is on the disk; false when a write failed
    uint64_t round() const;                            // the number of the latest handing over
    bool holds(uint64_t round) const;                  // all that was handed over until that one is on the disk
    bool failing() const;                              // the disk refused the last files; they go again with the next
    const std::string& folder() const { return root; }

private:
    struct Writer;
    std::string freeNameBeside(const std::string& name);
    std::string root;
    std::unique_ptr<Writer> writer;
};
