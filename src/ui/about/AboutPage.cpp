#include "ui/about/AboutPage.h"

#include "ui/framework/Metrics.h"
#include "ui/framework/PushButton.h"
#include "ui/framework/QtText.h"

#include <QFileInfo>
#include <QKeyEvent>
#include <QTextBrowser>

#include <algorithm>

AboutPage::AboutPage(QWidget* parent, std::function<void()> onClose)
    : QWidget(parent),
      m_browser(new QTextBrowser(this)),
      m_closeButton(new PushButton(this))
{
    SetDefaultFontSize(*this);
    m_browser->setTextInteractionFlags(Qt::NoTextInteraction); // Allows scrolling, but no text selection.
    m_browser->setOpenLinks(false);
    m_browser->setContextMenuPolicy(Qt::PreventContextMenu);
    m_browser->setFrameShape(QFrame::NoFrame);
    // Use a queued connection, because `onClose` may delete the button while it is still handling the click.
    connect(m_closeButton, &QPushButton::clicked, this, std::move(onClose), Qt::QueuedConnection);
    SetCloseText("Close");
    setFocusProxy(m_browser);
}

void AboutPage::SetCloseText(const QString& text)
{
    m_closeButton->setText(QString(text).replace('&', "&&"));
    ArrangeWidgets();
}

void AboutPage::ShowFile(const QString& path)
{
    if (QFileInfo(path).isFile()) m_browser->setSource(QUrl::fromLocalFile(path), QTextDocument::HtmlResource);
}

void AboutPage::ArrangeWidgets()
{
    constexpr int c_belowPage = 50;
    const QSize button =
        m_closeButton->sizeHint().expandedTo({HorizontalDialogUnitsToPixels(50), VerticalDialogUnitsToPixels(14)});
    m_browser->setGeometry(0, 0, width(), std::max(0, height() - c_belowPage));
    m_closeButton->setGeometry({{width() - std::max(100, button.width()), height() - 30}, button});
}

// The Enter key closes the page, even if the text has the focus.
bool AboutPage::event(QEvent* event)
{
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    const int key = isKey ? static_cast<QKeyEvent*>(event)->key() : 0;
    const bool isEnter = key == Qt::Key_Return || key == Qt::Key_Enter;
    // Let the close button handle the Enter key. The button ignores key repeats, in case the user is still holding the
    // Enter key that opened the page.
    return isEnter ? static_cast<QObject*>(m_closeButton)->event(event) : QWidget::event(event);
}
