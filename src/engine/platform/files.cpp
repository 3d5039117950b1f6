#include "engine/platform/files.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>

#include "engine/core/log.h"

namespace Engine {

namespace {

std::string& Folder() {
  static std::string folder;
  return folder;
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

bool WriteFile(const std::string& path, const std::string& content) {
  if (path.empty()) return false;
  std::error_code error;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
  auto unfinished = path + ".new";
  std::ofstream stream(unfinished, std::ios::binary);
  stream << content;
  stream.close();
  if (stream) std::filesystem::rename(unfinished, path, error);
  static std::set<std::string> failed;  // told once, not every second
  if (stream && !error) return failed.erase(path), true;
  if (failed.insert(path).second) LogError("{} could not be written: nothing is kept", path);
  return false;
}

void DeleteFile(const std::string& path) {
  std::error_code error;
  if (!path.empty()) std::filesystem::remove(path, error);
}

}  // namespace Engine
