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

// Each page in the file has an anchor with the context id as its name.
void HelpWindow::ShowPage(const std::filesystem::path& file, std::uint32_t contextId)
{
    show();
    raise();
    QUrl place = QUrl::fromLocalFile(QString::fromStdString(file.string()));
    place.setFragment(QString::number(contextId));
    setSource(place, QTextDocument::HtmlResource);
}
