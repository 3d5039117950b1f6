#pragma once

namespace Engine {

/// Makes a GL context that needs no window, once for the whole program: for tests and for tools that make
/// pictures.
void MakeHiddenContext();

}  // namespace Engine
