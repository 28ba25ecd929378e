/*
 * Offers to swap a song of a totaliser event for gems or for watching a video ad. Setup must run
 * before a button is pressed or OnUpdate runs, as it stores the event, song and callback that they
 * share. Both button listeners ask CanClose first and leave the swap itself to the front end.
 */
using Kestrine.Game.Ads;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Totaliser;

/// <summary>Asks for a confirmation before a song is replaced with another one.</summary>
public sealed class TotaliserEvent_SwapSongDialog : UIDialog
{
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    [Authored] SongInfoElement? song = null;
    /// <summary>Shows the song's cover without its name.</summary>
    [Authored] SongArtworkElement? songArtwork = null;
    /// <summary>Has the state "can-show-ad".</summary>
    [Authored] FlowMultiToggle toggle = null!;
    [Authored] UIButton gemBtn = null!, adBtn = null!;
    [Authored] CostElement? gemCost = null;
    [Authored] UIButton[] closeBtns = [];

    LiveOpsTotaliserEvent totaliserEvent = null!;
    BeatmapTemplate beatmapTemplate = null!;
    Action onSuccess = null!;

    [Inject]
    void Listen()
    {
        AddExits(closeBtns);
        gemBtn.AddListener(Pay);
        adBtn.AddListener(() =>
        {
            if (!CanClose()) return;
            Close();
            // The event may have ended by now, and then no ad is requested. The front end is given
            // the callback here, while Pay calls it itself.
            if (!totaliserEvent.CanEndEventNow()) totaliserFrontEnd.SwapSongViaAd(totaliserEvent, beatmapTemplate, onSuccess);
        });
    }

    void Pay()
    {
        // CanClose is asked first, so no payment is attempted while the dialog can't close. If the
        // front end returns false, the dialog stays open and onSuccess isn't called.
        if (!CanClose() || !totaliserFrontEnd.SwapSongViaGem(totaliserEvent, beatmapTemplate)) return;
        Close();
        onSuccess();
    }

    public void Setup(LiveOpsTotaliserEvent evt, BeatmapTemplate beatmap, Action onSuccess)
    {
        totaliserEvent = evt;
        beatmapTemplate = beatmap;
        this.onSuccess = onSuccess;
        if (song) song.Setup(beatmap);
        if (songArtwork) songArtwork.Setup(beatmap.Song);
        // Without a helper, the comparison turns null into false. The ad is also withheld if the
        // event has no replacement for this song.
        toggle["can-show-ad"] = videoAdShowHelper?.CanSwapSong(evt) == true && evt.FindReplacement(beatmap) != null;
        // At a cost of 0, the button and its price are hidden.
        gemBtn.Object.Active = evt.PayToSingleSongSwapCost > 0;
        GameObjectUtils.SetActiveIfExists(gemCost, gemBtn.Object.Active);
        PriceDisplay.Show(gemBtn, gemCost, evt.PayToSwapSongCurrency, evt.PayToSingleSongSwapCost);
    }

    /// <summary>Closes the dialog if the event ends or the song is replaced while the dialog is open.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && (totaliserEvent.CanEndEventNow() || !totaliserEvent.IsBeatmapActive(beatmapTemplate))) Close();
    }
}
