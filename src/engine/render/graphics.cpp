/*
 * Draws meshes with OpenGL ES 3.0 shaders, and keeps what meshes, textures and shaders need on the
 * graphics card in their `_gpu`, made at first use. A frame starts with `Begin`. For a thing with
 * forms `SetWeights` comes before `Use`, and `Use` before `SetThing`, `SetHighlight` and `Draw`,
 * which write to the program it chose. The bound program, textures, blending, depth and side are
 * remembered to spare repeated calls, and version numbers tell when to upload again. `Target` is a
 * picture to draw into.
 */
#include "engine/render/graphics.h"

#include <algorithm>
#include <cstring>
#include <glm/gtc/type_ptr.hpp>
#include <stdexcept>

namespace Engine {

namespace {

/// Resources whose owners are gone. They are freed by the next drawing, as owners can end at any time, even
/// without a context.
struct Dropped {
  std::vector<GLuint> textures, buffers, arrays;
};
// Not destroyed at exit, so that owners which end after `main` can still add to it.
Dropped& DroppedOnes() {
  static auto& dropped = *new Dropped;
  return dropped;
}

// Joins the version line, the defines and the files into one source. `#line` restarts the count in
// front of each file and gives its index, so that a mistake is reported by file and by the line
// within it.
GLuint Compile(GLenum kind, const std::vector<std::string>& files, const std::string& defines) {
  std::string source = "#version 300 es\nprecision highp float;\n" + defines;
  for (std::size_t i = 0; i < files.size(); ++i) {
    auto text = ReadAsset("shaders/" + files[i]);
    // The compiler would find the mistake in the file behind it.
    if (!text.ends_with('\n') || std::ranges::count(text, '{') != std::ranges::count(text, '}'))
      throw std::runtime_error("shaders/" + files[i] + ": this shader breaks off in its middle");
    source += "\n#line 1 " + std::to_string(i) + "\n" + text;
  }
  GLuint shader = glCreateShader(kind);
  auto* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint isGood = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
  if (isGood) return shader;
  char log[2048] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  std::string mistake(log, std::strcspn(log, "\n"));  // "2:14(3): ...", where 2 is the file
  // The first number in the log is taken for the file's index. One beyond the list leaves the file
  // out of the message.
  auto file = std::strtoul(log + std::strcspn(log, "0123456789"), nullptr, 10);
  throw std::runtime_error((file < files.size() ? "shaders/" + files[file] + ": " : "") + mistake);
}

}  // namespace

// One linked variant of a shader, with its uniforms looked up once. A place of -1 means that the
// variant doesn't use the uniform; GL ignores writes to -1, so many setters don't check for it.
struct Graphics::Program {
  GLuint id = 0;
  GLint toWorld = -1, inflate = -1, highlight = -1, glows = -1, stride = -1, thing = -1, weights = -1,
        corners = -1;
  struct Value {
    GLint at, place;  // `place` of a texture's scale and offset
    Shader::Property property;
  };
  std::vector<Value> values;  // that it uses
  // Numbers stay in the program between draws. `Use` skips them when the version is the same, so
  // two materials with different numbers must not share a version.
  int shownVersion = -1;      // of the material

  /// `textures` has a bit for each texture that is there. The shader leaves out the others: `#ifdef
  /// HAS_MainTex`.
  static constexpr unsigned hasForms = 1u << 31;
  // Its id stays 0, at which `Draw` and `DrawOver` return early.
  Program() = default;  // draws nothing
  Program(const Shader& shader, Fill fill, unsigned textures) {
    // Bit 31 stands for the forms, so places of textures must stay below it. With `_MainTex` at
    // place 0, a mask of 1 defines `HAS_MainTex`.
    std::string defines = textures & hasForms ? "#define HAS_FORMS\n" : "";
    for (auto& property : shader.Properties())
      if (property.kind == Shader::Kind::Texture && textures >> property.place & 1)
        defines += "#define HAS" + PropertyName(property.id) + "\n";
    auto& files = shader.GetFiles();
    auto fragment = files.fragment;
    // Shadows and highlights keep the shader's own vertex files, so that their outline follows the
    // thing's shape.
    if (fill == Fill::Shadow) fragment = {"frame.glsl", "caster.frag"};
    if (fill == Fill::Highlight) fragment = {"frame.glsl", "highlight.frag"};
    id = glCreateProgram();
    glAttachShader(id, Compile(GL_VERTEX_SHADER, files.vertex, defines));
    glAttachShader(id, Compile(GL_FRAGMENT_SHADER, fragment, defines));
    glLinkProgram(id);
    GLint isGood = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &isGood);
    char log[2048] = "";
    glGetProgramInfoLog(id, sizeof log, nullptr, log);
    if (!isGood)
      throw std::runtime_error((fragment.empty() ? "a shader without `fragment`" : fragment.back()) + ": " +
                               log);

