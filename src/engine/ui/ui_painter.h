#pragma once

#include <optional>

#include "engine/render/render_world.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/sprite.h"

namespace Engine {

class Canvas;

/// The painter that graphics use. Boxes that follow each other with the same picture are drawn at once.
class UiPainter {
 public:
  UiPainter(Painter& painter, const Canvas& canvas);
  ~UiPainter() { Flush(); }

  /// Paints an object and everything live below it.
  void PaintTree(SceneObject& object, float alpha = 1);

  // For `Graphic::Paint`. Places are as the painted object sees them, and `uv` is given as its lower left and
  // upper right.

  /// What the boxes that follow show: a picture that is `width` wide as a whole, or nothing but their colour.
  void UsePicture(const Texture* picture, float width = 0, const Material* material = nullptr);
  /// Whether it could be used at once. If not, it is drawn beside the frames from now on.
  bool IsReady(const Texture* picture, float width) const;
  /// `edge` is 0.5 for letters as the font has them, less makes them fatter.
  void UseLetters(const Texture& letters, float edge);

  void AddBox(const Area& place, const Area& uv, const Color& bottom, const Color& top);
  /// The part of a box between two directions from its middle: turns, clockwise from the top.
  void AddPie(const Area& place, const Area& uv, const Color& color, float from, float to);
  /// Flat triangles in one colour.
  void AddMesh(const Mesh& mesh, const Color& color);
  /// Stretched between its borders, if it has any.
  void AddSprite(const Sprite& sprite, const std::string& paint, const Area& place, const Color& color,
                 const Material* material = nullptr);
  /// Until it is taken back, boxes end here.
  void SetCrop(const std::optional<Area>& crop) { _crop = crop; }
  /// Pictures are filled with their tint alone, until the next graphic.
  void SetSilhouette(bool isSilhouette) { _isSilhouette = isSilhouette; }

  void AddObjects(const SceneObject& root);
  /// See `LastPicture`. False when there is none.
  bool AddLastPicture(float alpha);

 private:
  bool HasPictures(SceneObject& object, float alpha);
  int PixelsOf(float width) const;
  void Use(const Texture* picture, const Material& material, int width);
  void MakeRoom(std::size_t corners);
  void AddCorner(const Vector2& place, const Vector2& uv, const Color& color);
  void AddTriangle(int a, int b, int c);  // counted back from the last corner
  Mesh& MaskMesh(const SceneObject& object, float radius);
  void Flush();

  /// Of an element on the screen, -1 to 1; nothing when it reaches behind the viewer.
  std::optional<Area> OnScreen(const SceneObject& object, const Area& area) const;

  Painter& _painter;
  float _pixelsPerUnit;
  Area _seen{Vector2(-1), Vector2(1)};  // of the screen, within the masks

  bool _isRehearsal = false;  // nothing is painted, but its pictures are made
  bool _isReady = true;

  // Of the object that is painted.
  const Matrix* _toWorld = nullptr;
  float _alpha = 1;
  bool _isSilhouette = false;
  std::optional<Area> _crop;

  // Of the batch.
  const Texture* _picture = nullptr;
  const Material* _material = nullptr;
  int _pictureWidth = 0;
  float _edge = 0.5f;
  Mesh* _mesh = nullptr;
};

}  // namespace Engine
