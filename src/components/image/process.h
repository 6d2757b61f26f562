#pragma once
#include <functional>

// What the transform and every filter share: they tell their owner when a setting changed, once for many
// changes between BeginUpdate and EndUpdate.
class TImageBaseProcess {
  public:
    TImageBaseProcess() = default;
    virtual ~TImageBaseProcess() = default;
    TImageBaseProcess(const TImageBaseProcess&) = delete;

    std::function<void()> OnChange;

    void BeginUpdate() { ++updates_; }
    virtual void EndUpdate()
    {
        if (--updates_ > 0 || !pending_) return;
        pending_ = false;
        Changed();
    }

  protected:
    bool isUpdating() const { return updates_ > 0; }
    void Changed()
    {
        if (isUpdating())
            pending_ = true;
        else if (OnChange)
            OnChange();
    }

  private:
    int updates_ = 0;
    bool pending_ = false;
};