    toWorld = At("toWorld"), inflate = At("inflate"), highlight = At("highlight"), glows = At("glows"),
    stride = At("stride");
    thing = At("thing"), weights = At("weights"), corners = At("corners");
    // Binding point 0 is where `Begin` puts the buffer that `SetFrame` fills.
    if (auto block = glGetUniformBlockIndex(id, "Frame"); block != GL_INVALID_INDEX)
      glUniformBlockBinding(id, block, 0);
    // `glUniform` writes to the program in use. It stays in use afterwards, which `ProgramOf`
    // counts on.
    glUseProgram(id);
    // Unit 0 holds the shadows, or the picture of `DrawOver`. A material's textures follow from 1
    // on, so places 0 to 4 fit below the forms at 6. Unit 7 is for making and uploading.
    glUniform1i(At("shadows"), 0);
    glUniform1i(At("forms"), 6);
    // Stands until `SetThing` is called: shadows are received, and the pattern repeats once.
    glUniform2f(thing, 1, 1);
    for (auto& property : shader.Properties()) {
      auto& name = PropertyName(property.id);
      Value value{At(name.c_str()), At((name + "Place").c_str()), property};
      if (value.at < 0) continue;
      if (property.kind == Shader::Kind::Texture) glUniform1i(value.at, property.place + 1);
      values.push_back(value);
    }
  }
  GLint At(const char* name) const { return glGetUniformLocation(id, name); }
};

struct Graphics::ShaderPrograms : GpuResource {
  std::map<std::pair<Fill, unsigned>, std::unique_ptr<Program>> programs;
};

// Leaves the new texture bound to the active unit. Callers switch to unit 7 first, so that the
// textures bound for drawing stay in place.
static GLuint MakeTexture(bool isSmooth, bool repeats, bool hasLevels) {
  GLuint id = 0;
  glGenTextures(1, &id);
  glBindTexture(GL_TEXTURE_2D, id);
  GLint filter = isSmooth ? GL_LINEAR : GL_NEAREST, wrap = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasLevels ? GL_LINEAR_MIPMAP_LINEAR : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  return id;
}

struct Graphics::MeshBuffers : GpuResource {
  GLuint array = 0, vertices = 0, indices = 0, forms = 0;
  int version = -1;
  // In bytes, as `Upload` compares them.
  std::size_t vertexRoom = 0, indexRoom = 0;

  // The vertex array records the index buffer, and for each attribute the vertex buffer bound at
  // this moment. `Upload` may later give the same buffers new storage without repeating this.
  MeshBuffers() {
    glGenVertexArrays(1, &array);
    glGenBuffers(1, &vertices);
    glGenBuffers(1, &indices);
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    auto attribute = [](GLuint place, int size, GLenum type, bool isNormalised, std::size_t offset) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place, size, type, isNormalised, sizeof(Vertex), reinterpret_cast<void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, false, offsetof(Vertex, position));
    attribute(1, 3, GL_FLOAT, false, offsetof(Vertex, normal));
    attribute(2, 2, GL_FLOAT, false, offsetof(Vertex, uv));
    attribute(3, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
  }
  // Makes no GL call, as there may be no context now; `Begin` deletes the names later.
  ~MeshBuffers() override {
    auto& dropped = DroppedOnes();
    dropped.arrays.push_back(array);
    dropped.buffers.insert(dropped.buffers.end(), {vertices, indices});
    if (forms) dropped.textures.push_back(forms);
  }
  /// How far each corner moves and its normal turns, form by form, in rows of `formsWidth`.
  void UploadForms(const Mesh& mesh) {
    // Each corner takes two texels: its movement, then the change of its normal. With 600 corners,
    // corner 5 of form 1 starts at texel 2 * (600 + 5) = 1210, which is column 186 of row 1.
    std::vector<Vector4> texels;
    for (auto& form : mesh.forms)
      for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
        texels.emplace_back(form.positions[i] - mesh.vertices[i].position, 0);
        texels.emplace_back(form.normals[i] - mesh.vertices[i].normal, 0);
      }
    // Rounded up to whole rows, because the upload reads full ones: 2400 texels take 3 rows, and
    // the list grows to 3072.
    auto height = (texels.size() + formsWidth - 1) / formsWidth;
    texels.resize(height * formsWidth);
    if (!forms) forms = MakeTexture(false, false, false);
    glBindTexture(GL_TEXTURE_2D, forms);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, formsWidth, static_cast<GLsizei>(height), 0, GL_RGBA, GL_FLOAT,
                 texels.data());
  }
  static constexpr int formsWidth = 1024;
  template <class List>
  static void Upload(GLenum target, const List& list, std::size_t& room) {
    auto size = list.size() * sizeof list[0];
    // Grows by half more than needed: 1000 bytes get room for 1500, and a later list of up to 1500
    // goes into the same storage. The room doesn't shrink.
    if (size > room) {
      room = size + size / 2;
      glBufferData(target, static_cast<GLsizeiptr>(room), nullptr, GL_DYNAMIC_DRAW);
    }
    if (size > 0) glBufferSubData(target, 0, static_cast<GLsizeiptr>(size), list.data());
  }
};

