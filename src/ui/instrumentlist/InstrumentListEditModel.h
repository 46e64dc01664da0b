// Shows the instruments that the DTM knows, and has it look for them again. While it does, the list stays as it is.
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
    bool RequestRefresh() const; // False if the DTM refuses it.
    void CancelRefresh();
    void RefreshHasEnded(std::int32_t code, std::u16string_view list);
    void ShowProgress(std::u16string_view percent) const;

    void ShowList(std::u16string_view list) const;
    void ShowDtmInfo(std::u16string_view info) const;
    void OfferRefresh(bool isPossible) const; // Not while one is running.
    bool IsRefreshPossible() const;           // As the DTM's state is now.

    ComPtr<ITavrelAccess> m_access;             // Null after Shutdown, or if the DTM has none.
    CInstruListProgressDlg* m_dialog = nullptr; // While it is open.
    bool m_isRefreshing = false;
    bool m_isCancelRequested = false; // Since the last refresh began.
};
