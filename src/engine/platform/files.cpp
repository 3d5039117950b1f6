/*
 * Content goes to a neighbouring ".new" file that is then renamed over the real one, so a reader
 * finds either the old file or the new one. What could not be written stays in memory under its
 * path, until a later write of that path succeeds or the file is deleted. Reads and writes refuse
 * an empty path, which is what DataFile gives without a folder.
 */
#include "engine/platform/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

#include "engine/core/log.h"

namespace Engine {

namespace {

std::string& Folder() {
  static std::string folder;
  return folder;
}

/// Waits until a file, or the names in a folder, are on the disk.
bool Sync(const std::filesystem::path& path) {
  // Reading rights are enough for fsync, and a folder can't be opened with more.
  int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return false;
  bool isOk = fsync(file) == 0;
  close(file);
  return isOk;
}

std::map<std::string, std::string> failed;  // what could not be written the last time

bool Write(const std::string& path, const std::string& content, bool waitsForDisk) {
  if (path.empty()) return false;
  std::error_code error;
  auto folder = std::filesystem::path(path).parent_path();
  std::filesystem::create_directories(folder, error);
  auto unfinished = path + ".new";
  std::ofstream stream(unfinished, std::ios::binary);
  stream << content;
  // Closing writes out what is still buffered, so a full disk may show only here. The stream is
  // tested after it for that reason.
  stream.close();
  bool isWritten = stream && (!waitsForDisk || Sync(unfinished));
  if (isWritten) std::filesystem::rename(unfinished, path, error);
  if (isWritten && !error) {
    // The new name is an entry in the folder, which needs a sync of its own to outlast a power
    // failure.
    if (waitsForDisk) Sync(folder);
    failed.erase(path);
    return true;
  }
  // Newer content replaces what was kept for this path, so a retry writes the latest.
  if (failed.insert_or_assign(path, content).second)  // logged once, not every second
    LogError("{} could not be written: nothing is kept", path);
  return false;
}

}  // namespace

void SetDataFolder(std::string folder) {
  Folder() = std::move(folder);
}

std::string DataFile(const std::string& name) {
  return Folder().empty() ? "" : Folder() + "/" + name;
}

std::optional<std::string> ReadFile(const std::string& path) {
  std::error_code error;
  if (path.empty() || !std::filesystem::is_regular_file(path, error)) return {};
  std::ifstream stream(path, std::ios::binary);
  if (!stream) return {};
  return std::string(std::istreambuf_iterator(stream), {});
}

bool SyncFile(const std::string& path) {
  return Sync(path) && Sync(std::filesystem::path(path).parent_path());
}

bool WriteFailedFiles() {
  // Goes through a copy, because Write erases from the map what succeeds.
  for (auto& [path, content] : std::map(failed)) Write(path, content, true);
  return failed.empty();
}
bool WriteFile(const std::string& path, const std::string& content) {
  return Write(path, content, true);
}
bool WriteFileSoon(const std::string& path, const std::string& content) {
  return Write(path, content, false);
}

void DeleteFile(const std::string& path) {
  std::error_code error;
  if (!path.empty()) std::filesystem::remove(path, error);
  // Otherwise the next retry would bring the deleted file back.
  failed.erase(path);
}

}  // namespace Engine
