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

// A help file contains several pages. The name of the anchor at the start of each page is the page's context id.
void HelpWindow::ShowPage(const std::filesystem::path& file, std::uint32_t contextId)
{
    show();
    raise();
    QUrl url = QUrl::fromLocalFile(QString::fromStdString(file.string()));
    url.setFragment(QString::number(contextId));
    setSource(url, QTextDocument::HtmlResource);
}
