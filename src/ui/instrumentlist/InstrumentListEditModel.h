// The edit model of the instrument list, which shows the instruments that the DTM knows. When the user clicks Refresh,
// the DTM searches for instruments again. The list does not change until the search has ended.
#pragma once

#include "fdt/ITavrelAccess.h"
#include "ui/framework/EditModelBase.h"

class CInstruListProgressDlg;

class CInstrumentListEditModel final : public CEditModelBase
{
public:
    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;

private:
    enum Button : int
    {
        Help,
        Refresh,
        Close
    };

    bool OnActionEvent(CActionEvent& event) override;

    void RefreshInstrumentList();
    void RunProgressDialog();
    bool RequestRefresh() const; // Returns false if the DTM rejects the request.
    void CancelRefresh();
    void OnRefreshEnded(std::int32_t code, std::u16string_view list);
    void ShowProgress(std::u16string_view percent) const;

    void ShowList(std::u16string_view list) const;
    void ShowDtmInfo(std::u16string_view info) const;

    // Enables the Refresh button if `isPossible` is true, no refresh is running, and the user is not an observer.
    void EnableRefreshButton(bool isPossible) const;
    bool IsRefreshPossible() const; // Returns false if the DTM cannot communicate.

    ComPtr<ITavrelAccess> m_access; // Null after Shutdown, or if the DTM does not implement the interface.
    CInstruListProgressDlg* m_progressDialog = nullptr; // Null if the dialog is not open.
    bool m_isRefreshing = false;
    bool m_isCancelRequested = false; // Reset when a refresh starts.
};
