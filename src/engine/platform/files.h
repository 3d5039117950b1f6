#pragma once

#include <optional>
#include <string>

// Everything that the program writes on the device lies in one folder. Without one, as in most tests, nothing
// is kept.

namespace Engine {

void SetDataFolder(std::string folder);
/// The path of a file in that folder, or "" without one.
std::string DataFile(const std::string& name);

/// Nothing when there is no such file.
std::optional<std::string> ReadFile(const std::string& path);
/// Whole or not at all, even if the program is killed or the power fails meanwhile: then the old file stays.
/// Waits for the disk, which may take a frame or two. A failure is logged.
bool WriteFile(const std::string& path, const std::string& content);
/// Doesn't wait. A kill can't harm it, but a power failure can, until it is synced.
bool WriteFileSoon(const std::string& path, const std::string& content);
/// Tries again what could not be written, as not everything is written twice. False while that fails: the disk may be full.
bool WriteFailedFiles();
/// Waits until the file is on the disk, under its name.
bool SyncFile(const std::string& path);
void DeleteFile(const std::string& path);

}  // namespace Engine
