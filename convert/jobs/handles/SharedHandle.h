#pragma once

#include <utility>

/// One hold on something that several may hold. `Share` gives a further hold on what it is given,
/// `Release` gives one up; neither is called with null.
template <class T, auto Share, auto Release>
class SharedHandle
{
public:
    SharedHandle() = default;

    /// Takes over a hold that was the caller's.
    static SharedHandle adopt(T *object) { return SharedHandle(object); }

    /// The caller keeps its own hold.
    static SharedHandle share(T *object) { return SharedHandle(object ? Share(object) : nullptr); }

    SharedHandle(const SharedHandle &other)
        : SharedHandle(other.m_object ? Share(other.m_object) : nullptr)
    {
    }
    SharedHandle(SharedHandle &&other) noexcept
        : SharedHandle(other.take())
    {
    }
    SharedHandle &operator=(SharedHandle other) noexcept
    {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~SharedHandle()
    {
        if (m_object)
            Release(m_object);
    }

    T *get() const { return m_object; }
    T *operator->() const { return m_object; }
    explicit operator bool() const { return m_object != nullptr; }

    /// The hold becomes the caller's.
    [[nodiscard]] T *take() { return std::exchange(m_object, nullptr); }

private:
    explicit SharedHandle(T *object)
        : m_object(object)
    {
    }

    T *m_object = nullptr;
};
