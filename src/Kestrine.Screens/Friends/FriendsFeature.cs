using Kestrine.Game.Social;
using Kestrine.Screens.Friends;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;

[assembly: Feature<FriendsFeature>]

namespace Kestrine.Screens.Friends;

/// <summary>Finding other players, if a server has any, and being friends with them.</summary>
public sealed class FriendsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container) =>
        container.BindCollection<IMenuTabBadge>().From<FriendRequestsBadge>();

    public override void AddPlayScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<ShareConfirmDialog>(templates.FriendShareScoreDialog);
}

/// <summary>Counts the friend requests and the friends' activities that the player hasn't seen yet.</summary>
public sealed class FriendRequestsBadge(
    UserSocialFeedData feed, FeatureFlags featureFlags, SocialScreenController socialScreenController) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Social;
    public int Count => featureFlags.FriendListEnabled && socialScreenController.CallsPlayer ? feed.CountNew() : 0;
}
