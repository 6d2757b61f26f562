#pragma once
#include "customers/library.h"

class QLabel;

namespace customers {

// The three pictures of an MMS, of which one is in view. They are filled from the first on.
class PictureSlots : public QWidget {
  public:
    static constexpr int count = 3;

    PictureSlots();
    void put(const LibraryEntry& picture); // into the one in view
    const LibraryEntry& at(int slot) const { return pictures_[slot]; }
    void clear();

  private:
    void turnTo(int slot);

    LibraryEntry pictures_[count];
    QButtonGroup* buttons_;
    QLabel* view_;
};

} // namespace customers
