#pragma once
#include "components/controls/RkImgTableEdit.h"

// The layout commands of the table designer. Each works on the selected tiles of a layer, the panel that
// holds them, and marks those that it changes as updated, unless they are marked as deleted.
class TRkImgTableEditCtr {
  public:
    static int GetSelectedCount(const QWidget* layer);
    static void CommandAllUnSelect(QWidget* layer);

    // Two or more tiles move to the outermost edge among them.
    static void CommandLeftLayer(QWidget* layer) { align(layer, Qt::LeftEdge); }
    static void CommandRightLayer(QWidget* layer) { align(layer, Qt::RightEdge); }
    static void CommandTopLayer(QWidget* layer) { align(layer, Qt::TopEdge); }
    static void CommandBottomLayer(QWidget* layer) { align(layer, Qt::BottomEdge); }

    // Width, height or both become those of the reference tile.
    static void CommandSizeHLayer(QWidget* layer) { equalise(layer, Qt::Horizontal); }
    static void CommandSizeVLayer(QWidget* layer) { equalise(layer, Qt::Vertical); }
    static void CommandSizeHVLayer(QWidget* layer)
    {
        CommandSizeHLayer(layer);
        CommandSizeVLayer(layer);
    }

    // Even gaps between three or more tiles, side by side or one below the other.
    static void CommandStepHLayer(QWidget* layer) { spread(layer, Qt::Horizontal); }
    static void CommandStepVLayer(QWidget* layer) { spread(layer, Qt::Vertical); }

    // Tables only. A deleted one stays, marked, until the layer is loaded again.
    static void CommandTablesDesignChange(QWidget* layer, int style);
    static void CommandTablesColorChange(QWidget* layer, int colour);
    static int CommandTablesDelete(QWidget* layer);

    // The one selected tile, if it can be copied; otherwise none, and the message says why.
    static TRkImgTableEdit* CommandTableCopy(const QWidget* layer, QString& message);

    // Removes every tile of the style, selected or not.
    static void CommandRemoveItems(QWidget* layer, int style);

  private:
    static void align(QWidget* layer, Qt::Edge edge);
    static void equalise(QWidget* layer, Qt::Orientation along);
    static void spread(QWidget* layer, Qt::Orientation along);
};