struct Graphics::TextureCopies : GpuResource {
  struct Copy {
    GLuint id;
    int width;
  };
  std::vector<Copy> copies;  // what was seen last stands last
  int version = -1;

  auto Find(int width) {
    return std::ranges::find_if(copies, [=](auto& copy) { return Texture::Serves(copy.width, width); });
  }

  void DropOldest() {
    // Needs at least one copy. The front is the one whose last use is longest ago, as `TextureOf`
    // moves a copy to the end when it is used.
    DroppedOnes().textures.push_back(copies.front().id);
    copies.erase(copies.begin());
  }
  void Drop() {
    for (auto& copy : copies) DroppedOnes().textures.push_back(copy.id);
    copies.clear();
  }
  ~TextureCopies() override { Drop(); }
};

Graphics& Graphics::Get() {
  static auto& graphics = *new Graphics;
  return graphics;
}

// Needs a current context, and must come before the other drawing of a frame: it frees what was
// dropped, forgets the remembered state and restarts the counts.
void Graphics::Begin() {
  auto& [textures, buffers, arrays] = DroppedOnes();
  glDeleteTextures(static_cast<GLsizei>(textures.size()), textures.data());
  glDeleteBuffers(static_cast<GLsizei>(buffers.size()), buffers.data());
  glDeleteVertexArrays(static_cast<GLsizei>(arrays.size()), arrays.data());
  textures.clear(), buffers.clear(), arrays.clear();

  _program = nullptr;
  // GL may give a deleted name to a new texture. If the old name were remembered, `BindTexture`
  // would take the new one for bound and skip it.
  _textures.fill(0);
  // No mode has the value -1, so the next call of each setter reaches GL.
  _blend = _depth = _side = -1;
  counts = {};
  if (!_frame) glGenBuffers(1, &_frame);
  if (!_empty) glGenVertexArrays(1, &_empty);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, _frame);
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_STENCIL_TEST);
  // Rows of pixels lie without gaps. At GL's default of 4, a one-channel row 5 texels wide would
  // be read as 8 bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

void Graphics::SetFrame(const FrameNumbers& numbers) {
  glBindBuffer(GL_UNIFORM_BUFFER, _frame);
  // Copied byte for byte, so the layout of `FrameNumbers` has to match the block `Frame` in the
  // shaders.
  glBufferData(GL_UNIFORM_BUFFER, sizeof numbers, &numbers, GL_DYNAMIC_DRAW);
}

