// The button bar at the bottom of a user interface. It can also show a logo on the left, which is either a picture or a
// line of text.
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

    // Adds a button and makes it wide enough for its text. When the user clicks the button, the edit model receives a
    // CActionEvent with this id. Returns false if another button already has the id.
    bool AddButton(int id, std::u16string_view text, int placement = Right);

    // Like AddButton, but uses the size of `rect` instead of the default size. Ignores the position of `rect`.
    bool AddButtonWithRect(int id, std::u16string_view text, int placement, const QRect& rect);

    // SetButtonText and RemoveButton return false if there is no button with this id.
    bool SetButtonText(std::u16string_view text, int id);
    void EnableButton(int id, bool enable);
    void EnableAllButtons(bool enable);
    bool RemoveButton(int id);
    void RemoveAllButtons();

    // Show a picture or a text as the logo, and replace the previous logo. SetBitmapFromFile returns false if the file
    // cannot be read.
    bool SetBitmapFromFile(std::u16string_view path);
    void SetInfoText(std::u16string_view text, const QFont& font, const QColor& color);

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
    std::vector<ActionButton> m_buttons; // In the order in which they were added.
    QPixmap m_logo;                      // If null, the logo is m_infoText.
    Text m_infoText;
    QFont m_infoFont;
    QColor m_infoColor;
};
