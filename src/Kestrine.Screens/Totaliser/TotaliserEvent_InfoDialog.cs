using System.Collections;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Totaliser;

/// <summary>Explains how a totaliser event works. The background shows the covers of its songs.</summary>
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
    /// <summary>A slow opening animation, used if a tutorial opens the dialog.</summary>
    [Authored] FlowChain? animateInChain = null;
    /// <summary>
    /// A fast opening animation, used if the player opens the dialog with a button, and not if a tutorial opens it. If this and
    /// <see cref="animateInChain"/> are null, the default animation is played.
    /// </summary>
    [Authored] FlowMotion? animateInFastChain = null;

    bool isSetUp, playFastAnim;

    [Inject]
    void Listen()
    {
        dropRateInfoButton.Object.Active = buyingHelper.CanShowDropRateInfoDialog;
        dropRateInfoButton.AddListener(buyingHelper.ShowTotaliserDropRateInfoDialog);
        AddExits(closeBtns);
    }

    /// <summary>Tutorials open this dialog without calling Setup. Then it shows the current event.</summary>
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
        // If the event has too few songs left, other suitable songs are shown, too, and after them the player's own songs.
        BeatmapTemplate[] shown = [.. evt.GetPlayableBeatmaps()
            .Concat(songSelectionCurator.SelectBeatmapsForUi(evt.Template.songSelectionCriteria))
            .Concat(beatmaps.Songs.Select(static owned => owned.template).OfType<BeatmapTemplate>())
            .DistinctBy(static beatmap => beatmap.Song).Take(songArtworks.Length)];
        foreach (var (artwork, beatmap) in songArtworks.Zip(shown)) artwork.Setup(beatmap.Song);
    }
}