// Finds the variant for this fill and set of textures, or builds it at first use, and leaves it in
// use. A new combination therefore costs compiling in the middle of a frame.
const Graphics::Program& Graphics::ProgramOf(const Shader& shader, Fill fill, unsigned textures) {
  if (!shader._gpu) shader._gpu = std::make_unique<ShaderPrograms>();
  auto& program = static_cast<ShaderPrograms&>(*shader._gpu).programs[{fill, textures}];
  if (!program) {
    try {
      program = std::make_unique<Program>(shader, fill, textures);
    } catch (const std::runtime_error& error) {  // a file of it is damaged
      // When forgiving, an empty program takes the variant's place, so its damage is told once and
      // not at each draw. Otherwise the entry stays null, and the next use tries again.
      if (!DataReader::isForgiving) throw;
      TellDamage(error.what());
      program = std::make_unique<Program>();
      glUseProgram(0);
    }
    // The constructor or the line above has already changed GL's program, so the exchange below
    // must find it unchanged.
    _program = program.get();  // the new one is in use
  }
  if (std::exchange(_program, program.get()) != program.get()) glUseProgram(program->id);
  return *program;
}

void Graphics::BindTexture(int unit, GLuint texture) {
  // Returns before switching units, so callers can't rely on `unit` being the active one
  // afterwards.
  if (std::exchange(_textures[static_cast<std::size_t>(unit)], texture) == texture) return;
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(GL_TEXTURE_2D, texture);
}

GLuint Graphics::MissingTextureOf(MissingTexture kind) {
  auto& id = _missing[static_cast<std::size_t>(kind)];
  if (id) return id;
  static constexpr std::uint8_t colors[3][4] = {{255, 255, 255, 255}, {0, 0, 0, 0}, {128, 128, 255, 255}};
  glActiveTexture(GL_TEXTURE7);
  id = MakeTexture(false, true, false);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               colors[static_cast<int>(kind)]);
  // `MakeTexture` has bound it to unit 7, past `BindTexture`, so the memory of that unit is
  // corrected here.
  return _textures[7] = id;
}

/// A picture is drawn once for all sizes, with smaller levels, or else for the widths at which it is seen.
int Graphics::WidthOf(const Texture& texture, int pictureWidth) {
  // 0 stands for the single copy that serves all sizes.
  return texture._source.file.ends_with(".svg") ? std::min(pictureWidth, texture.Widest()) : 0;
}

// Tells whether the texture can be drawn without a wait, and uploads it on the way if it is
// prepared and the frame has room for it. Textures written by the program are ready at once.
bool Graphics::IsReady(const Texture& texture, int pictureWidth) {
  if (!texture._texels.empty()) return true;
  pictureWidth = WidthOf(texture, pictureWidth);
  auto* copies = static_cast<TextureCopies*>(texture._gpu.get());
  if (copies && copies->Find(pictureWidth) != copies->copies.end()) return true;
  constexpr int mostTexels = 250'000;  // in a frame
  // Checked before the upload and not against its size: a picture of 1024 by 1024 still passes as
  // the first of a frame, and the next new one waits.
  if (!texture.IsDrawn(pictureWidth) || counts.texels > mostTexels) return false;
  TextureOf(texture, pictureWidth);
  return true;
}

