// The edit model of the instrument list. The Refresh button starts a new search for instruments.
#pragma once

#include "fdt/ITavrelAccess.h"
#include "ui/framework/EditModelBase.h"

class CInstruListProgressDlg;

class CInstrumentListEditModel final : public CEditModelBase
{
public:
    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;

private:
    enum ButtonId : int
    {
        Help,
        Refresh,
        Close
    };

    bool OnActionEvent(CActionEvent& event) override;

    void RefreshInstrumentList(); // Searches for instruments, and then updates the displayed list.
    void RunProgressDialog();
    bool RequestRefresh() const; // Returns false if the DTM rejects the request.
    void CancelRefresh();
    void OnRefreshEnded(std::int32_t notificationCode, std::u16string_view listDocument);
    void ShowProgress(std::u16string_view percentText) const;

    void ShowList(std::u16string_view listDocument) const;
    void OnDtmInfoChanged(std::u16string_view dtmInfoDocument) const;

    void UpdateRefreshButton(bool isRefreshPossible) const;
    bool IsRefreshPossible() const; // Returns false if the DTM has no communication path.

    ComPtr<ITavrelAccess> m_dtmAccess; // Null after Shutdown, or if the DTM does not implement the interface.
    CInstruListProgressDlg* m_progressDialog = nullptr; // Null if the dialog is not open.
    bool m_isRefreshing = false;
    bool m_isCancelRequested = false; // Reset when a refresh starts.
};
