#pragma once

#include <cstdlib>
#include <new>

// Counts how often the program asks for memory. For the one source file of a benchmark.

static int allocations = 0;

void* operator new(std::size_t size) {
  ++allocations;
  if (auto* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}
