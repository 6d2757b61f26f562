#pragma once
#include "components/controls/painting.h"

#include <optional>
#include <QPixmap>
#include <QWidget>

// One object of a floor plan in the designer: a table, a floor icon or a picture. While it is selected the
// user moves it by its body and sizes it by its edges, or with the arrow keys (Ctrl: ten steps, Shift: size).
class TRkImgTableEdit : public QWidget {
    Q_OBJECT
  public:
    enum TEditModes { ibNormal, ibUpdate, ibInsert, ibDelete };

    explicit TRkImgTableEdit(QWidget* parent = nullptr);

    // How the record behind the tile came to the screen.
    TEditModes CurrentMode = ibNormal;
    int TableNo = 1;
    // Brings a tile back that was moved over an edge; half of it may hang over the right and lower one.
    bool AutoPosCheck = false;

    // What saving will do with the record; the caption tells it.
    TEditModes ResultMode() const { return resultMode; }
    void SetResultMode(TEditModes mode) { controls::change(this, resultMode, mode); }
    // 1 square table, 2 round table, 3 floor icon, 4 picture. Each has its own limits of size.
    int DesignStyle() const { return designStyle; }
    void SetDesignStyle(int style);
    // The colour of a table, 1 to 10, or the picture of a floor icon.
    int ColorStyle() const { return colorStyle; }
    void SetColorStyle(int style) { controls::change(this, colorStyle, style); }
    int FloorNo() const { return floorNo; }
    void SetFloorNo(int floor);
    const QString& IconText() const { return iconText; }
    void SetIconText(const QString& text) { controls::change(this, iconText, text); }
    bool Use() const { return use; }
    void SetUse(bool on) { controls::change(this, use, on); }
    void SetTextVisible(bool on) { controls::change(this, textVisible, on); }
    void SetPic(const QPixmap& picture) { controls::change(this, pic, picture); }

    // Selected.
    bool UseHitTest() const { return selected; }
    void SetUseHitTest(bool on);
    // The tile of a selection that the others are measured by.
    bool Boss() const { return boss; }
    void SetBoss(bool on) { controls::change(this, boss, on); }
    // Neither selected nor the reference any more.
    void InitTable();

  signals:
    // A press on a tile that is not selected yet, or the space bar.
    void OnMouseDown(Qt::MouseButton button, Qt::KeyboardModifiers modifiers);
    // A selected tile has other bounds.
    void OnPanelMoved(const QRect& bounds);

  protected:
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent*) override;
    void keyPressEvent(QKeyEvent* event) override;
    void moveEvent(QMoveEvent*) override;
    void resizeEvent(QResizeEvent*) override;

  private:
    struct Drag {
        QPoint from;
        QRect bounds;
        Qt::Edges edges; // none: the whole tile
        int slack;       // how far the hand may tremble in the click that selects
    };
    QString caption() const;
    Qt::Edges edgesAt(QPoint point) const;
    QRect pulled(const QRect& bounds, Qt::Edges edges, QPoint by) const;
    void settle();

    static constexpr int grip = 6;
    TEditModes resultMode = ibNormal;
    int designStyle = 1, colorStyle = 1, floorNo = 1;
    QString iconText;
    bool use = false, textVisible = true, selected = false, boss = false;
    QPixmap pic;
    std::optional<Drag> drag;
};
