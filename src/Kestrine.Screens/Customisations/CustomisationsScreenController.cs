using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Customisations;

/// <summary>The tab in which the player chooses what they wear.</summary>
public sealed class CustomisationsScreenController : ScreenTab<CustomisationsScreen>
{
    public override MainMenuModel.Tab Tab => MainMenuModel.Tab.Customisations;
    public override MainMenuState State => MainMenuState.Customisations;
    protected override bool ShowsCurrencies => false;
}

/// <summary>
/// Counts the items that the player has won and not yet seen. Without new items, shows 1 if track skins have been unlocked but not yet
/// visited.
/// </summary>
public sealed class NewCosmeticsBadge(UserRoosters userRoosters, TrackSkinSystem trackSkinSystem) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Customisations;

    public int Count
    {
        get
        {
            var count = CountNew();
            if (count > 0) return count;
            return trackSkinSystem.ShouldShowTrackSkinFeatureUnlockedFtue() ? 1 : 0;
        }
    }

    int CountNew() =>
        userRoosters.SearchCount(UserTrackSkins.GetAnyNewRoosterWildcardQuery()) + userRoosters.SearchCount(
            UserProfileIcons.GetAnyNewRoosterWildcardQuery())
        + userRoosters.SearchCount(UserCallingCards.GetAnyNewRoosterWildcardQuery())
            + userRoosters.SearchCount(UserEmojis.GetAnyNewRoosterWildcardQuery());
}
