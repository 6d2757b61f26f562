#pragma once
#include <QDialog>

class Form;
class QLabel;

// "자재 상세 보기": the picture of a material, beside the dialog that owns it.
class TfmJajeVIew : public QDialog {
  public:
    explicit TfmJajeVIew(QWidget* owner);
    void showMaterial(const QString& material);

  private:
    Form* form_;
    QLabel* picture_;
};
