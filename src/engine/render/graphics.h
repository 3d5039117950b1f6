#pragma once

#include <epoxy/gl.h>

#include <array>

#include "engine/render/material.h"
#include "engine/render/mesh.h"

// The only layer that touches OpenGL ES 3, for the files of this folder.

namespace Engine {

/// The numbers that all shaders share, in the layout of `shaders/frame.glsl`.
struct FrameNumbers {
  Matrix worldToScreen{1}, worldToView{1}, worldToShadow{1};
  Vector4 toLight{0, 0, -1, 0};  // w: how dark its shadows are
  Vector4 lightColor{1};
  Vector4 ground{0};  // its normal; w: how far along it the ground lies
  Vector4 camera{0};  // its position; w: seconds
  Vector4 screen{0};  // its size in pixels; z, w: of the shadow picture
};

/// A picture to draw into. One with `samples` gets smooth edges, and is copied into one without to be seen.
class Target {
 public:
  Target(int width, int height, GLenum format, int samples = 0, bool hasDepth = false);
  ~Target();
  Target(const Target&) = delete;

  void Bind() const;
  void ResolveTo(const Target& other) const;
  /// Nobody reads what it holds any more: so a phone needn't store it.
  void Forget() const;
  Pixels Read() const;

  const int width, height;
  GLuint texture = 0;

 private:
  GLuint _id = 0;
  std::vector<GLuint> _buffers;
};

/// Draws meshes with materials. It remembers what is set, so that nothing is set twice.
class Graphics {
 public:
  static Graphics& Get();

  /// Everything is drawn by the shader that its material names, or moved by it in the same way and filled
  /// differently.
  enum class Fill { Material, Shadow, Highlight, Count };

  /// Before the first drawing after others may have used the context. Frees what is no longer there.
  void Begin();
  void SetFrame(const FrameNumbers& numbers);
  void SetShadows(GLuint texture) { BindTexture(0, texture); }

  void Use(const Material& material, Fill fill = Fill::Material, const Texture* mainTexture = nullptr,
           int pictureWidth = 0);
  /// Whether its picture is on the graphics card. If not, it is on its way now: see `Texture::isDrawnAhead`.
  bool IsReady(const Texture& texture, int pictureWidth);
  /// Before `Use`: how much of its other forms the next mesh shows.
  void SetWeights(std::span<const float> weights);
  void SetThing(bool receivesShadows, float patternRepeats);  // what differs from thing to thing
  void SetHighlight(float width, const Color& color, bool glows);
  void Draw(const Mesh& mesh, const Matrix& toWorld, int slot = -1);

  void SetBlend(BlendMode mode);
  /// In place of it, for solid things: how much of them is there yet.
  void SetFade(float alpha);
  void SetDepth(bool isTested, bool isWritten);
  enum class Side { Front, Back, Both };
  void SetSide(Side side);

  /// One triangle over the whole target, through a shader in `shaders/`.
  void DrawOver(const Shader& shader, GLuint texture, const Vector2& stride, float alpha = 1);

  struct Counts {
    int draws = 0, triangles = 0, uploads = 0, texels = 0;
  } counts;

 private:
  struct Program;
  struct ShaderPrograms;
  struct MeshBuffers;
  struct TextureCopies;

  const Program& ProgramOf(const Shader& shader, Fill fill, unsigned textures);
  static int WidthOf(const Texture& texture, int pictureWidth);
  GLuint TextureOf(const Texture& texture, int pictureWidth);
  GLuint MissingTextureOf(MissingTexture kind);
  void BindTexture(int unit, GLuint texture);

  Program* _program = nullptr;
  GLuint _frame = 0, _empty = 0;
  std::array<GLuint, 8> _textures{};
  std::array<float, 8> _weights{};
  bool _hasWeights = false;
  std::array<GLuint, 3> _missing{};
  int _blend = -1, _depth = -1, _side = -1;
};

}  // namespace Engine
