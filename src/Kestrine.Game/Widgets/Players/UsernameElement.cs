using Kestrine.Game.Social;

namespace Kestrine.Game.Widgets.Players;

public sealed class UsernameElementState : TypedFlowMultiToggle<UsernameElementState.State>
{
    public enum State { HasPremium }
}

/// <summary>A player's name, which can look different if the player has the season's premium pass.</summary>
public sealed class UsernameElement : UIElement
{
    [Inject] readonly UserSeasons seasons = null!;

    [Authored] TamberText[] usernameLabels = [];
    [Authored] UsernameElementState? states = null;

    public void Setup(SocialPlayer player)
    {
        foreach (var label in usernameLabels) label.SetLocalisedText(player.Name);
        if (states) states[UsernameElementState.State.HasPremium] = player.Visuals?.premiumSeason is { } season
            && (season == seasons.ActiveSeason || UserSeasons.IsSeasonWithinTime(season, seasons.ExecutionTimestampWithOffset));
    }
}
