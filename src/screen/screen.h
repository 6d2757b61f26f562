#pragma once
#include "platform/ui/dialog.h"
#include "platform/ui/message.h"

#include <QFlags>

namespace grid {
class Grid;
}

// The buttons of the main toolbar that a screen answers.
enum class Tool { New = 1, Refresh = 2, Save = 4, Cancel = 8, Delete = 16, Preview = 32, Excel = 64 };
Q_DECLARE_FLAGS(Tools, Tool)
Q_DECLARE_OPERATORS_FOR_FLAGS(Tools)

// A window that is opened from the menu and lives in the main window until the user closes it. Its object
// name is its class (`TfmNotice`), its window title the caption.
class Screen : public QWidget {
    Q_OBJECT
  public:
    using QWidget::QWidget;
    ~Screen() override;

    Tools tools() const { return tools_; }
    const QString& saveCaption() const { return saveCaption_; } // "수정" or "저장"

    // A button of the main toolbar, or its key: finishes what is being typed, then gives the command.
    void press(Tool tool);
    // Only those of enabled buttons arrive.
    virtual void command(Tool) {}
    void takeFocus();
    // Asks before other rows take the place of typed work.
    bool mayDropChanges() const { return !hasChanges() || mayReplaceWork(); }

  signals:
    void toolsChanged();

  protected:
    void setTools(Tools tools, const QString& saveCaption = "수정");
    bool event(QEvent* event) override;
    // Whether typed work would be lost: what the window's forms hold, unless it knows of more.
    virtual bool hasChanges() const { return ui::holdsWork(*this); }
    bool mayClose() const { return !hasChanges() || mayGiveUp(); }

  private:
    Tools tools_ = Tools(Tool::Refresh) | Tool::Excel;
    QString saveCaption_ = "수정";
};

// The place where screens live: the main window, or the desktop when there is none.
class Workspace {
  public:
    Workspace();
    virtual ~Workspace();
    static Workspace& instance();

    static constexpr int screenLimit = 20;
    virtual void add(Screen* screen);
    virtual void activate(Screen* screen);
    virtual void remove(Screen* screen); // it was closed and will be deleted soon
    const QList<Screen*>& screens() const { return screens_; }
    bool CloseAllMdiChildren(); // false when one has to stay for what was typed there

  private:
    friend Screen* openScreen(const QString& name, const std::function<Screen*()>& make);
    QList<Screen*> screens_;
};

// False, with a message, while as many screens are open as may be.
bool CanOpenAnotherScreen();

// For a row that was saved and isn't in its list: no other one is current, and the user is told.
void tellThatItIsHidden(grid::Grid& list);

// What every `Show…Form` routine does: bring the screen of that name to the front, or make it. Null when
// refused.
Screen* openScreen(const QString& name, const std::function<Screen*()>& make);

template<class Form>
Form* openScreen()
{
    return static_cast<Form*>(openScreen(Form::staticMetaObject.className(), [] { return new Form; }));
}
