using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Journey;

/// <summary>Plays the songs of the venue that is nearest to the middle of the window, or to another height.</summary>
public sealed class StarMilestonesScreenSongPreviewer : UIElement
{
    const double SecondsBetweenLooks = 0.2;

    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;

    [Authored] StarMilestonesScreen? milestoneScreen = null;
    [Authored] StarMilestonesScreenListElement? listElement = null;
    [Authored] bool centerClosestTo = true;
    /// <summary>
    /// The songs of the venue nearest to this height above the window's bottom are played. Ignored if <see cref="centerClosestTo"/> is set.
    /// </summary>
    [Authored] float closestTo = 0;

    /// <summary>The row whose songs are playing. The venue is kept, too, since rows are reused for other venues.</summary>
    (StarMilestonesScreenElement? Element, VenueTemplate? Venue) playing;
    double nextUpdateTime;
    bool gachaBoxOpening;

    [Inject]
    void Listen(Signal<CampaignGachaBoxOpenerEvent> gachaBoxOpenerSignal) =>
        gachaBoxOpenerSignal.Add(change =>
        {
            gachaBoxOpening = change.Open;
            nextUpdateTime = 0;
        }, this);

    protected override void OnUpdate()
    {
        if (Time.Now < nextUpdateTime) return;
        nextUpdateTime = Time.Now + SecondsBetweenLooks;

        var isPaused = gachaBoxOpening || milestoneScreen && milestoneScreen.IsBusy;
        // While the road scrolls by itself, the song goes on, and the songs of passing venues aren't played.
        if (!isPaused && milestoneScreen && milestoneScreen.IsLerping) return;
        var nearest = isPaused ? null : FindNearest();
        var venue = nearest ? nearest.Config!.Venue : null;
        if ((nearest, venue) == playing && (!nearest || nearest.SongPreviewElement!.IsHeard)) return;

        // When the window changes its shape, all rows are created again. The venue's new row continues the song of the old row.
        var before = playing.Element && venue == playing.Venue ? playing.Element.SongPreviewElement : null;
        if (playing.Element) playing.Element.SongPreviewElement!.Play(null);
        playing = (nearest, venue);

        if (nearest)
        {
            Logger.InfoCh("UI", "StarMilestonesScreenSongPreviewer playing song. milestoneScreen:",
                milestoneScreen ? milestoneScreen.Object.Name : "", ", enabled:",
                milestoneScreen ? milestoneScreen.Object.ActiveInHierarchy.ToString() : "{null}", ", gachaBoxOpening:", gachaBoxOpening);
            nearest.SongPreviewElement!.Play(venue, before);
        }
        // Not while paused: a box that opens, and a venue's page, have music of their own.
        else if (!isPaused) playSongScreenController.PlayCurrentSong();
    }

    StarMilestonesScreenElement? FindNearest()
    {
        if (!listElement) return null;
        var line = centerClosestTo ? listElement.ViewportHeight / 2 : closestTo;
        StarMilestonesScreenElement? nearest = null;
        var nearestDistance = float.MaxValue;
        foreach (var element in listElement.ActiveElements)
        {
            if (!element.SongPreviewElement || element.Config is not { Venue: { } venue, MilestoneGroup.StarsRequired: > 0 }
                || campaignSongsSystem.GetNumberOfNewBeatmapsUnlockedInVenue(venue) == 0) continue;
            var distance = Math.Abs(listElement.GetHeightInWindow(element) - line);
            if (distance >= nearestDistance) continue;
            nearestDistance = distance;
            nearest = element;
        }
        return nearest;
    }

    protected override void OnDisabled()
    {
        if (playing.Element) playing.Element.SongPreviewElement!.Play(null);
        playing = default;
    }
}
