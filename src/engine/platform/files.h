#pragma once

#include <optional>
#include <string>

// What the program writes on the device lies in one folder. Without one, as in most tests, nothing is kept.

namespace Engine {

void SetDataFolder(std::string folder);
/// The path of a file in that folder, or "" without one.
std::string DataFile(const std::string& name);

/// Nothing when there is no such file.
std::optional<std::string> ReadFile(const std::string& path);
/// Whole or not at all, also when the program is killed meanwhile: then the old file stays. A failure is
/// logged.
bool WriteFile(const std::string& path, const std::string& content);
void DeleteFile(const std::string& path);

}  // namespace Engine
