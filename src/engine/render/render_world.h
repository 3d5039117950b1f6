#pragma once

#include "engine/render/camera.h"
#include "engine/render/renderer.h"

namespace Engine {

/// Draws triangles over the picture so far. For the UI one unit of the world is one pixel, from the lower
/// left corner of the screen, and the viewer looks along the forward axis. Things in the world are seen by
/// the camera.
class Painter {
 public:
  /// A texture is shown in place of the material's `_MainTex`, so pictures share one material. An SVG is
  /// drawn `pictureWidth` pixels wide, to be sharp; 0 takes any size that exists already.
  void Draw(const Mesh& mesh, const Material& material, const Matrix& toWorld,
            const Texture* texture = nullptr, int pictureWidth = 0);

  /// Whether it needn't be drawn first, see `Texture::isDrawnAhead`.
  static bool IsReady(const Texture& texture, int pictureWidth);

  /// What follows is only seen inside this mesh. Masks nest; each ends with a `PopMask` of the same mesh and
  /// matrix.
  void PushMask(const Mesh& mesh, const Matrix& toWorld);
  void PopMask(const Mesh& mesh, const Matrix& toWorld);

  /// Solid things in front of all that was painted so far: all renderers of this object and below it. They
  /// stand in the world of the UI, so they need a scale of as many pixels as a unit shall have. Keep them on
  /// the UI's layer.
  void DrawObjects(const SceneObject& root, float alpha = 1);

  const Matrix& WorldToScreen() const { return _worldToScreen; }  // -1 to 1

 private:
  friend class RenderWorld;
  void DrawMask(const Mesh& mesh, const Matrix& toWorld, bool isPushed);

  Vector2 _screenSize{0};
  Matrix _worldToScreen{1};
  bool _isInWorld = false;
  int _masks = 0;
};

/// Something that paints itself, such as a canvas: over the picture of the cameras, or at a place in the
/// world.
class Overlay {
 public:
  virtual ~Overlay() = default;
  virtual void Paint(Painter& painter) = 0;
  virtual int Order() const { return 0; }  // the highest is painted last
  /// Nearer things hide it then, and it is painted among the see-through things.
  virtual std::optional<Vector3> PlaceInWorld() const { return std::nullopt; }
  /// Nothing of the cameras' picture would be seen, so it isn't made.
  virtual bool HidesWorld() const { return false; }
};

/// Makes the pictures: all live cameras one over the other, then the overlays. Nothing of it runs, and no
/// graphics card is needed, until somebody asks for a picture. A GL context must be current then.
class RenderWorld {
 public:
  static RenderWorld& Get();

  void Add(Overlay& overlay);
  void Remove(Overlay& overlay);

  /// Into the window, as large as the screen.
  void DrawToWindow();
  /// The same as a picture.
  Pixels DrawToPicture();
  void SavePicture(const std::string& pngFile) { WritePng(DrawToPicture(), pngFile); }

  int samples = 4;  // of each pixel: the more, the smoother its edges

  /// Of the last picture.
  struct Counts {
    int objects = 0, draws = 0, triangles = 0, uploads = 0;
  };
  const Counts& LastCounts() const { return _counts; }

 private:
  friend class Painter;
  class Stage;  // all that only matters while drawing
  std::unique_ptr<Stage> _stage;
  std::vector<Overlay*> _overlays;
  Counts _counts;

  RenderWorld();
  ~RenderWorld();
  Stage& Draw();
};

}  // namespace Engine
