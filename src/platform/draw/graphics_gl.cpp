/*
 * Draws batches of textured triangles with OpenGL, into the window or into textures. NewGlGraphics
 * creates the context, and Prepare then loads the operations, links the one program and sets up
 * the buffers, attributes and blending that later calls rely on. Clear, Draw and ReadInto first go
 * through Aim, which chooses the framebuffer, the viewport and the direction of the rows; target 0
 * is the window. Colours are premultiplied by their alpha from the shader to the blending.
 */
#include <SDL.h>
#define GL_GLEXT_PROTOTYPES
#include <SDL_opengl.h>

#include <algorithm>
#include <cstddef>
#include <map>

#include "platform/draw/graphics.h"
#include "platform/object/errors.h"

// Every operation is asked for by name: so the program also starts where there is no OpenGL.
// clang-format off
#define GL_OPERATIONS(X) \
  X(glActiveTexture) X(glAttachShader) X(glBindAttribLocation) X(glBindBuffer) X(glBindFramebuffer) \
  X(glBindTexture) X(glBlendFunc) X(glBufferData) X(glClear) X(glClearColor) X(glCompileShader) \
  X(glCreateProgram) X(glCreateShader) X(glDeleteFramebuffers) X(glDeleteTextures) X(glDisable) \
  X(glDrawElements) X(glEnable) X(glEnableVertexAttribArray) X(glFramebufferTexture2D) X(glGenBuffers) \
  X(glGenFramebuffers) X(glGenTextures) X(glGetError) X(glGetProgramiv) X(glGetUniformLocation) \
  X(glLinkProgram) X(glPixelStorei) X(glReadPixels) X(glShaderSource) X(glTexImage2D) X(glTexParameteri) \
  X(glTexSubImage2D) X(glUniform1i) X(glUniform4f) X(glUseProgram) X(glVertexAttribPointer) X(glViewport)
// clang-format on

namespace platform {
namespace {

struct Operations {
#define X(name) decltype(&::name) name = nullptr;
  GL_OPERATIONS(X)
#undef X
  bool Load() {
    // &= goes on after a failure, so the whole list is tried, and the result is true only if
    // nothing came back null. A context must be current by now.
    bool all = true;
#define X(name) all &= (name = reinterpret_cast<decltype(name)>(SDL_GL_GetProcAddress(#name))) != nullptr;
    GL_OPERATIONS(X)
#undef X
    return all;
  }
};

// view holds the scale in xy and the shift in zw, as Aim sets them. In a window 800 wide, x = 400
// becomes 400 * 2 / 800 - 1 = 0, the middle.
constexpr const char* kVertexShader = R"(
attribute vec2 place; attribute vec2 texturePlace; attribute vec4 color; attribute vec4 added; attribute vec4 effect;
uniform vec4 view;
varying vec2 at; varying vec4 tint; varying vec4 light; varying vec4 how;
void main() {
  at = texturePlace; tint = color; light = added; how = effect;
  gl_Position = vec4(place * view.xy + view.zw, 0.0, 1.0);
}
)";

// how.z is a byte brought to 0 to 1, so times 255 it is the slot again, compared at the halves to
// bear rounding. how.w counts 256 steps to a full turn: byte 128 gives 128 / 255 * 6.2586 =
// 3.1416. how.x lowers only the alpha, so at 1 the colour is purely added to what lies below.
constexpr const char* kPixelShader = R"(
#ifdef GL_ES
precision mediump float;
#endif
uniform sampler2D first; uniform sampler2D second; uniform sampler2D third; uniform sampler2D fourth;
varying vec2 at; varying vec4 tint; varying vec4 light; varying vec4 how;
vec3 turned(vec3 color, float angle) {
  float c = cos(angle), s = sin(angle), light = dot(color, vec3(0.213, 0.715, 0.072));
  return light + c * (color - light) + s * vec3(dot(color, vec3(-0.213, -0.715, 0.928)),
                                                dot(color, vec3(0.143, 0.140, -0.283)),
                                                dot(color, vec3(-0.787, 0.715, 0.072)));
}
void main() {
  float slot = how.z * 255.0;
  vec4 texel = slot < 0.5 ? texture2D(first, at) : slot < 1.5 ? texture2D(second, at)
             : slot < 2.5 ? texture2D(third, at) : texture2D(fourth, at);
  if (how.w > 0.0) texel.rgb = clamp(turned(texel.rgb, how.w * 6.2586), 0.0, texel.a);
  vec3 grey = vec3(dot(texel.rgb, vec3(0.213, 0.715, 0.072)));
  vec3 shown = mix(texel.rgb, grey, light.a) * tint.rgb * (1.0 + how.y) + light.rgb * texel.a;
  gl_FragColor = vec4(min(shown, texel.aaa), texel.a * (1.0 - how.x)) * tint.a;
}
)";

