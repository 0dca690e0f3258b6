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

// The same for a window of that class.
template <class T>
class RefTo : public WndRef {
public:
    RefTo() = default;
    RefTo(const T* window) : WndRef(window) {}
    T* Get() const { return static_cast<T*>(WndRef::Get()); }
};
