// Those who are to be told of something, each as long as he lives. They may come and go while they are told.
//
//     class CampaignView : public Audience<CampaignView> {
//     public:
//         virtual void OnCampaigns() = 0;
//     };
//     CampaignView::Tell([](CampaignView& view) { view.OnCampaigns(); });
#pragma once

#include <algorithm>
#include <vector>

template <class View>
class Audience {
public:
    Audience() { All().push_back(this); }
    virtual ~Audience() { std::erase(All(), this); }
    Audience(const Audience&) = delete;
    Audience& operator=(const Audience&) = delete;

    template <class Call>
    static void Tell(Call call)
    {
        const std::vector<Audience*> all = All();
        for (Audience* const one : all)
            if (std::ranges::find(All(), one) != All().end())
                call(static_cast<View&>(*one));
    }

private:
    // Lasts until the process ends, as some of them do.
    static std::vector<Audience*>& All()
    {
        static auto& all = *new std::vector<Audience*>;
        return all;
    }
};
