// Sets a flag to true. The destructor sets the flag to false, even if the flag was already true before.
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
