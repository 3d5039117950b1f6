#pragma once

#include <epoxy/gl.h>

/// From here on nothing is drawn any more, and what is measured is what the program itself does for a picture.
/// Call it once a context exists and a first picture has been drawn.
inline void LeaveOutRasteriser() {
  epoxy_glDrawElements = [](GLenum, GLsizei, GLenum, const void*) {};
  epoxy_glDrawArrays = [](GLenum, GLint, GLsizei) {};
  epoxy_glClear = [](GLbitfield) {};
  epoxy_glBlitFramebuffer = [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {};
  epoxy_glReadPixels = [](GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, void*) {};
}
