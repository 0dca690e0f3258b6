// A reference to a window that answers none once the window is deleted. Keep these, never pointers, wherever something
// outlives a call.
#pragma once

class RDWndBase;

class WndRef {
public:
    WndRef() = default;
    WndRef(const RDWndBase* window);
    RDWndBase* Get() const;
    int Handle() const { return m_handle; }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const WndRef&, const WndRef&) = default;

private:
    int m_handle = 0;
};
