// The strip with the buttons of a user interface, below its view. At its left end it may show a logo: a picture or a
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
        Left = 1 // Beside the logo.
    };

    void SetUIController(CUIController* controller) { m_controller = controller; }
    int GetHeight() const { return UnitsToHeight(28); }

    // Buttons are known by the id that their click sends, and grow with their text. The answers are false for an id
    // that is unknown, or taken.
    bool AddButton(int id, std::u16string_view text, int placement = Right);
    bool AddButtonWithRect(int id, std::u16string_view text, int placement, const QRect& place);
    bool SetButtonText(std::u16string_view text, int id);
    void EnableButton(int id, bool enable);
    void EnableAllButtons(bool enable);
    bool RemoveButton(int id);
    void RemoveAllButtons();

    bool SetBitmapFromFile(std::u16string_view path); // False if it cannot be shown.
    void SetInfoText(std::u16string_view text, const QFont& font, const QColor& colour);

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
    QSize GetLogoSize() const; // Of the picture or text at the left end; empty without one.
    ActionButton* Find(int id);

    CUIController* m_controller = nullptr;
    std::vector<ActionButton> m_buttons; // In the order of their adding.
    QPixmap m_logo;                      // Null: the text is shown.
    Text m_infoText;
    QFont m_infoFont;
    QColor m_infoColour;
};
