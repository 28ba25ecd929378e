using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Journey;

/// <summary>
/// While a venue is in the middle of the window, plays its new songs one after another, and shows their cards. If <see cref="alwaysOn"/> is
/// set, the cards are always shown, and only the music depends on the venue's position.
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
    /// <summary>Index of the next song. When the player comes back to the venue, the preview continues with this song.</summary>
    int nextSong;

    /// <summary>Whether the venue's songs are playing. False after the row has left the list, even if it comes back immediately.</summary>
    public bool IsHeard { get; private set; }

    /// <summary>If <see cref="alwaysOn"/> is set, hides the songs' cards while a venue's page is open.</summary>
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

    /// <summary>If <see cref="alwaysOn"/> is set, shows the cards of the new venue's songs.</summary>
    public void SetVenue(VenueTemplate? venue)
    {
        if (!alwaysOn) return;
        alwaysShown = venue;
        ShowIsHeard();
        Show(venue, isThereAlready: true);
    }

    /// <param name="venue">A venue that brings songs. Null ends the preview.</param>
    /// <param name="before">The row that had this venue until now: the song of that row continues here, and its card is shown.</param>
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

    /// <param name="isThereAlready">
    /// Whether the first card appears without its animation, since it was shown before the row became visible.
    /// </param>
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
            var beatmap = beatmaps[nextSong++ % beatmaps.Length];
            activeBeatmap = beatmap;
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
