#pragma once

#include <string>
#include <vector>

#include "nimbra/course/Answers.h"

namespace nimbra {

class BookSelectingItem;

// One of a lesson's books.
struct SelectBookInfo {
  int order_in_week = 0;
  std::string group_id;
  std::vector<int> pageID;  // the lesson's pages of that group, ascending
};

// The lesson's books in a row, of which the child taps one that is still unread.
class BookSelectingUI final : public Component, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  int InitBookInfo(int totalPagesCount);  // gives the number of books
  void InitBookList();

  Routine Choose();  // the books fly in, and wait for a tap
  Routine FlyOut();
  void OnTitleClick(int index);

  int CurrentBookIndex() const { return _currentBookIndex; }  // by "order_in_week"
  const std::vector<int>& GetPageList(int index) const { return _bookInfoList.at(index).pageID; }
  int GetCurrentBookCoverIndex() const { return GetPageList(_currentBookIndex).front(); }
  void AddReadList() { _readList.push_back(_currentBookIndex); }
  int GetReadCount() const { return std::ssize(_readList); }
  bool IsAllRead() const { return _readList.size() >= _bookInfoList.size(); }

 private:
  bool IsRead(int index) const;
  Routine HopInTurn();

  Ref<SceneObject> startPos, endPos;  // the row begins at one, and ends a step before the other

  Refs<BookSelectingItem> _bookList;
  std::vector<SelectBookInfo> _bookInfoList;
  std::vector<int> _readList;
  bool _canSelect = false;
  int _currentBookIndex = 0;
};

}  // namespace nimbra
