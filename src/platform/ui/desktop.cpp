#include "platform/ui/desktop.h"

#include <QGuiApplication>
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

} // namespace

void ui::offerPings(bool on)
{
    const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!x11 || QGuiApplication::platformName() != "xcb") return;
    xcb_connection_t* x = x11->connection();
    static const xcb_atom_t protocols = atom(x, "WM_PROTOCOLS"), ping = atom(x, "_NET_WM_PING");
    for (const QWindow* window : QGuiApplication::topLevelWindows()) {
        if (!window->handle()) continue;
        const auto id = xcb_window_t(window->winId());
        const auto reply = owned(
            xcb_get_property_reply(x, xcb_get_property(x, 0, id, protocols, XCB_ATOM_ATOM, 0, 32), nullptr));
        if (!reply) continue;
        const auto* first = static_cast<const xcb_atom_t*>(xcb_get_property_value(reply.get()));
        QList<xcb_atom_t> offered(first, first + reply->value_len);
        offered.removeAll(ping);
        if (on) offered += ping;
        xcb_change_property(x, XCB_PROP_MODE_REPLACE, id, protocols, XCB_ATOM_ATOM, 32, offered.size(),
                            offered.data());
    }
    xcb_flush(x);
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
