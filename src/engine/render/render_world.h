#pragma once

#include "engine/render/camera.h"
#include "engine/render/renderer.h"

namespace Engine {

/// Draws triangles over the picture: for the UI, and for whatever wants to draw itself.
class Painter {
 public:
  /// Pixels of the picture.
  const Vector2& ScreenSize() const;

  /// `toScreen` leads from the mesh to -1 to 1. A texture is shown in place of the material's `_MainTex`: so
  /// pictures share one material. An SVG is drawn `pictureWidth` pixels wide, to be sharp; 0 takes what is
  /// there.
  void Draw(const Mesh& mesh, const Material& material, const Matrix& toScreen,
            const Texture* texture = nullptr, int pictureWidth = 0);

  /// What follows is only seen where this mesh covers: inside it, masks nest. Each ends with `PopMask`, which
  /// needs the same mesh and matrix.
  void PushMask(const Mesh& mesh, const Material& material, const Matrix& toScreen,
                const Texture* texture = nullptr);
  void PopMask(const Mesh& mesh, const Material& material, const Matrix& toScreen,
               const Texture* texture = nullptr);
  /// Pixels from the lower left corner. Cheaper than a mask.
  void SetScissor(const Vector2& lowerLeft, const Vector2& size);
  void ClearScissor();

  /// Solid things in front of all that was painted so far: the renderers of this object and below it.
  void DrawObjects(const SceneObject& root, const Matrix& toView, const Matrix& projection);

 private:
  Vector2 _size{0};
};

/// Something that is painted over the picture of the cameras: a canvas.
class Overlay {
 public:
  virtual ~Overlay() = default;
  virtual int Order() const { return 0; }  // the highest is painted last
  virtual void Paint(Painter& painter) = 0;
};

/// Makes the pictures: all live cameras one over the other, then the overlays. Nothing of it runs, and no
/// graphics card is needed, until somebody asks for a picture.
class RenderWorld {
 public:
  static RenderWorld& Get();

  void Add(Overlay& overlay);
  void Remove(Overlay& overlay);

  /// Into the window, as large as the screen. Its GL context must be current.
  void Draw();
  /// The same into a file.
  void SavePicture(const std::string& file);

 private:
  std::vector<Overlay*> _overlays;
};

}  // namespace Engine
