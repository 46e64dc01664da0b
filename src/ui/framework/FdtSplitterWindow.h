// The middle of a user interface: the navigation at the left, the view that is shown at the right, and a bar between
// them that the user can drag. The bar keeps its proportion when the window grows.
#pragma once

#include <QPointer>
#include <QSplitter>

class CFdtSplitterWindow final : public QSplitter
{
public:
    CFdtSplitterWindow();

    void SetNavigation(QWidget* navigation);

    // A view stands in the pane at the right from its adding until it is deleted, and is seen when it is shown.
    void AddView(QWidget* view);
    void ShowView(QWidget* view);
    QWidget* GetShownView() const { return m_shown; }

    void SetBarPosition(int pixels); // From the left; -1 is the middle.

    void ShowViewOnly(bool on); // Without the navigation.
    bool IsViewOnly() const;

private:
    void resizeEvent(QResizeEvent* event) override;
    void PlaceBar();

    QWidget* const m_pane;
    QPointer<QWidget> m_shown;
    double m_proportion = 0.5;
};