// Returns a copy that suits the width, uploading it if there is none. While that width is still
// being prepared, the copy used last may stand in for it.
GLuint Graphics::TextureOf(const Texture& texture, int pictureWidth) {
  if (!texture._gpu) texture._gpu = std::make_unique<TextureCopies>();
  auto& copies = static_cast<TextureCopies&>(*texture._gpu);
  auto& source = texture._source;
  bool isWritten = !texture._texels.empty();
  pictureWidth = isWritten ? 0 : WidthOf(texture, pictureWidth);
  if (copies.version == texture._version)
    if (auto copy = copies.Find(pictureWidth); copy != copies.copies.end()) {
      // Moves the copy found to the end and keeps the order of the others: from a, b, c, using b
      // gives a, c, b.
      std::rotate(copy, copy + 1, copies.copies.end());
      return copies.copies.back().id;
    }

  // Another width of it serves until this one is drawn.
  if (!isWritten && Texture::isDrawnAhead && !copies.copies.empty() && !texture.IsDrawn(pictureWidth))
    return copies.copies.back().id;

  ++counts.uploads;
  glActiveTexture(GL_TEXTURE7);
  // The binds below go past `BindTexture`, so what it remembers of unit 7 no longer holds.
  _textures[7] = 0;
  if (isWritten) {
    auto [width, height] = std::pair(texture._size.x, texture._size.y);
    bool isPlain = texture._channels == 1;
    if (copies.copies.empty())
      copies.copies.push_back({MakeTexture(source.isSmooth, source.repeats, false), 0});
    glBindTexture(GL_TEXTURE_2D, copies.copies[0].id);
    // Unlike `glTexStorage2D`, this may be repeated for the same texture with another size, as
    // happens when the program writes it anew.
    glTexImage2D(GL_TEXTURE_2D, 0, isPlain ? GL_R8 : GL_RGBA8, width, height, 0, isPlain ? GL_RED : GL_RGBA,
                 GL_UNSIGNED_BYTE, texture._texels.data());
    copies.version = texture._version;
    return copies.copies[0].id;
  }
  // Copies of an earlier version show the old picture, whatever their width.
  if (copies.version != texture._version) copies.Drop();
  if (copies.copies.size() >= Texture::mostWidths) copies.DropOldest();
  copies.version = texture._version;
  auto levels = texture.Take(pictureWidth);
  copies.copies.push_back(
      {MakeTexture(source.isSmooth, source.repeats, pictureWidth == 0 && source.isSmooth), pictureWidth});
  // Reserves exactly the levels that `Take` returned, the first being the largest. `MakeTexture`
  // has just bound the texture that this fills.
  glTexStorage2D(GL_TEXTURE_2D, static_cast<GLsizei>(levels.size()), GL_RGBA8, levels[0].width,
                 levels[0].height);
  for (GLint level = 0; auto& [width, height, rgba] : levels) {
    glTexSubImage2D(GL_TEXTURE_2D, level++, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
    // Smaller levels count too. `IsReady` compares the sum with its limit.
    counts.texels += width * height;
  }
  return copies.copies.back().id;
}

// Chooses the shader variant by the textures that are there, binds them and sets the material's
// numbers. `mainTexture`, if given, replaces the material's own `_MainTex`.
void Graphics::Use(const Material& material, Fill fill, const Texture* mainTexture, int pictureWidth) {
  static const int mainId = PropertyId("_MainTex");
  unsigned textures = 0;
  for (auto& property : material.GetShader()->Properties()) {
    // Shadow and highlight variants get no texture bits, so materials with different textures
    // share them.
    if (fill != Fill::Material || property.kind != Shader::Kind::Texture) continue;
    bool isThere = (mainTexture && property.id == mainId) ||
                   material._textures[static_cast<std::size_t>(property.place)].texture;
    textures |= static_cast<unsigned>(isThere) << property.place;
  }
  // This is why `SetWeights` has to come first: the forms need a variant of their own.
  if (_hasWeights) textures |= Program::hasForms;
  auto& program = const_cast<Program&>(ProgramOf(*material.GetShader(), fill, textures));
  // Spares the numbers alone. Textures are bound again in any case, since their units are shared
  // by all programs.
  bool isSet = std::exchange(program.shownVersion, material.Version()) == material.Version();
  for (auto& [at, place, property] : program.values) {
    auto index = static_cast<std::size_t>(property.place);
    if (property.kind == Shader::Kind::Texture) {
      auto& slot = material._textures[index];
      auto* texture = mainTexture && property.id == mainId ? mainTexture
                      : slot.texture                       ? &*slot.texture
                                                           : nullptr;
      // For a texture, `size` holds no length but says which `MissingTexture` replaces it.
      BindTexture(property.place + 1, texture ? TextureOf(*texture, pictureWidth)
                                              : MissingTextureOf(static_cast<MissingTexture>(property.size)));
      if (!isSet && place >= 0) glUniform4f(place, slot.scale.x, slot.scale.y, slot.offset.x, slot.offset.y);
    } else if (isSet) {
      continue;
    } else if (property.kind == Shader::Kind::Float) {
      glUniform1f(at, material._numbers[index]);
    } else {
      // `size` counts floats, and the uniform takes vectors of 4: a size of 8 sends two.
      glUniform4fv(at, property.size / 4, &material._numbers[index]);
    }
  }
}

void Graphics::SetWeights(std::span<const float> weights) {
  // Weights beyond the array are dropped, and those not given count as 0. If all are 0, the
  // variant without forms is used.
  _weights.fill(0);
  std::copy_n(weights.begin(), std::min(weights.size(), _weights.size()), _weights.begin());
  _hasWeights = std::ranges::any_of(_weights, [](float weight) { return weight != 0; });
}

void Graphics::SetThing(bool receivesShadows, float patternRepeats) {
  glUniform2f(_program->thing, receivesShadows ? 1 : 0, patternRepeats);
}

void Graphics::SetHighlight(float width, const Color& color, bool glows) {
  glUniform1f(_program->inflate, width);
  // Colours are multiplied by their alpha beforehand, as `BlendMode::Alpha` expects: red at half
  // alpha becomes 0.5, 0, 0, 0.5.
  glUniform4f(_program->highlight, color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glUniform1f(_program->glows, glows);
}

// Draws one slot of the mesh, or the whole of it when `slot` is below 0, with the program of the
// last `Use`.
void Graphics::Draw(const Mesh& mesh, const Matrix& toWorld, int slot) {
  if (mesh.indices.empty() || !_program->id) return;
  if (!mesh._gpu) mesh._gpu = std::make_unique<MeshBuffers>();
  auto& buffers = static_cast<MeshBuffers&>(*mesh._gpu);
  // Bound before the uploads, because the index buffer belongs to the vertex array that is bound.
  glBindVertexArray(buffers.array);
  if (std::exchange(buffers.version, mesh._version) != mesh._version) {
    ++counts.uploads;
    glBindBuffer(GL_ARRAY_BUFFER, buffers.vertices);
    MeshBuffers::Upload(GL_ARRAY_BUFFER, mesh.vertices, buffers.vertexRoom);
    MeshBuffers::Upload(GL_ELEMENT_ARRAY_BUFFER, mesh.indices, buffers.indexRoom);
    if (mesh.HasForms()) {
      glActiveTexture(GL_TEXTURE7);
      _textures[7] = 0;
      buffers.UploadForms(mesh);
    }
  }
  if (_program->weights >= 0) {
    BindTexture(6, buffers.forms);
    glUniform1fv(_program->weights, static_cast<GLsizei>(_weights.size()), _weights.data());
    glUniform2i(_program->corners, static_cast<GLint>(mesh.vertices.size()),
                static_cast<GLint>(mesh.forms.size()));
  }
  // `slots` holds where the slots after the first begin. With 120 indices and slots at 30 and 90,
  // slot 0 runs from 0 to 30, slot 1 to 90 and slot 2 to 120. Slot 3 starts and ends at 120, so it
  // draws nothing.
  auto edge = [&](int i) {
    if (i <= 0) return 0;
    return i > std::ssize(mesh.slots) ? static_cast<int>(mesh.indices.size())
                                      : mesh.slots[static_cast<std::size_t>(i - 1)];
  };
  int first = slot < 0 ? 0 : edge(slot),
      last = slot < 0 ? static_cast<int>(mesh.indices.size()) : edge(slot + 1);
  glUniformMatrix4fv(_program->toWorld, 1, GL_FALSE, glm::value_ptr(toWorld));
  // The offset counts bytes, not indices. Indices have 16 bits, so a corner's number can be 65535
  // at the highest.
  glDrawElements(GL_TRIANGLES, last - first, GL_UNSIGNED_SHORT,
                 reinterpret_cast<void*>(static_cast<std::size_t>(first) * sizeof(mesh.indices[0])));
  ++counts.draws;
  counts.triangles += (last - first) / 3;
  // Weights serve one draw. The next thing starts without forms unless `SetWeights` is called
  // again.
  _hasWeights = false;
}

void Graphics::SetBlend(BlendMode mode) {
  if (std::exchange(_blend, static_cast<int>(mode)) == static_cast<int>(mode)) return;
  if (mode == BlendMode::None) return glDisable(GL_BLEND);
  glEnable(GL_BLEND);
  if (mode == BlendMode::Alpha) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  if (mode == BlendMode::Add) glBlendFunc(GL_ONE, GL_ONE);
  // Source times background, plus background times what alpha leaves. A background of 0.8 under
  // 0.25 with alpha 0.5 gives 0.2 + 0.4 = 0.6; a clear source changes nothing.
  if (mode == BlendMode::Multiply) glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
}

// Mixes by one alpha for the whole picture, whatever its own alpha is: 0.25 takes a quarter of the
// new and three quarters of the old. From 1 on, it simply covers.
void Graphics::SetFade(float alpha) {
  SetBlend(BlendMode::None);
  if (alpha >= 1) return;
  glEnable(GL_BLEND);
  glBlendColor(0, 0, 0, alpha);
  glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
  // GL now blends in a way that no `BlendMode` stands for, so the next `SetBlend` must not be
  // skipped.
  _blend = -1;
}

void Graphics::SetDepth(bool isTested, bool isWritten) {
  // Packs both flags into 0 to 3. Writing without testing changes no depth, as GL skips both when
  // the test is off.
  int both = isTested + 2 * isWritten;
  if (std::exchange(_depth, both) == both) return;
  isTested ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
  glDepthMask(isWritten);
}

void Graphics::SetSide(Side side) {
  if (std::exchange(_side, static_cast<int>(side)) == static_cast<int>(side)) return;
  if (side == Side::Both) return glDisable(GL_CULL_FACE);
  glEnable(GL_CULL_FACE);
  // Names the side that is left out, hence the opposite of the one to show.
  glCullFace(side == Side::Front ? GL_BACK : GL_FRONT);
}

// Covers the bound target with the texture on unit 0, mixed over what is there by `alpha`.
void Graphics::DrawOver(const Shader& shader, GLuint texture, const Vector2& stride, float alpha) {
  SetFade(alpha);
  SetDepth(false, false);
  SetSide(Side::Both);
  auto& program = ProgramOf(shader, Fill::Material, 0);
  if (!program.id) return;
  BindTexture(0, texture);
  glUniform2f(program.stride, stride.x, stride.y);
  glBindVertexArray(_empty);
  // The empty array supplies no attributes, so the vertex shader has to make the three corners by
  // itself.
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

// With samples, the colour goes into a renderbuffer and `texture` isn't made: `ResolveTo` must
// copy it to a target without samples before a shader can read it. The new target stays bound.
Target::Target(int width, int height, GLenum format, int samples, bool hasDepth)
    : width(width), height(height) {
  glGenFramebuffers(1, &_id);
  glBindFramebuffer(GL_FRAMEBUFFER, _id);
  auto attach = [&](GLenum place, GLenum storage) {
    GLuint& buffer = _buffers.emplace_back();
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, storage, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  if (samples > 0) {
    attach(GL_COLOR_ATTACHMENT0, format);
  } else {
    glActiveTexture(GL_TEXTURE7);
    texture = MakeTexture(true, false, false);
    glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  }
  if (hasDepth) attach(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw std::runtime_error("this machine cannot draw into such a picture");
}

Target::~Target() {
  // Deletes at once, unlike meshes and textures, so a target must end while the context is
  // current.
  glDeleteFramebuffers(1, &_id);
  glDeleteRenderbuffers(static_cast<GLsizei>(_buffers.size()), _buffers.data());
  if (texture) glDeleteTextures(1, &texture);
}

void Target::Bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, _id);
  glViewport(0, 0, width, height);
}

void Target::ResolveTo(const Target& other) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _id);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other._id);
  // Copies colour but not depth. Both targets need the same size, since GL doesn't scale while it
  // resolves samples.
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Target::Forget() const {
  // Invalidating exists in OpenGL ES from 3.0 and in desktop OpenGL from 4.3.
  static const bool canForget = !epoxy_is_desktop_gl() || epoxy_gl_version() >= 43;
  if (!canForget) return;
  glBindFramebuffer(GL_FRAMEBUFFER, _id);
  constexpr GLenum parts[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
  // Lets the driver discard colour and depth instead of storing them. The content is undefined
  // afterwards, so resolve or read it first.
  glInvalidateFramebuffer(GL_FRAMEBUFFER, 2, parts);
}

// Works on targets without samples, as `glReadPixels` can't read others; those are resolved first.
Pixels Target::Read() const {
  Pixels pixels{width, height, {}};
  auto row = static_cast<std::size_t>(4 * width);
  pixels.rgba.resize(row * static_cast<std::size_t>(height));
  Bind();
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.rgba.data());
  // GL delivers the lowest row first, so rows are swapped from the ends inwards. Of 5 rows, 0 and
  // 4 change places, then 1 and 3, and the middle one stays.
  for (auto top = pixels.rgba.begin(), low = pixels.rgba.end() - static_cast<std::ptrdiff_t>(row); top < low;
       top += static_cast<std::ptrdiff_t>(row), low -= static_cast<std::ptrdiff_t>(row))
    std::swap_ranges(top, top + static_cast<std::ptrdiff_t>(row), low);
  return pixels;
}

}  // namespace Engine
