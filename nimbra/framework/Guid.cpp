/*
 * Fills a pattern with random hexadecimal digits in the form of a version 4 UUID.
 */
#include "nimbra/framework/Guid.h"

#include <random>

namespace nimbra {

std::string NewGuid() {
  constexpr char kDigits[] = "0123456789abcdef";
  std::random_device chance;
  std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& place : guid) {
    if (place == 'x') place = kDigits[chance() % 16];
    // One of 8, 9, a and b.
    if (place == 'y') place = kDigits[8 + chance() % 4];
  }
  return guid;
}

}  // namespace nimbra