class GlGraphics final : public Graphics {
 public:
  GlGraphics(SDL_Window* window, SDL_GLContext context) : window_(window), context_(context) {}
  ~GlGraphics() override { SDL_GL_DeleteContext(context_); }

  bool Prepare() {
    if (!gl_.Load()) return false;
    const GLuint program = gl_.glCreateProgram();
    gl_.glAttachShader(program, Compiled(GL_VERTEX_SHADER, kVertexShader));
    gl_.glAttachShader(program, Compiled(GL_FRAGMENT_SHADER, kPixelShader));
    // Places take effect only at linking, so they are given first; 0 to 4 must match the attribute
    // calls below.
    int place = 0;
    for (const char* name : {"place", "texturePlace", "color", "added", "effect"}) {
      gl_.glBindAttribLocation(program, place++, name);
    }
    gl_.glLinkProgram(program);
    // A shader that did not compile makes linking fail too, so this one check covers both.
    GLint linked = 0;
    gl_.glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) return false;
    gl_.glUseProgram(program);
    // glUniform1i sets the program in use, so glUseProgram comes first. The samplers get units 0
    // to 3, the slots that Draw binds.
    int slot = 0;
    for (const char* name : {"first", "second", "third", "fourth"}) {
      gl_.glUniform1i(gl_.glGetUniformLocation(program, name), slot++);
    }
    view_ = gl_.glGetUniformLocation(program, "view");
    // Both buffers stay bound for good: the attribute pointers remember the array buffer bound
    // here, and Draw only replaces the contents.
    GLuint buffers[2];
    gl_.glGenBuffers(2, buffers);
    gl_.glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    gl_.glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    // Bytes are normalised, so 255 arrives in the shader as 1.0; floats arrive as they are.
    const auto attribute = [&](int index, int count, GLenum type, std::size_t offset) {
      gl_.glEnableVertexAttribArray(index);
      gl_.glVertexAttribPointer(index, count, type, type != GL_FLOAT, sizeof(Vertex),
                                reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Vertex, x));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, u));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, added));
    // Reads glow and the three bytes after it as one vec4, so their order in Vertex must fit how.x
    // to how.w in the shader.
    attribute(4, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, glow));
    gl_.glEnable(GL_BLEND);
    gl_.glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    gl_.glDisable(GL_DEPTH_TEST);
    gl_.glPixelStorei(GL_PACK_ALIGNMENT, 4);
    int width, height;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    Resize(width, height);
    return gl_.glGetError() == GL_NO_ERROR;
  }

  TextureId Make(int width, int height, TextureKind kind) override {
    GLuint id;
    gl_.glGenTextures(1, &id);
    Bind(0, id);
    const int wrap = kind == TextureKind::Repeated ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    gl_.glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    gl_.glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    // There are no smaller levels, and the default filter would need them: without this the
    // texture would be incomplete.
    gl_.glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl_.glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    gl_.glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // The entry must be there before Clear, since Aim looks it up. A reference into a std::map
    // stays valid when others are added.
    Texture& texture = textures_[int(id)] = {width, height, 0};
    gl_.glGenFramebuffers(1, &texture.frame);
    gl_.glBindFramebuffer(GL_FRAMEBUFFER, texture.frame);
    gl_.glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, id, 0);
    Clear(int(id), Color(0, 0, 0, 0));  // where it lies: sending a clear page would take several frames
    return int(id);
  }

  void Write(TextureId texture, int x, int y, const Bitmap& image) override {
    Bind(0, texture);
    gl_.glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        image.pixels.data());
  }

  void Release(TextureId texture) override {
    const auto found = textures_.find(texture);
    if (found == textures_.end()) return;
    gl_.glDeleteFramebuffers(1, &found->second.frame);
    const GLuint id = GLuint(texture);
    gl_.glDeleteTextures(1, &id);
    textures_.erase(found);
  }

  void Clear(TextureId target, const Color& color) override {
    Aim(target);
    gl_.glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    gl_.glClear(GL_COLOR_BUFFER_BIT);
  }

  void Draw(TextureId target, const Triangles& triangles) override {
    if (triangles.indices.empty()) return;
    Aim(target);
    gl_.glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(triangles.vertices.size() * sizeof(Vertex)),
                     triangles.vertices.data(), GL_STREAM_DRAW);
    gl_.glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.indices.size() * sizeof(std::uint32_t)),
                     triangles.indices.data(), GL_STREAM_DRAW);
    for (const Batch& batch : triangles.batches) {
      for (int i = 0; i < batch.slots; ++i) Bind(i, batch.textures[i]);
      // With an index buffer bound, this pointer is an offset in bytes: start 6 gives 24.
      gl_.glDrawElements(GL_TRIANGLES, batch.count, GL_UNSIGNED_INT,
                         reinterpret_cast<const void*>(std::size_t(batch.start) * sizeof(std::uint32_t)));
    }
  }

  Bitmap Read(TextureId target) override {
    const Texture size = target ? textures_.at(target) : windowSize_;
    Bitmap picture(size.width, size.height);
    ReadInto(picture, target);
    return picture;
  }

  // Fetches the lower left part, as large as picture. In a texture 960 high, a picture of 300
  // starts at row 660. In the window the lowest rows come first, so it starts at 0 and the rows
  // are then turned round.
  void ReadInto(Bitmap& picture, TextureId target) override {
    Aim(target);
    // Targets are drawn upside down, see there.
    const int start = target ? textures_.at(target).height - picture.height : 0;
    gl_.glReadPixels(0, start, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                     picture.pixels.data());
    if (target) return;
    // With an odd height the middle row stays: of 5 rows, 0 and 4 are swapped, then 1 and 3.
    for (int y = 0; y < picture.height / 2; ++y) {
      std::swap_ranges(&picture.At(0, y), &picture.At(0, y) + picture.width,
                       &picture.At(0, picture.height - 1 - y));
    }
  }

  void Resize(int width, int height) override { windowSize_ = {width, height, 0}; }

  void Present() override { SDL_GL_SwapWindow(window_); }

 private:
  // Also describes the window, whose frame 0 is the default framebuffer.
  struct Texture {
    int width = 0, height = 0;
    GLuint frame = 0;
  };

  GLuint Compiled(GLenum kind, const char* text) {
    const GLuint shader = gl_.glCreateShader(kind);
    gl_.glShaderSource(shader, 1, &text, nullptr);
    gl_.glCompileShader(shader);
    return shader;
  }

  void Bind(int slot, TextureId texture) {
    gl_.glActiveTexture(GL_TEXTURE0 + GLenum(slot));
    gl_.glBindTexture(GL_TEXTURE_2D, GLuint(texture));
  }

  // Rows of textures run from the top, those of the window from the bottom: a target is drawn upside down.
  void Aim(TextureId target) {
    const Texture size = target ? textures_.at(target) : windowSize_;
    gl_.glBindFramebuffer(GL_FRAMEBUFFER, size.frame);
    gl_.glViewport(0, 0, size.width, size.height);
    // Turns the vertical axis: in a texture 200 high, y = 0 goes to 1 and y = 200 to -1; in the
    // window it is the reverse.
    const float up = target ? -1 : 1;
    gl_.glUniform4f(view_, 2.0f / size.width, up * 2 / size.height, -1, -up);
  }

  SDL_Window* window_;
  SDL_GLContext context_;
  Operations gl_;
  GLint view_ = 0;
  Texture windowSize_;
  std::map<TextureId, Texture> textures_;
};

}  // namespace

// The caller owns the result. Null means that there is no context or that Prepare failed, and then
// nothing is left behind.
Graphics* internal::NewGlGraphics(void* sdlWindow) {
  auto* window = static_cast<SDL_Window*>(sdlWindow);
  SDL_GLContext context = SDL_GL_CreateContext(window);
  if (!context) return nullptr;
  auto* device = new GlGraphics(window, context);
  if (device->Prepare()) return device;
  LogWarning("OpenGL lacks what the drawing needs; the program draws by itself");
  delete device;
  return nullptr;
}

}  // namespace platform
