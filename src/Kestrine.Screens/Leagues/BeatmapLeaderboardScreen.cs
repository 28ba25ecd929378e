using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Leagues;

/// <summary>Shows the ranking of a song, in the song's colours.</summary>
public sealed class BeatmapLeaderboardScreen : UIDialog
{
    [Inject] readonly BeatmapLeaderboardScreenController screenController = null!;
    [Inject] readonly FriendLeaderboards friendLeaderboards = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;

    [Authored] CanvasGroup screenCanvasGroup = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] FixedListLeaderboardView leaderboardView = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton playSongButton = null!;
    /// <summary>
    /// Shows the text that the caller has chosen. If this is null, <see cref="playSongButton"/> shows the text, if it has a label.
    /// </summary>
    [Authored] UIButtonText? playTextButton = null;
    [Authored] UIButton addFriendButton = null!;
    /// <summary>Buttons that invite friends, in the empty places of a short ranking. The last place comes first.</summary>
    [Authored] UIButton[] addFriendsButtons = [];
    /// <summary>Plays the screen's entrance, and then moves the player's row to its new place.</summary>
    [Authored] FlowChain animateInFlowChain = null!;
    [Authored] ProxyChainStep animateRankChangeProxy = null!;

    /// <summary>"FriendLeaderboard" is always on, "NoFriends" only while nobody but the player is in the ranking.</summary>
    [Authored] FlowMultiToggle? states = null;
    /// <summary>Objects of the template that this screen doesn't use, and hides.</summary>
    [Authored] SceneObject[] disabledGOs = [];

    BeatmapLeaderboardScreenSetup setup = null!;
    /// <summary>Whether the entrance animation has ended. Until then, the rows are still moving, and aren't refreshed.</summary>
    bool hasEntered;

    [Inject]
    void Listen(Signal<LeaderboardListChangedEvent> listChanged)
    {
        AddExits(closeButtons);
        playSongButton.AddListener(() => Close(setup.OnPlaySong));
        foreach (var button in addFriendsButtons.Append(addFriendButton)) button.AddListener(() => Close(setup.OnAddFriend));
        listChanged.Add(change =>
        {
            if (hasEntered && change.Leaderboard.AreTheSame(Leaderboard)) RefreshLeaderboard();
        }, this);
    }

    LeaderboardInfo Leaderboard => leaderboardNaming.GetBeatmapLeaderboardInfo(setup.BeatmapTemplate, friendsOnly: true);

    public void Setup(BeatmapLeaderboardScreenSetup setup)
    {
        this.setup = setup;
        songInfoElement.Setup(setup.BeatmapTemplate);
        var labelled = playTextButton ? playTextButton : playSongButton as UIButtonText;
        if (labelled && setup.PlayButtonLoc != "") labelled.SetLoc(setup.PlayButtonLoc);
        leaderboardView.Setup([]);
        addFriendButton.Object.Active = setup.OnAddFriend != null;
        ShowInvitations();
        if (friendLeaderboards.GetCachedLeaderboard(Leaderboard).Count == 0) friendLeaderboards.SyncLeaderboard(Leaderboard);
    }

    void ShowInvitations()
    {
        var rows = screenController.GetBeatmapFriendLeaderboardEntries(setup.BeatmapTemplate).Count;
        for (var i = 0; i < addFriendsButtons.Length; i++)
            addFriendsButtons[i].Object.Active = setup.OnAddFriend != null && i < addFriendsButtons.Length - rows + 1;
        if (states)
        {
            states["FriendLeaderboard"] = true;
            states["NoFriends"] = rows < 2;
        }
    }

    public void RefreshLeaderboard()
    {
        leaderboardView.Setup(screenController.GetBeatmapFriendLeaderboardEntries(setup.BeatmapTemplate));
        leaderboardView.MoveToPlayer();
        ShowInvitations();
    }

    protected override IEnumerator TransitionIn()
    {
        setup.OnScreenTransitionIn?.Invoke();
        foreach (var unused in disabledGOs) unused.Active = false;
        // The screen is transparent until its rows are laid out.
        screenCanvasGroup.Alpha = 0;
        yield return leaderboardView.SetupWithRankChangeAnimations(
            screenController.GetBeatmapFriendLeaderboardEntries(setup.BeatmapTemplate), animateRankChangeProxy);
        screenCanvasGroup.Alpha = 1;
        yield return animateInFlowChain.PlayCoroutine();
        leaderboardView.HandleAnimationComplete();
        hasEntered = true;
        // Friends may have played since the ranking was loaded.
        friendLeaderboards.SyncLeaderboard(Leaderboard);
    }

    protected override IEnumerator TransitionOut()
    {
        setup.OnScreenTransitionOut?.Invoke();
        return base.TransitionOut();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        hasEntered = false;
        // Undoes the exit animation, since the next entrance might not reset everything that the exit has moved.
        if (CloseAnimation) CloseAnimation.RestoreToOriginalState();
        leaderboardView.HandleAnimationComplete();
        leaderboardView.Clear();
    }
}
