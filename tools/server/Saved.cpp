#include "Saved.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <unistd.h>

Saved readSaved(const std::string& file) {
    if (!std::filesystem::exists(file)) return {};
    std::ifstream in(file, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(in), {}};
    try {
        if (!in) throw Failure("can't read it");
        return fromJson<Saved>(text, file);
    } catch (const Failure& failure) {
        std::string aside = file + ".bad";
        for (int i = 2; std::filesystem::exists(aside); ++i) aside = file + ".bad" + std::to_string(i);
        std::filesystem::rename(file, aside);
        std::cerr << "The server starts anew; its file is kept as " << aside << " (" << failure.what() << ")\n";
        return {};
    }
}

void writeSaved(const std::string& file, const Saved& saved) {
    const auto check = [&](bool done) {
        if (!done) throw Failure("can't write " + file + ": " + std::strerror(errno));
    };
    struct Descriptor {
        int id;
        ~Descriptor() { if (id >= 0) ::close(id); }
    };
    const std::string text = toJson(saved), aside = file + ".new";
    {
        const Descriptor out{::open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
        check(out.id >= 0);
        for (size_t at = 0; at < text.size();) {
            const ssize_t written = ::write(out.id, text.data() + at, text.size() - at);
            check(written > 0 || errno == EINTR);
            if (written > 0) at += size_t(written);
        }
        check(::fsync(out.id) == 0);
    }
    check(::rename(aside.c_str(), file.c_str()) == 0);
    const std::filesystem::path folder = std::filesystem::absolute(file).parent_path();
    const Descriptor place{::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (place.id >= 0) ::fsync(place.id);
}
