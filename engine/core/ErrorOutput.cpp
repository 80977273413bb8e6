#include "engine/core/ErrorOutput.h"

#include <unistd.h>

#include <cstdio>
#include <memory>

namespace engine {

std::string ErrorOutputOf(const std::function<void()>& work) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::tmpfile(), std::fclose);
  const int usual = file ? dup(STDERR_FILENO) : -1;
  if (usual < 0) return work(), "";
  dup2(fileno(file.get()), STDERR_FILENO);
  work();
  dup2(usual, STDERR_FILENO);
  close(usual);

  std::string text(4000, '\0');
  std::rewind(file.get());
  text.resize(std::fread(text.data(), 1, text.size(), file.get()));
  return text;
}

}  // namespace engine
