#pragma once

namespace nimbra {

// What the turn-over board tells the module that shows it.
class TurnOverHost {
 public:
  virtual void OnePieceDoneAnimoji() = 0;             // a pair was found
  virtual void OnePiceErrorAnimoji_NoNegative() = 0;  // the second card was another word
  virtual void NoActionAnimoji() = 0;                 // no card for six seconds
  virtual void OnPuzzleDone() = 0;                    // the last board is done

 protected:
  ~TurnOverHost() = default;
};

}  // namespace nimbra
