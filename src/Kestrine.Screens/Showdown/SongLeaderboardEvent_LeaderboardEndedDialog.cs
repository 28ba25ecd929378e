using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Showdown;

/// <summary>The result: who was best, the player's own place, and the tickets for it.</summary>
public sealed class SongLeaderboardEvent_LeaderboardEndedDialog : UIDialog, IBackButtonHandler
{
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;
    [Inject] readonly LiveOpsLeaderboardEventsFrontEnd leaderboardEventsFrontEnd = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;

    /// <summary>The best first.</summary>
    [Authored] ProfileElement[] topProfiles = [];
    /// <summary>The numbers on the steps of the podium, in the same order as the profiles.</summary>
    [Authored] TamberText[] topPlaceTxts = [];
    /// <summary>Congratulates a player who is among the first three.</summary>
    [Authored] TamberText? titleTxt = null;
    /// <summary>Names the song that was played, since the showdown may have been yesterday.</summary>
    [Authored] TamberText? songTxt = null;
    [Authored] TamberText firstPlaceNameTxt = null!, firstPlaceScoreTxt = null!, userPosTxt = null!, ticketCountTxt = null!;
    /// <summary>Repeats the player's place on the button that leads to the whole ranking.</summary>
    [Authored] TamberText? userPosBtnTxt = null;
    [Authored] UIButton continueBtn = null!, leaderboardBtn = null!;
    /// <summary>Replaces the opening animation in templates that need several in a row.</summary>
    [Authored] FlowChain? animateInChain = null;

    /// <summary>The height and the colour of each step of the podium.</summary>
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

    /// <param name="callback">Called when the player comes back from the wheel of prizes.</param>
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
        // The opening animation has to end with the profiles in their new places.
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

    /// <summary>Puts a profile on the step of its place. Players with the same place stand equally high.</summary>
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

    /// <summary>The tickets wait at the wheel, so every way out leads there.</summary>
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
