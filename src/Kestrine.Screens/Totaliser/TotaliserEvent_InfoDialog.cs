using System.Collections;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Totaliser;

/// <summary>How a totaliser works, before the covers of its songs.</summary>
public sealed class TotaliserEvent_InfoDialog : UIDialog
{
    [Inject] readonly UserBeatmaps beatmaps = null!;
    [Inject] readonly UserLiveOpsEvents liveOpsEvents = null!;
    [Inject] readonly SongSelectionCurator songSelectionCurator = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;

    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    [Authored] UIButton dropRateInfoButton = null!;
    [Authored] UIButton[] closeBtns = [];
    [Authored] SongArtworkElement[] songArtworks = [];
    /// <summary>Takes its time with whoever hasn't asked for it.</summary>
    [Authored] FlowChain? animateInChain = null;
    /// <summary>For whoever has. With neither, the dialog comes as any other.</summary>
    [Authored] FlowMotion? animateInFastChain = null;

    bool isSetUp, playFastAnim;

    [Inject]
    void Listen()
    {
        dropRateInfoButton.Object.Active = buyingHelper.CanShowDropRateInfoDialog;
        dropRateInfoButton.AddListener(buyingHelper.ShowTotaliserDropRateInfoDialog);
        AddExits(closeBtns);
    }

    /// <summary>A lesson opens it without an event: the one that runs, then.</summary>
    protected override void OnStarted()
    {
        base.OnStarted();
        if (!isSetUp && liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>() is { } running) Setup(running, playFastChain: false);
    }

    protected override IEnumerator TransitionIn() =>
        playFastAnim && animateInFastChain ? animateInFastChain.PlayCoroutine(SequenceEventActions.PlayFromStart)
        : animateInChain ? animateInChain.PlayCoroutine() : base.TransitionIn();

    public void Setup(LiveOpsTotaliserEvent evt, bool playFastChain = true)
    {
        (isSetUp, playFastAnim) = (true, playFastChain);
        infoElement.Setup(evt);
        // With most of them played, others that fit the event stand in, and then the player's own.
        BeatmapTemplate[] songs = [.. evt.GetPlayableBeatmaps()
            .Concat(songSelectionCurator.SelectBeatmapsForUi(evt.Template.songSelectionCriteria))
            .Concat(beatmaps.Songs.Select(static song => song.template).OfType<BeatmapTemplate>())
            .DistinctBy(static song => song.Song).Take(songArtworks.Length)];
        foreach (var (artwork, song) in songArtworks.Zip(songs)) artwork.Setup(song.Song);
    }
}
