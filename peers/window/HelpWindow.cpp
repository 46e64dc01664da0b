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

// The help file contains all pages. Each page starts with an anchor that is named after the context id.
void HelpWindow::ShowPage(const std::filesystem::path& file, std::uint32_t contextId)
{
    show();
    raise();
    QUrl url = QUrl::fromLocalFile(QString::fromStdString(file.string()));
    url.setFragment(QString::number(contextId));
    setSource(url, QTextDocument::HtmlResource);
}
