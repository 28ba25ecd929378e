using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Leagues;

/// <summary>
/// Ranks the player among all rivals, or among those who are about as good. Regular and deluxe songs have separate rankings.
/// </summary>
public sealed class LeagueScreen : UIDialog, IBackButtonHandler
{
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly SocialScreenController socialScreenController = null!;
    [Inject] readonly IReadOnlyGameService gameService = null!;

    [Authored] GlobalLeaderboardView? globalLeagueView = null, friendLeagueView = null, globalDeluxeView = null, friendDeluxeView = null;
    [Authored] UIToggle? globalLeagueToggle = null, friendLeagueToggle = null, deluxeToggle = null;
    [Authored] ToggleGroup? leagueToggles = null;
    /// <summary>Hidden if the other players are simulated by the game.</summary>
    [Authored] UIButton? addFriendButton = null;
    [Authored] UIButton? backButton = null;
    [Authored] FtueTabsBlurBackground? ftueTabBlur = null;
    [Authored] SceneObject[] deluxeFeatureEnabledGos = [], deluxeFeatureDisabledGos = [];
    /// <summary>Labels that show the name of the player's country, if it is known.</summary>
    [Authored] TamberText[] localTabTexts = [];
    /// <summary>Labels that say with whom the player is compared.</summary>
    [Authored] TamberText? globalSubtitle = null, friendSubtitle = null;

    GlobalLeaderboardView? currentLeagueView;
    bool isChangingView;

    public override string AnalayticsTrackingName => "LeaderboardScreen";

    [Inject]
    void Listen()
    {
        Setup(globalLeagueView, "GlobalLeaderboard", BeatmapVariantType.Regular, friendsOnly: false);
        Setup(friendLeagueView, "FriendsLeaderboard", BeatmapVariantType.Regular, friendsOnly: true);
        Setup(globalDeluxeView, "GlobalDeluxeLeaderboard", BeatmapVariantType.Promode, friendsOnly: false);
        Setup(friendDeluxeView, "FriendsDeluxeLeaderboard", BeatmapVariantType.Promode, friendsOnly: true);

        foreach (var toggle in new[] { globalLeagueToggle, friendLeagueToggle })
        {
            if (!toggle) continue;
            toggle.SetGroup(leagueToggles);
            toggle.AddToggleChangedEvent(change =>
            {
                if (change.NowOn) HandleToggled();
            });
        }

        backButton.TryAddListener(mainMenuController.GoBack);
        if (addFriendButton)
        {
            addFriendButton.Object.Active = featureFlags.FriendListEnabled;
            addFriendButton.AddListener(() => socialScreenController.Open(SocialScreen.TabState.Friends));
        }

        foreach (var part in deluxeFeatureEnabledGos) part.Active = featureFlags.DeluxeModeEnabled;
        foreach (var part in deluxeFeatureDisabledGos) part.Active = !featureFlags.DeluxeModeEnabled;
        if (featureFlags.DeluxeModeEnabled) deluxeToggle.TryAddToggleChangedEventListener(_ => HandleToggled());
        foreach (var label in localTabTexts) ShowLocation(label);
        if (gameService is LocalRivals { AreStrongestNear: true }) UIUtils.TrySetLoc(friendSubtitle, "league-text-strongest");
    }

    void ShowLocation(TamberText label)
    {
        var code = leaderboardNaming.GetLeaderboardTabCountryCode();
        var country = "country-" + code.ToLowerInvariant();
        if (Lang.HasTran(country)) label.SetLoc(country);
        else if (code.Length > 0 && featureFlags.IsEnabled(gameConfig!.leaderboardsConfig.showCountryCodeAsFallbackTabName))
            label.SetLocalisedText(code.ToUpperInvariant());
        else label.SetLoc("league-screen-local");
    }

    void Setup(GlobalLeaderboardView? view, string appViewString, BeatmapVariantType type, bool friendsOnly)
    {
        if (!view) return;
        view.Setup(leaderboardNaming.GetGlobalLeaderboardInfo(type, friendsOnly), appViewString);
        view.Root.Active = false;
    }

    GlobalLeaderboardView? ChosenView => (deluxeToggle is { IsOn: true } && featureFlags.DeluxeModeEnabled,
        friendLeagueToggle is { IsOn: true }) switch
    {
        (false, false) => globalLeagueView,
        (false, true) => friendLeagueView,
        (true, false) => globalDeluxeView,
        (true, true) => friendDeluxeView,
    };

    void HandleToggled()
    {
        if (State != ScreenState.Active || !ChosenView) return;
        TrackAppView(ChosenView.AppViewString);
        if (!isChangingView) coroutineRunner.StartCoroutine(ChangeView());
    }

    /// <summary>Switches to the chosen view. If the player chooses another view in the meantime, then switches to that view.</summary>
    IEnumerator ChangeView()
    {
        isChangingView = true;
        try
        {
            while (this && State != ScreenState.Inactive && ChosenView && currentLeagueView != ChosenView)
            {
                if (currentLeagueView)
                {
                    yield return currentLeagueView.MakeWay();
                    currentLeagueView.Root.Active = false;
                }

                // Meanwhile, the player may have chosen a view that the template leaves out.
                currentLeagueView = ChosenView ? ChosenView : currentLeagueView!;
                currentLeagueView.Root.Active = true;
                var isAmongFriends = currentLeagueView == friendLeagueView || currentLeagueView == friendDeluxeView;
                GameObjectUtils.SetActiveIfExists(globalSubtitle, !isAmongFriends);
                GameObjectUtils.SetActiveIfExists(friendSubtitle, isAmongFriends);

                currentLeagueView.OnTransitionIn();
                yield return currentLeagueView.TransitionIn();
            }
        }
        finally { isChangingView = false; }
    }

    protected override IEnumerator TransitionIn()
    {
        if (currentLeagueView) currentLeagueView.Root.Active = false;
        currentLeagueView = null;
        coroutineRunner.StartCoroutine(ChangeView());
        yield return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenEnter();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenLeft();
        foreach (var view in new[] { globalLeagueView, friendLeagueView, globalDeluxeView, friendDeluxeView })
            if (view) view.TransitionOut();
    }

    public bool OnBackButton()
    {
        mainMenuController.GoBack();
        return false;
    }
}
