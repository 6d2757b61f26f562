#pragma once
#include "customers/words.h"
#include "screen/forms/field.h"

#include <QPixmap>
#include <QWidget>

class QButtonGroup;
class QComboBox;
class QLineEdit;
class QScrollArea;

namespace customers {

// A phrase, or a picture with its path on the picture server.
struct LibraryEntry {
    QString key, content;
    QPixmap picture = {};
};

// The phrases or pictures of one kind of message, as cards under tabs. The first tab holds the user's own.
class Library : public QWidget {
  public:
    Library(MessageKind kind, const std::function<void(const LibraryEntry&)>& take);
    void showOwn();

  protected:
    void showEvent(QShowEvent* event) override;

  private:
    void showTab(int tab);
    void load();
    QWidget* makeCard(const db::Row& row, const PictureServer& server);

    const MessageKind kind_;
    const std::function<void(const LibraryEntry&)> take_;
    QButtonGroup* tabs_;
    QComboBox *order_, *column_;
    QLineEdit* search_;
    QScrollArea* cards_;
};

// The category `emo_cate_idx` in which a user saves something, and its name.
Field ownCategory(MessageKind kind);
QString chosenCategoryName(const Form& form);

} // namespace customers
