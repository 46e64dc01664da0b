// The button bar at the bottom of a user interface, with an optional logo on the left.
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

    // Adds a button that sends a CActionEvent with `id` when it is clicked. Returns false if the id is already in use.
    bool AddButton(int id, std::u16string_view text, int placement = Right);

    // Like AddButton(), but `rect` determines the height and the minimum width of the button.
    bool AddButtonWithRect(int id, std::u16string_view text, int placement, const QRect& rect);

    bool SetButtonText(std::u16string_view text, int id);
    void EnableButton(int id, bool enable);
    void EnableAllButtons(bool enable);
    bool RemoveButton(int id);
    void RemoveAllButtons();

    // Shows a picture as the logo. Returns false and changes nothing if the file cannot be read.
    bool SetBitmapFromFile(std::u16string_view logoPath);

    // Shows `logoText` instead of a logo picture.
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
    std::vector<ActionButton> m_buttons;
    QPixmap m_logoPicture; // If null, m_logoText is shown instead.
    Text m_logoText;
    QFont m_logoTextFont;
    QColor m_logoTextColor;
};
