#include "platform/ui/desktop.h"

#include <algorithm>
#include <QApplication>
#include <QPointer>
#include <QProcess>
#include <QWindow>
#include <xcb/xcb.h>

namespace {

template<class Reply>
auto owned(Reply* reply)
{
    return std::unique_ptr<Reply, decltype(&std::free)>(reply, std::free);
}

xcb_atom_t atom(xcb_connection_t* x, std::string_view name)
{
    const auto reply =
        owned(xcb_intern_atom_reply(x, xcb_intern_atom(x, 0, name.size(), name.data()), nullptr));
    return reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
}

// Null on other desktops.
xcb_connection_t* x11Connection()
{
    const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    return x11 && QGuiApplication::platformName() == "xcb" ? x11->connection() : nullptr;
}

// A property that is a list of numbers, atoms or windows.
QList<uint32_t> listOf(xcb_connection_t* x, xcb_window_t window, xcb_atom_t property)
{
    const auto reply = owned(
        xcb_get_property_reply(x, xcb_get_property(x, 0, window, property, XCB_ATOM_ANY, 0, 4096), nullptr));
    if (!reply || reply->format != 32) return {};
    const auto* first = static_cast<const uint32_t*>(xcb_get_property_value(reply.get()));
    return {first, first + reply->value_len};
}

} // namespace

static QList<QPointer<QWidget>> used; // the window that was active last, and those that it was opened from

// In a window of Wayland's own an input method hands on a held key as new ones, and stays away once the user
// has looked elsewhere while the program was busy; notes cover the message below and take its keys. But X11
// windows are reached only by an input method with a module for Qt, and "wayland" names none.
void ui::preferX11()
{
    const QByteArray method = qgetenv("QT_IM_MODULE");
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM") && !method.isEmpty() && method != "wayland")
        qputenv("QT_QPA_PLATFORM", "xcb;wayland");
}

void ui::watchWindows()
{
    QObject::connect(qApp, &QApplication::focusWindowChanged, [] {
        QWidget* window = QApplication::activeWindow();
        if (window) used.clear();
        for (; window; window = window->window()->parentWidget())
            used += window->window();
    });
}

QWidget* ui::windowInUse()
{
    QWidget* dialog = QApplication::activeModalWidget();
    if (dialog && !used.contains(dialog)) return dialog; // it was never active
    const auto shown =
        std::ranges::find_if(used, [](QWidget* window) { return window && window->isVisible(); });
    return shown == used.end() ? nullptr : shown->data();
}

bool ui::isBehindDialog(const QWidget& widget)
{
    const QWidget* dialog = QApplication::activeModalWidget();
    if (!dialog || dialog->windowModality() != Qt::ApplicationModal ||
        widget.window()->windowType() == Qt::Popup)
        return false;
    const QWidget* around = &widget; // a window opened by the dialog stands before it
    while (around && around != dialog)
        around = around->parentWidget();
    return !around;
}

void ui::offerPings(bool on)
{
    xcb_connection_t* x = x11Connection();
    if (!x) return;
    static const xcb_atom_t protocols = atom(x, "WM_PROTOCOLS"), ping = atom(x, "_NET_WM_PING");
    for (const QWindow* window : QGuiApplication::topLevelWindows()) {
        if (!window->handle()) continue;
        const auto id = xcb_window_t(window->winId());
        QList<xcb_atom_t> offered = listOf(x, id, protocols);
        if (offered.isEmpty()) continue;
        offered.removeAll(ping);
        if (on) offered += ping;
        xcb_change_property(x, XCB_PROP_MODE_REPLACE, id, protocols, XCB_ATOM_ATOM, 32, offered.size(),
                            offered.data());
    }
    xcb_flush(x);
}

bool ui::bringToFront(const QList<int>& processes)
{
    xcb_connection_t* x = x11Connection();
    if (!x) return false;
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(x)).data->root;
    const xcb_atom_t process = atom(x, "_NET_WM_PID");
    for (const xcb_window_t window : listOf(x, root, atom(x, "_NET_CLIENT_LIST"))) {
        if (!processes.contains(int(listOf(x, window, process).value(0)))) continue;
        xcb_client_message_event_t request{};
        request.response_type = XCB_CLIENT_MESSAGE;
        request.format = 32;
        request.window = window;
        request.type = atom(x, "_NET_ACTIVE_WINDOW");
        request.data.data32[0] = 2; // the user has asked for it
        xcb_send_event(x, 0, root, XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                       reinterpret_cast<const char*>(&request));
        xcb_flush(x);
        return true;
    }
    return false;
}

// QDesktopServices starts the same helper, but doesn't wait to hear that it has found no program.
bool ui::openFile(const QString& path)
{
    auto* opener = new QProcess; // without an owner, whose end would end the program too
    opener->setProcessChannelMode(QProcess::ForwardedChannels);
    opener->start("xdg-open", {path});
    // On some desktops it stays as long as the program does.
    if (opener->waitForStarted() && !opener->waitForFinished(1500)) {
        QObject::connect(opener, &QProcess::finished, opener, &QObject::deleteLater);
        return true;
    }
    opener->deleteLater();
    return opener->error() == QProcess::UnknownError && opener->exitCode() == 0;
}
