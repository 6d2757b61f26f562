#pragma once
#include "common/login.h"

// One item of the main menu. Its name is its key everywhere: in the users' rights, the rules of the
// franchises and the first screen after login.
struct MenuItem {
    // An item that does something. Without `open` it takes the window of a room, or is never shown.
    MenuItem(const char* name, const char* caption, int tag, const char* mask,
             std::function<void()> open = {});
    MenuItem(const char* name, const char* caption, int tag, std::vector<MenuItem> items);

    QString name, caption;
    int tag;      // 0: always there, whoever is logged in; 1 and 2: offered to all, 3: to stores only
    QString mask; // "1" at 1: needs the right to use the ERP; at 2 to 5: for login kinds 1 to 4; "": for all
    std::function<void()> open;
    std::vector<MenuItem> items;
    bool isRetired = false;

    // For the current login:
    bool isVisible = true, isEnabled = true;

    bool isGroup() const { return !items.empty(); }
    bool isSeparator() const { return caption == "-"; }
    bool exists() const { return open || isSeparator(); }
    bool allows(LoginKind kind) const;
};

// What the current login may see; the main window draws it.
class MainMenu : public QObject {
    Q_OBJECT
  public:
    static MainMenu& instance();

    void set(std::vector<MenuItem> items);
    const std::vector<MenuItem>& items() const { return items_; }
    MenuItem* find(const QString& name); // in any case of letters
    void rename(const QString& name, const QString& caption);
    // Does what a click would do; false when the item is not there for this login.
    bool click(const QString& name);

    struct Rights {
        LoginKind kind = LoginKind::None;
        bool mayUseErp = true;
        QStringList alsoOpen = {}; // whatever their masks say
        std::function<bool(const MenuItem&)> isBlocked;
    };
    void apply(const Rights& rights);
    void hideTagged();

  signals:
    void changed();

  private:
    std::vector<MenuItem> items_;
};

// Reads the rights of the current login and applies them.
void ApplyMenuPermissions(const QString& user);
