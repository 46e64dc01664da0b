// Sets a flag to true for as long as this object exists.
#pragma once

class CAutoFlag
{
public:
    explicit CAutoFlag(bool& flag) : m_flag(flag) { m_flag = true; }
    CAutoFlag(const CAutoFlag&) = delete;
    CAutoFlag& operator=(const CAutoFlag&) = delete;
    ~CAutoFlag() { m_flag = false; }

    bool IsSet() const { return m_flag; }

private:
    bool& m_flag;
};
