using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Showdown;

/// <summary>Shows the result of a showdown's room: the best players, the player's own place, and the tickets that they have won.</summary>
public sealed class SongLeaderboardEvent_LeaderboardEndedDialog : UIDialog, IBackButtonHandler
{
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;
    [Inject] readonly LiveOpsLeaderboardEventsFrontEnd leaderboardEventsFrontEnd = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;

    /// <summary>Elements for the best players, beginning with the winner.</summary>
    [Authored] ProfileElement[] topProfiles = [];
    /// <summary>The numbers of the places on the podium, in the same order as <see cref="topProfiles"/>.</summary>
    [Authored] TamberText[] topPlaceTxts = [];
    /// <summary>The title. It congratulates players who are among the first three.</summary>
    [Authored] TamberText? titleTxt = null;
    /// <summary>The name of the song that was played, since the showdown may have been yesterday.</summary>
    [Authored] TamberText? songTxt = null;
    [Authored] TamberText firstPlaceNameTxt = null!, firstPlaceScoreTxt = null!, userPosTxt = null!, ticketCountTxt = null!;
    /// <summary>Repeats the player's place on the button that opens the complete ranking.</summary>
    [Authored] TamberText? userPosBtnTxt = null;
    [Authored] UIButton continueBtn = null!, leaderboardBtn = null!;
    /// <summary>Replaces the opening animation, in templates that need several animations in a row.</summary>
    [Authored] FlowChain? animateInChain = null;

    /// <summary>The height of each step of the podium, and the colour of its number.</summary>
    (float Height, Color Colour)[] steps = [];
    LiveOpsLeaderboardEvent evtGame = null!;
    Action? onEndedCallback;

    [Inject]
    void Listen()
    {
        AddExits(Continue, continueBtn);
        leaderboardBtn.AddListener(() => leaderboardEventsFrontEnd.OpenLeaderboard(evtGame));
        steps = [.. topProfiles.Zip(topPlaceTxts, static (profile, place) => (profile.Object.Rect!.AnchoredPosition.Y, place.Color))];
    }

    /// <summary>Sets up the dialog for a showdown.</summary>
    /// <param name="callback">Called when the player returns from the wheel of prizes.</param>
    public void Setup(LiveOpsLeaderboardEvent game, Action? callback)
    {
        evtGame = game;
        onEndedCallback = callback;
        var provider = leaderboardEvents.GetDataProvider(game);
        var rows = provider.GetLatestLeaderboardSynced();

        if (EnterAnimation) EnterAnimation.Clean();
        for (var i = 0; i < topProfiles.Length; i++)
        {
            topProfiles[i].Object.Active = i < rows.Count;
            if (i >= rows.Count) continue;
            topProfiles[i].Setup(rows[i].Player!);
            if (i < steps.Length) ShowStep(i, rows[i].Position);
        }
        // The opening animation has to end with the profiles in their new positions.
        if (EnterAnimation) EnterAnimation.Cache(true);

        if (rows.Count > 0)
        {
            if (string.IsNullOrEmpty(rows[0].Player!.Name)) firstPlaceNameTxt.SetLoc("player-you");
            else firstPlaceNameTxt.TrySetUnlocalisedText(rows[0].Player!.Name);
            firstPlaceScoreTxt.SetLoc(rows[0].Score);
        }
        else foreach (var text in new[] { firstPlaceNameTxt, firstPlaceScoreTxt }) text.SetLoc("rank-not-set-dash");

        var position = provider.User.Position;
        var score = provider.User.Score;
        UIUtils.TrySetLoc(titleTxt, score < 1 ? "event-showdown-result-title" : position switch
        {
            1 => "event-showdown-won", 2 or 3 => "event-showdown-podium", _ => "event-showdown-result-title",
        });
        UIUtils.TrySetLoc(songTxt, game.LeaderboardBeatmap is { } played
            ? TamberLang.GetTranslator("event-showdown-with").Bind("song", played.Song!.SongTitleLoc) : null);
        ShowPlace(userPosTxt, position);
        if (userPosBtnTxt) ShowPlace(userPosBtnTxt, position);
        ticketCountTxt.SetLoc(score < 1 ? 0 : game.GetTicketRewardCountForPosition(position));
    }

    /// <summary>Moves a profile to the step for its place. Players who share a place have the same height.</summary>
    void ShowStep(int index, int place)
    {
        var (height, colour) = steps[Math.Clamp(place - 1, 0, index)];
        var rect = topProfiles[index].Object.Rect!;
        rect.AnchoredPosition = rect.AnchoredPosition with { Y = height };
        topPlaceTxts[index].Color = colour;
        topPlaceTxts[index].SetLoc(place);
    }

    static void ShowPlace(TamberText text, int position)
    {
        if (position < 1) text.SetLoc("rank-not-set-dash");
        else text.SetLocOrdinal(position);
    }

    protected override IEnumerator TransitionIn() => animateInChain ? animateInChain.PlayCoroutine() : base.TransitionIn();

    public override void Enter(Action? onTransitionComplete = null)
    {
        base.Enter(onTransitionComplete);
        kestrineAudioState.LiveOpsLeaderboardEventResultsEnter();
    }

    /// <summary>Opens the wheel of prizes, where the tickets can be used. All other ways to close this dialog do the same.</summary>
    public bool OnBackButton()
    {
        if (!CanClose()) return true;
        Continue();
        return false;
    }

    void Continue()
    {
        if (!CanClose()) return;
        leaderboardEventsFrontEnd.ShowGachaRewardsDialog(evtGame, onEndedCallback);
        Close();
    }
}
