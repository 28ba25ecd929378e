using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Profile;

/// <summary>Shows the profile of another player. The dialog closes if there is no such profile.</summary>
public sealed class PublicViewProfileScreen : UIDialog
{
    public enum SourceScreen { Unknown, Leaderboard_Local, Leaderboard_Friends, Leaderboard_BeatmapFriends, FriendList }

    /// <summary>While the profile loads, the player can't close the dialog for up to this many seconds.</summary>
    const double MaxSecondsHeld = 5;

    [Inject] readonly ProfileStatsDataProvider profileDataProvider = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;

    [Authored] ProfileElement? profileElement = null;
    [Authored] ProfileStatsElement? statsUi = null;
    /// <summary>Shows how many stars the player has in total.</summary>
    [Authored] GradeSummaryEntry? starEntry = null;
    /// <summary>Has the states "loading" and "loaded".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton[] closeButtons = [];

    SocialPlayer player = null!;

    /// <summary>Empty, since this screen sends an analytics event of its own, which also names the profile's owner.</summary>
    public override string AnalayticsTrackingName => "";

    [Inject]
    void Listen() => AddExits(closeButtons);

    public void Setup(SocialPlayer player, SourceScreen sourceScreenForAnalytics)
    {
        this.player = player;
        if (profileElement) profileElement.Setup(player);
        analytics.TrackEvent(analytics.GetEvent(AppViewEvent).Add(app_funnel_page, view_profile)
            .Add(view_profile_source, sourceScreenForAnalytics.ToString()).Add(view_profile, player.Clide));
        ShowState(isLoaded: false);
        EnableCloseButtons(false);
        if (State == ScreenState.Active) StartRoutine(Load(player));
    }

    void EnableCloseButtons(bool enable)
    {
        foreach (var button in closeButtons) button.Object.Active = enable;
    }

    /// <summary>
    /// Loads the profile only after the transition: if there is no profile, the dialog has to close, which isn't possible during the
    /// transition.
    /// </summary>
    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        StartRoutine(Load(player));
    }

    IEnumerator Load(SocialPlayer shown)
    {
        var hasAnswered = false;
        using (eventBus.LockInteraction("PublicViewProfileScreen"))
        {
            profileDataProvider.LoadDataFor(shown.Clide, data =>
            {
                hasAnswered = true;
                OnDataLoaded(shown, data);
            });
            yield return Routine.WaitUntil(() => hasAnswered, MaxSecondsHeld);
        }
        if (player == shown) EnableCloseButtons(true);
    }

    void OnDataLoaded(SocialPlayer loadedPlayer, PublicProfileStatsData? data)
    {
        if (!this || player != loadedPlayer) return;
        if (data == null)
        {
            TryClose();
            return;
        }
        ShowState(isLoaded: true);
        if (statsUi) statsUi.Setup(data);
        if (starEntry) starEntry.Setup(null, data.TotalStars);
    }

    void ShowState(bool isLoaded)
    {
        if (starEntry) starEntry.Show(isLoaded);
        if (!state) return;
        state.Setup();
        state["loading"] = !isLoaded;
        state["loaded"] = isLoaded;
    }
}

public static class PublicProfiles
{
    /// <summary>Shows a player's profile, if the game can show the profiles of other players.</summary>
    public static void ShowProfile(
        this ScreenManager screenManager, ProfileStatsDataProvider profiles, SocialPlayer player,
        PublicViewProfileScreen.SourceScreen source)
    {
        if (profiles.PlayerViewingEnabled) screenManager.RequestDialog<PublicViewProfileScreen>(screen => screen.Setup(player, source));
    }
}
