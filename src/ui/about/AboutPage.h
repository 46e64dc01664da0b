// Shows a local HTML file with a Close button below it. Links in the file are disabled.
#pragma once

#include <QWidget>

#include <functional>

class QPushButton;
class QTextBrowser;

class AboutPage final : public QWidget
{
public:
    // The Close button calls `onClose`, which is allowed to delete the page.
    AboutPage(QWidget* parent, std::function<void()> onClose);

    void SetCloseText(const QString& text);
    void ShowFile(const QString& path); // The page stays empty if the file does not exist.

private:
    QSize sizeHint() const override { return {458, 341}; }
    void resizeEvent(QResizeEvent*) override { ArrangeWidgets(); }
    bool event(QEvent* event) override;
    void ArrangeWidgets();

    QTextBrowser* const m_browser;
    QPushButton* const m_closeButton;
};
