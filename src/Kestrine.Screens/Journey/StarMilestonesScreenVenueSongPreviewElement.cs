using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Journey;

/// <summary>
/// The songs that a venue brings: while it is the one in the middle of the road they are heard, one after another, with their cards.
/// Where the template wants it, the cards always change, and only the music waits for that.
/// </summary>
public sealed class StarMilestonesScreenVenueSongPreviewElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;

    [Authored] SceneObject toShowAndHide = null!;
    [Authored] SongInfoElement? songInfo = null;
    [Authored] FlowMotion? animStart = null, animEnd = null;
    [Authored] bool alwaysOn = false;
    [Authored] SceneObject[] activeIfPreviewIsActive = [], activeIfPreviewIsNotActive = [];

    Routine? preview;
    VenueTemplate? alwaysShown;
    BeatmapTemplate? activeBeatmap;
    /// <summary>Index of the next song, with which the venue also goes on when the player comes back to it.</summary>
    int nextSong;

    /// <summary>Whether the venue's songs are playing. False once the row has left the list, even if it comes back at once.</summary>
    public bool IsHeard { get; private set; }

    /// <summary>While a venue's page is open, cards that always change are hidden, too.</summary>
    [Inject]
    void Listen(Signal<StarMilestoneVenueInfoDialogEvent> venueInfoChanged) => venueInfoChanged.Add(change =>
    {
        if (alwaysOn) Show(change.Opened ? null : alwaysShown);
    }, this);

    protected override void OnCreated() => toShowAndHide.Active = false;

    protected override void OnDisabled()
    {
        preview = null;
        IsHeard = false;
        toShowAndHide.Active = false;
    }

    /// <summary>Shows the cards of the row's new venue, if they always change.</summary>
    public void SetVenue(VenueTemplate? venue)
    {
        if (!alwaysOn) return;
        alwaysShown = venue;
        ShowIsHeard();
        Show(venue, isThereAlready: true);
    }

    /// <param name="venue">A venue that brings songs. Null ends the preview.</param>
    /// <param name="before">The row that had this venue until now: its song goes on, and gets its card back.</param>
    public void Play(VenueTemplate? venue, StarMilestonesScreenVenueSongPreviewElement? before = null)
    {
        IsHeard = venue != null;
        ShowIsHeard();
        if (before) nextSong = Math.Max(0, before.nextSong - 1);
        if (!alwaysOn) Show(venue);
        else if (IsHeard && toShowAndHide.Active) appMusicSelector.SelectMusic(activeBeatmap?.Song);
    }

    void ShowIsHeard()
    {
        foreach (var part in activeIfPreviewIsActive) part.Active = IsHeard;
        foreach (var part in activeIfPreviewIsNotActive) part.Active = !IsHeard;
    }

    /// <param name="isThereAlready">The first card doesn't come in: it was there before its row came into sight.</param>
    void Show(VenueTemplate? venue, bool isThereAlready = false)
    {
        preview?.Stop();
        preview = null;
        if (!Object.ActiveInHierarchy) return;
        BeatmapTemplate[] beatmaps = [.. campaignSongsSystem.GetNewBeatmapsUnlockedInVenueEnumerable(venue)];
        preview = StartRoutine(beatmaps.Length == 0 ? HideCard() : PlayInTurns(beatmaps, isThereAlready));
    }

    IEnumerator PlayInTurns(BeatmapTemplate[] beatmaps, bool isThereAlready)
    {
        while (true)
        {
            var beatmap = activeBeatmap = beatmaps[nextSong++ % beatmaps.Length];
            if (songInfo) songInfo.Setup(beatmap);
            Logger.InfoCh("UI", "StarMilestonesScreenVenueSongPreviewElement playing song:", beatmap.idLabel);
            if (IsHeard) appMusicSelector.SelectMusic(beatmap.Song);
            ShowCard(isThereAlready);
            isThereAlready = false;
            for (var end = Time.Now + Math.Max(1, gameConfig.FrontEndConfig.StarMilestoneScreenSongPreviewLenSecs); Time.Now < end;)
                yield return null;
            yield return HideCard();
        }
    }

    void ShowCard(bool isThereAlready)
    {
        toShowAndHide.Active = true;
        if (animEnd)
        {
            animEnd.Skip();
            animEnd.RestoreToOriginalState();
        }
        if (!animStart) return;
        animStart.PlayFromStart();
        if (isThereAlready) animStart.Skip();
    }

    IEnumerator HideCard()
    {
        if (!toShowAndHide.Active) yield break;
        if (animEnd) yield return animEnd.PlayCoroutine(SequenceEventActions.PlayFromStart);
        toShowAndHide.Active = false;
    }
}
