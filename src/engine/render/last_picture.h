#pragma once

namespace Engine {

class Target;

/// What the player saw last can be painted again, over what comes next:
///
///   LastPicture::Keep();
///   ...                           // the scene changes
///   LastPicture::Draw(0.5f);      // while an overlay paints
class LastPicture {
 public:
  /// Nothing is kept when the last picture is older than a moment.
  static void Keep();
  /// Over the whole screen. False when there is nothing.
  static bool Draw(float alpha);

 private:
  friend class RenderWorld;
  /// The next picture is about to take the place of this one.
  static void OnNext(const Target& picture);
  /// The screen has changed its size.
  static void Drop();
};

}  // namespace Engine
