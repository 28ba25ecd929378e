using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Journey;

/// <summary>Lets the venue that is nearest to the middle of the road, or to another height, play its songs.</summary>
public sealed class StarMilestonesScreenSongPreviewer : UIElement
{
    const double SecondsBetweenLooks = 0.2;

    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;

    [Authored] StarMilestonesScreen? milestoneScreen = null;
    [Authored] StarMilestonesScreenListElement? listElement = null;
    [Authored] bool centerClosestTo = true;
    /// <summary>The height from the bottom of the window that is used instead of the middle.</summary>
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
        // While the road scrolls by itself, the song goes on, and venues that pass aren't heard.
        if (!isPaused && milestoneScreen && milestoneScreen.IsLerping) return;
        var nearest = isPaused ? null : FindNearest();
        var venue = nearest ? nearest.Config!.Venue : null;
        if ((nearest, venue) == playing && (!nearest || nearest.SongPreviewElement!.IsHeard)) return;

        // When the window changes its shape, all rows are made anew: the venue's new row goes on with the song of the old one.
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
        // A box, or the venue's own page, has music of its own.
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
