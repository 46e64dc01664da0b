// The status bar of a user interface: connection, data set, lock and device, what goes on, and a message. It follows
// the notifications of the DTM by itself. Each call replaces all that its pane has shown.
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

    // Other numbers count as Disconnected and as Default, or leave the pane empty.
    void SetMessageText(std::u16string_view text);
    void SetConnectionState(int state);
    void SetDataSetState(int state);
    void SetLockState(int state);
    void SetDeviceStatus(int status);
    void SetCommunicating(bool on);
    void SetModifiedInDevice(bool on);
    void SetDirectMode(bool on);

    void UpdateUI(std::int32_t code, std::u16string_view text);

    // From the words by which a DTM tells its states.
    static int ToConnectionState(std::u16string_view word);
    static int ToDataSetState(std::u16string_view word);

private:
    struct Pane
    {
        QLabel* icon;
        QLabel* text;
    };

    void resizeEvent(QResizeEvent*) override;
    void Show(std::size_t pane, int icon, int textId, int tipId); // -1: none
    void ShowFlag(std::size_t pane, bool on, int icon, int tipId);
    Text TextById(int id) const;

    const CTextProvider* m_texts = nullptr;
    std::vector<Pane> m_panes;
};
