#pragma once
#include <QWidget>

class QGridLayout;
class TRkImgButton;

// Touch keys in rows, a page at a time. The last cell holds the two arrows, which turn round at either end.
class KeyPages : public QWidget {
    Q_OBJECT
  public:
    struct Key {
        QString code, text;
        QString second = {}, amount = {};
        QColor colour = {};
        bool isBlank = false; // only keeps its place
        QColor amountColour = {};
    };
    struct Options {
        QString keyObject; // with the place on the page: "BtnLargeMenu" makes BtnLargeMenu01 …
        const char *leftObject, *rightObject;
        int columns, rows;
        // Keys of classes: one stays down, and every page begins with its first one chosen.
        bool choosesOne = false;
    };
    explicit KeyPages(const Options& options, QWidget* parent = nullptr);

    enum Page { FirstPage, SamePage };
    void setKeys(const QList<Key>& keys, Page page = FirstPage);
    const QList<Key>& keys() const { return keys_; }
    // Fewer than it was made with, while something else takes the room; begins at the first page.
    void setRows(int rows);
    int page() const { return page_; }
    int pageCount() const;

    // Shows a key as down, or none for -1; nobody is told.
    void choose(int index);
    int chosen() const { return chosen_; }
    QString chosenCode() const { return keys_.value(chosen_).code; }

  signals:
    void pressed(int index); // by the user; blank keys too, unless one is to be chosen
    void choiceChanged();    // by the user, with a key or an arrow
    void turned();           // by the user, to another page

  private:
    int keysPerPage() const { return options_.columns * options_.rows - 1; }
    void press(int index);
    void turn(int pages);
    void showPage();

    Options options_;
    QList<Key> keys_;
    int page_ = 0, chosen_ = -1;
    QGridLayout* grid_;
    QList<TRkImgButton*> buttons_;
    QWidget* arrows_;
};
