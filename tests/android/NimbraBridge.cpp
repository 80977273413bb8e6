// A host's face detector. Like a real one it knows the records by their layout only.
#include <cstdint>
#include <cstring>

extern "C" [[gnu::visibility("default")]] int32_t faceDetect(const uint8_t* image,
                                                             const int32_t* para, uint8_t* result) {
  const auto put = [result](int offset, auto value) { std::memcpy(result + offset, &value, 4); };
  const int32_t width = para[0], height = para[1], rotation = para[3];
  put(0, int32_t{image[width * height - 1]});  // the number of faces
  put(20, height);                             // the face's bottom
  put(868, 0.5f);                              // y of the last key point
  put(880, static_cast<float>(rotation));      // roll
  put(884, 31.5f);                             // distance
  return -1;
}
