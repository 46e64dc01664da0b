// The status bar of a user interface, with a message and the state of the DTM.
#pragma once

#include "platform/Text.h"

#include <QWidget>

#include <vector>

class CTextProvider;
class QLabel;

class CStatusArea final : public QWidget
{
public:
    CStatusArea();

    void SetTextResource(const CTextProvider* texts) { m_texts = texts; }
    int GetHeight() const { return 22; }

    enum ConnectionState : int
    {
        Connected,
        Disconnected,
        GoingOnline,
        GoingOffline,
        Aborted
    };
    enum DataSetState : int
    {
        Default,
        ValidModified,
        InvalidModified,
        AllDataLoaded
    };
    enum LockState : int // What the user interface edits, and whether it is locked.
    {
        DataSetUnlocked = 1,
        DataSetLocked,
        DeviceUnlocked,
        DeviceLocked
    };
    enum DeviceStatus : int
    {
        Failure = 1,
        FunctionalCheck,
        OffSpecification,
        MaintenanceRequired,
        Good
    };

    void SetMessageText(std::u16string_view text);
    void SetConnectionState(int state);
    void SetDataSetState(int state);
    void SetLockState(int state);
    void SetDeviceStatus(int status);
    void SetCommunicating(bool on);
    void SetModifiedInDevice(bool on);
    void SetDirectMode(bool on);

    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);

    // These functions convert attributes of a DTMInfo document. Unknown values become Disconnected or Default.
    static int ParseConnectionState(std::u16string_view attribute);
    static int ParseDataSetState(std::u16string_view attribute);

private:
    struct Pane
    {
        QLabel* icon;
        QLabel* text;
    };

    void resizeEvent(QResizeEvent*) override;
    void ShowInPane(std::size_t pane, int iconId, int textId, int tipId); // Pass -1 for no icon, text or tooltip.
    void ShowOrClearPane(std::size_t pane, bool isShown, int iconId, int tipId);
    Text GetTextById(int id) const;

    const CTextProvider* m_texts = nullptr;
    std::vector<Pane> m_panes;
};
