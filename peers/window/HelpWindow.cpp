#include "peers/window/HelpWindow.h"

#include <QShortcut>

HelpWindow::HelpWindow(QWidget* parent) : QTextBrowser(parent)
{
    setWindowFlag(Qt::Window);
    setWindowTitle("Help");
    setFrameShape(NoFrame);
    resize(560, 640);
    connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this, [this] { close(); });
}

void HelpWindow::ShowPage(const std::filesystem::path& file, std::uint32_t contextId)
{
    show();
    raise();
    QUrl url = QUrl::fromLocalFile(QString::fromStdString(file.string()));
    // Each page in a help file starts with an anchor, whose name is the page's context id.
    url.setFragment(QString::number(contextId));
    setSource(url, QTextDocument::HtmlResource);
}
