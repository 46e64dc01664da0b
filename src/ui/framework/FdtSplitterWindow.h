// A splitter with the navigation tree on the left and the current view on the right.
#pragma once

#include <QPointer>
#include <QSplitter>

class CFdtSplitterWindow final : public QSplitter
{
public:
    CFdtSplitterWindow();

    void SetNavigation(QWidget* navigation);

    void AddView(QWidget* view);  // Takes ownership of `view` and hides it.
    void ShowView(QWidget* view); // Shows a view that was added with AddView(), and hides the current view.
    QWidget* GetShownView() const { return m_shownView; }

    // Sets the width of the navigation tree in pixels. Pass -1 for half of the window.
    void SetSplitterPosition(int pixels);

    void HideNavigation(bool hide);
    bool IsNavigationHidden() const;

private:
    void resizeEvent(QResizeEvent* event) override;
    void ApplyNavigationRatio();

    QWidget* const m_viewPane;
    QPointer<QWidget> m_shownView;
    double m_navigationRatio = 0.5; // The width of the navigation tree divided by the width of the splitter.
};
