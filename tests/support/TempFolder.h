/*
 * Makes a uniquely named folder in the wanted place, or in the system's temporary one if that is
 * no directory, and deletes it in the destructor.
 */
#pragma once
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

// A folder of its own for one test.
struct TempFolder {
    explicit TempFolder(const std::filesystem::path& wanted = {}) {
        const auto in = std::filesystem::is_directory(wanted) ? wanted : std::filesystem::temp_directory_path();
        std::string name = (in / "data-XXXXXX").string();
        // The slash lets file names be appended as they are.
        path = std::string(mkdtemp(name.data())) + '/';
    }
    ~TempFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    std::string read(const std::string& name) const {
        std::ifstream file(path + name, std::ios::binary);
        std::ostringstream content;
        content << file.rdbuf();
        // An empty file gives an empty string: only `content` fails then, not `file`.
        return file ? content.str() : "(no file)";
    }
    void write(const std::string& name, std::string_view content) const { std::ofstream(path + name, std::ios::binary) << content; }
    bool has(const std::string& name) const { return std::filesystem::exists(path + name); }

    std::string path;
};
