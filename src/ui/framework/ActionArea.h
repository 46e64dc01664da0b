// The button bar at the bottom of a user interface. It can also show a logo on the left: a picture or a line of text.
#pragma once

#include "platform/Text.h"
#include "ui/framework/Metrics.h"

#include <QColor>
#include <QFont>
#include <QPixmap>
#include <QWidget>

#include <vector>

class CUIController;
class QPushButton;

class CActionArea final : public QWidget
{
public:
    enum Placement : int
    {
        Right = 0,
        Left = 1 // To the right of the logo.
    };

    void SetUIController(CUIController* controller) { m_controller = controller; }
    int GetHeight() const { return VerticalDialogUnitsToPixels(28); }

    // Adds a button that is wide enough for its text. A click sends a CActionEvent with `id` to the edit model. Returns
    // false if another button already has the id.
    bool AddButton(int id, std::u16string_view text, int placement = Right);

    // Like AddButton, but `rect` defines the height and the minimum width. Its position is ignored.
    bool AddButtonWithRect(int id, std::u16string_view text, int placement, const QRect& rect);

    // SetButtonText and RemoveButton return false if no button has this id.
    bool SetButtonText(std::u16string_view text, int id);
    void EnableButton(int id, bool enable);
    void EnableAllButtons(bool enable);
    bool RemoveButton(int id);
    void RemoveAllButtons();

    // Both functions replace the logo. If SetBitmapFromFile cannot read the file, it returns false and changes nothing.
    bool SetBitmapFromFile(std::u16string_view logoPath);
    void SetInfoText(std::u16string_view logoText, const QFont& font, const QColor& color);

private:
    struct ActionButton
    {
        QPushButton* button;
        int id;
        int placement;
    };

    void resizeEvent(QResizeEvent*) override { LayOut(); }
    void paintEvent(QPaintEvent* event) override;
    void LayOut();
    QSize GetLogoSize() const; // Empty if there is no logo.
    ActionButton* FindButton(int id);

    CUIController* m_controller = nullptr;
    std::vector<ActionButton> m_buttons; // In the order they were added.
    QPixmap m_logoPicture;               // If null, m_logoText is shown instead.
    Text m_logoText;
    QFont m_logoTextFont;
    QColor m_logoTextColor;
};
