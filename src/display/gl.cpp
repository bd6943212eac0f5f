/*
 * Compiles and links shader programs and fills buffers that shaders read as textures. Failures of
 * the driver become exceptions that carry its words. All of it needs a current OpenGL context.
 */
#include "display/gl.h"

#include <stdexcept>
#include <string>

namespace display {

namespace {

class Shader {
 public:
  Shader(GLenum kind, const char* switches, const char* text) : name_(glCreateShader(kind)) {
    // GLSL wants the version line before everything else, so the switches come second.
    const char* texts[] = {"#version 330 core\n", switches, text};
    glShaderSource(name_, 3, texts, nullptr);
    glCompileShader(name_);
    GLint good = 0;
    glGetShaderiv(name_, GL_COMPILE_STATUS, &good);
    if (good) return;
    char words[2000] = "";
    glGetShaderInfoLog(name_, sizeof words, nullptr, words);
    // The destructor does not run for an object whose constructor throws, so the name is deleted
    // here.
    glDeleteShader(name_);
    throw std::runtime_error(std::string("shader: ") + words);
  }
  ~Shader() { glDeleteShader(name_); }
  Shader(const Shader&) = delete;
  Shader& operator=(const Shader&) = delete;
  operator GLuint() const { return name_; }

 private:
  GLuint name_;
};

}  // namespace

Program::Program(const char* vertex, const char* fragment, const char* switches) : program_(glCreateProgram()) {
  // Both shaders are deleted at the end of this constructor; the driver keeps an attached one
  // until the program goes.
  const Shader first(GL_VERTEX_SHADER, switches, vertex), second(GL_FRAGMENT_SHADER, switches, fragment);
  glAttachShader(program_, first);
  glAttachShader(program_, second);
  glLinkProgram(program_);
  GLint good = 0;
  glGetProgramiv(program_, GL_LINK_STATUS, &good);
  if (good) return;
  char words[2000] = "";
  glGetProgramInfoLog(program_, sizeof words, nullptr, words);
  // `program_` is already complete, so its own destructor ends the program when this throws.
  throw std::runtime_error(std::string("shader: ") + words);
}

Texels::Texels(GLenum format) : buffer_(MakeGl<Buffer>(glGenBuffers)), view_(MakeGl<Texture>(glGenTextures)) {
  glBindBuffer(GL_TEXTURE_BUFFER, buffer_);
  glBindTexture(GL_TEXTURE_BUFFER, view_);
  glTexBuffer(GL_TEXTURE_BUFFER, format, buffer_);
}

void Texels::Fill(const void* data, size_t bytes) {
  glBindBuffer(GL_TEXTURE_BUFFER, buffer_);
  // This replaces the whole storage, so the size may change with each call; the texture stays tied
  // to the buffer and sees the new content.
  glBufferData(GL_TEXTURE_BUFFER, static_cast<GLsizeiptr>(bytes), data, GL_STREAM_DRAW);
}

void Texels::Bind(int unit) const {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_BUFFER, view_);
}

}  // namespace display
