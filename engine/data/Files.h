// Whole files. Works on any thread.
#pragma once
#include <optional>

#include "engine/data/Bytes.h"

// Throws when the file can't be read.
std::string readFile(const std::string& path);
// None when there is no such file.
std::optional<std::string> readFileIfPresent(const std::string& path);

enum class FileAccess { usual, ownerOnly };

// Writes beside the file and puts the new one in its place at the end: whatever happens, either the old or the new
// content is there. Makes missing folders.
void writeFile(const std::string& path, std::string_view content, FileAccess access = FileAccess::usual);
inline void writeFile(const std::string& path, ByteView content) { writeFile(path, textOf(content)); }
