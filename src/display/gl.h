#pragma once

#include <epoxy/gl.h>

#include <utility>
#include <vector>

namespace display {

// The name of something that lives in the driver; `Delete` ends it.
template <auto Delete>
class GlName {
 public:
  GlName() = default;
  explicit GlName(GLuint name) : name_(name) {}
  GlName(GlName&& other) noexcept : name_(std::exchange(other.name_, 0)) {}
  GlName& operator=(GlName&& other) noexcept {
    std::swap(name_, other.name_);
    return *this;
  }
  ~GlName() {
    if (name_) Delete(name_);
  }
  operator GLuint() const { return name_; }

 private:
  GLuint name_ = 0;
};

inline void DeleteTexture(GLuint name) { glDeleteTextures(1, &name); }
inline void DeleteBuffer(GLuint name) { glDeleteBuffers(1, &name); }
inline void DeleteVertexArray(GLuint name) { glDeleteVertexArrays(1, &name); }
inline void DeleteFramebuffer(GLuint name) { glDeleteFramebuffers(1, &name); }
inline void DeleteRenderbuffer(GLuint name) { glDeleteRenderbuffers(1, &name); }
inline void DeleteProgram(GLuint name) { glDeleteProgram(name); }

using Texture = GlName<DeleteTexture>;
using Buffer = GlName<DeleteBuffer>;
using VertexArray = GlName<DeleteVertexArray>;
using Framebuffer = GlName<DeleteFramebuffer>;
using Renderbuffer = GlName<DeleteRenderbuffer>;
using ShaderProgram = GlName<DeleteProgram>;

template <class Name, class Generate>
Name MakeGl(Generate generate) {
  GLuint name = 0;
  generate(1, &name);
  return Name(name);
}

class Program {
 public:
  // The texts follow "#version 330 core" and the switches. Throws std::runtime_error with the driver's words.
  Program(const char* vertex, const char* fragment, const char* switches = "");
  void Use() const { glUseProgram(program_); }
  GLint operator[](const char* uniform) const { return glGetUniformLocation(program_, uniform); }

 private:
  ShaderProgram program_;
};

// Numbers that shaders read by index, four at a time.
class Texels {
 public:
  explicit Texels(GLenum format);  // GL_RGBA32F or GL_RGBA32UI
  void Fill(const void* data, size_t bytes);
  template <class T>
  void Fill(const std::vector<T>& data) {
    Fill(data.data(), data.size() * sizeof(T));
  }
  void Bind(int unit) const;

 private:
  Buffer buffer_;
  Texture view_;
};

}  // namespace display
