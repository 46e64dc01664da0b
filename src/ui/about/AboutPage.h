// A page to read, from an HTML file on this machine, and a button below it. Links in it lead nowhere.
#pragma once

#include <QWidget>

#include <functional>

class QPushButton;
class QTextBrowser;

class AboutPage final : public QWidget
{
public:
    AboutPage(QWidget* parent, std::function<void()> onClose); // May delete the page.

    void SetCloseText(const QString& text);
    void ShowFile(const QString& path); // An empty page if there is no such file.

private:
    QSize sizeHint() const override { return {458, 341}; }
    void resizeEvent(QResizeEvent*) override { LayOut(); }
    bool event(QEvent* event) override;
    void LayOut();

    QTextBrowser* const m_page;
    QPushButton* const m_close;
};
