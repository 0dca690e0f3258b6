// Brings the server area's and the user's resources up to date in the middle of the game, and reads tables, scripts and
// settings anew: nobody has to start again. A box asks first, shows how it went, and can stop it. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/resources/resource_update.h"

#include <memory>
#include <string>

class UpdateAgent : public Singleton<UpdateAgent> {
public:
    static void Ask();

    // Why it can't begin; empty when it can. What happens is told in the box of that name.
    std::string Init(const std::string& messageBox);
    void Start(); // a run that is under way is broken off first
    void Stop();

    enum LoadAgentState : int { Null, Download = 2, Loaded };
    LoadAgentState State() const { return m_loadState; }

private:
    engine::Routine Run(std::shared_ptr<ResourceUpdate> update);
    void LoadPools();
    void OnLoadDone();
    void Say(const std::string& text) const;
    void CloseBox() const;

    LoadAgentState m_loadState = Null;
    std::string m_box;
    std::shared_ptr<ResourceUpdate> m_update; // the last that was started
    std::weak_ptr<void> m_fetching;           // one at a time: they write the same files
};
