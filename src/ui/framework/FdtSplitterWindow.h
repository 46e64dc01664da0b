// The central part of a user interface, with the navigation on the left and the current view on the right. The user can
// drag the bar between them. When the window is resized, the ratio of the two widths stays the same.
#pragma once

#include <QPointer>
#include <QSplitter>

class CFdtSplitterWindow final : public QSplitter
{
public:
    CFdtSplitterWindow();

    void SetNavigation(QWidget* navigation);

    // AddView takes ownership of the view and hides it. ShowView shows an added view and hides the one that was shown
    // before.
    void AddView(QWidget* view);
    void ShowView(QWidget* view);
    QWidget* GetShownView() const { return m_shown; }

    void SetBarPosition(int pixels); // The distance from the left edge, or -1 for the middle.

    void HideNavigation(bool on);
    bool IsNavigationHidden() const;

private:
    void resizeEvent(QResizeEvent* event) override;
    void ApplyBarPosition();

    QWidget* const m_pane;
    QPointer<QWidget> m_shown;
    double m_proportion = 0.5;
};
