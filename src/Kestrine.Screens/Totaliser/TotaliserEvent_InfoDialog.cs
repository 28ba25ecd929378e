using System.Collections;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Totaliser;

/// <summary>Explains how a totaliser works, in front of the covers of its songs.</summary>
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
    /// <summary>The slow opening animation, for players who haven't asked for the dialog.</summary>
    [Authored] FlowChain? animateInChain = null;
    /// <summary>The fast opening animation, for players who have asked for the dialog. If both are null, the usual one is played.</summary>
    [Authored] FlowMotion? animateInFastChain = null;

    bool isSetUp, playFastAnim;

    [Inject]
    void Listen()
    {
        dropRateInfoButton.Object.Active = buyingHelper.CanShowDropRateInfoDialog;
        dropRateInfoButton.AddListener(buyingHelper.ShowTotaliserDropRateInfoDialog);
        AddExits(closeBtns);
    }

    /// <summary>A tutorial opens the dialog without an event. Then it shows the one that is running.</summary>
    protected override void OnStarted()
    {
        base.OnStarted();
        if (!isSetUp && liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>() is { } running) Setup(running, playFastChain: false);
    }

    protected override IEnumerator TransitionIn() =>
        playFastAnim && animateInFastChain ? animateInFastChain.PlayCoroutine(SequenceEventActions.PlayFromStart)
        : animateInChain ? animateInChain.PlayCoroutine()
        : base.TransitionIn();

    public void Setup(LiveOpsTotaliserEvent evt, bool playFastChain = true)
    {
        isSetUp = true;
        playFastAnim = playFastChain;
        infoElement.Setup(evt);
        // If most of the event's songs have been played, others that fit it fill the places, and then the player's own.
        BeatmapTemplate[] shown = [.. evt.GetPlayableBeatmaps()
            .Concat(songSelectionCurator.SelectBeatmapsForUi(evt.Template.songSelectionCriteria))
            .Concat(beatmaps.Songs.Select(static owned => owned.template).OfType<BeatmapTemplate>())
            .DistinctBy(static beatmap => beatmap.Song).Take(songArtworks.Length)];
        foreach (var (artwork, beatmap) in songArtworks.Zip(shown)) artwork.Setup(beatmap.Song);
    }
}
