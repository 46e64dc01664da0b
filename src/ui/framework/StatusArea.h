// The status bar of a user interface. It has one pane for each state that the functions below can set, and one for a
// message. UpdateUI updates the panes that a notification from the DTM affects.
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
    enum LockState : int
    {
        DataSet = 1,
        DataSetLocked,
        Device,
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

    // Each function replaces the complete content of its pane. An unknown connection state is shown as Disconnected,
    // and an unknown data set state as Default. For an unknown lock state or device status, the pane becomes empty.
    void SetMessageText(std::u16string_view text);
    void SetConnectionState(int state);
    void SetDataSetState(int state);
    void SetLockState(int state);
    void SetDeviceStatus(int status);
    void SetCommunicating(bool on);
    void SetModifiedInDevice(bool on);
    void SetDirectMode(bool on);

    void UpdateUI(std::int32_t code, std::u16string_view text);

    // Convert the values of the attributes `state` and `dataSetState` in a DTMInfo document.
    static int ToConnectionState(std::u16string_view word);
    static int ToDataSetState(std::u16string_view word);

private:
    struct Pane
    {
        QLabel* icon;
        QLabel* text;
    };

    void resizeEvent(QResizeEvent*) override;
    void Show(std::size_t pane, int icon, int textId, int tipId); // -1 means no icon, text or tooltip.
    void ShowFlag(std::size_t pane, bool on, int icon, int tipId);
    Text TextById(int id) const;

    const CTextProvider* m_texts = nullptr;
    std::vector<Pane> m_panes;
};
