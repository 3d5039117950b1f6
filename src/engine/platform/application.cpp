#include "engine/platform/application.h"

#include <elf.h>
#include <fmt/format.h>
#include <link.h>

namespace Engine {

/// The linker has put a checksum of the whole program into a note.
static std::string FindBuildId() {
  std::string id;
  auto look = [](dl_phdr_info* program, std::size_t, void* found) {
    for (int i = 0; i < program->dlpi_phnum; ++i) {
      auto& part = program->dlpi_phdr[i];
      if (part.p_type != PT_NOTE) continue;
      auto* at = reinterpret_cast<const unsigned char*>(program->dlpi_addr + part.p_vaddr);
      for (auto* end = at + part.p_memsz; at + sizeof(ElfW(Nhdr)) < end;) {
        auto& note = *reinterpret_cast<const ElfW(Nhdr)*>(at);
        auto* content = at + sizeof note + ((note.n_namesz + 3) & ~3u);
        if (note.n_type == NT_GNU_BUILD_ID)
          for (unsigned k = 0; k < note.n_descsz; ++k)
            *static_cast<std::string*>(found) += fmt::format("{:02x}", content[k]);
        at = content + ((note.n_descsz + 3) & ~3u);
      }
    }
    return 1;  // the first is the program itself
  };
  dl_iterate_phdr(look, &id);
  return id.empty() ? "1" : id;
}

std::string Application::buildId = FindBuildId();

}  // namespace Engine
