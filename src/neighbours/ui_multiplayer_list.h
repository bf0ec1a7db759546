#pragma once

#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "framework/ui_panel.h"
#include "online/online_manager.h"

namespace tundrel {

/// Farms that the player can visit: friends, whom he adds by their codes, and neighbours, who are found for him.
class UI_MultiplayerList : public UIPanel {
public:
    enum Tap { FriendList, Neighbourhood };

    void UpdateList();
    void SetTap(int selectedTab);
    void AddFriendPanelOpen();
    void CancelAddFriendPanel();
    void AddnewFriend();
    void RefreshNeighbourhood();
    bool GoToFarm(const FarmSetup& farmSetup);  ///< false if there is nothing to be seen
    void ShareID();

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    std::vector<FarmSetup> Farms() const;
    void ShowFirstCard();
    engine::Ref<engine::Object> RowOf(engine::RecyclingList& list, int index);
    void Visit(const std::string& id);
    void Forget(const std::string& id);

    std::vector<FarmSetup> m_farms;  // of the chosen tab
    int SelectedTab = FriendList;
    bool wasFetching = false;
    bool loaded = false;  // on the way to somebody

    engine::Ref<engine::Object> AddFriendPanel, Code, ShareButton, AddfriendButton, FetchingSymbol, RefreshNeighbour,
        Binoculars, Nobody;
    engine::Ref<engine::Text> PlayerID, DescriptionText, m_why;
    engine::Ref<engine::Toggle> ToFriendBtn, ToNeighbourBtn;
    engine::Ref<engine::TextInput> addPlayerText;
    engine::Ref<engine::RecyclingList> Players;

    BOOST_DESCRIBE_CLASS(UI_MultiplayerList, (UIPanel), (), (),
                         (AddFriendPanel, Code, ShareButton, AddfriendButton, FetchingSymbol, RefreshNeighbour,
                          Binoculars, PlayerID, DescriptionText, Nobody, m_why, ToFriendBtn, ToNeighbourBtn,
                          addPlayerText, Players))
};

}  // namespace tundrel
