using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Journey;

/// <summary>A venue, and the songs that come with it.</summary>
public sealed class StarMilestoneVenueInfoDialog : UIDialog
{
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    [Authored] VenueElement venueElement = null!;
    [Authored] SceneObject newVenueVisuals = null!;
    [Authored] SongInfoElement[] songs = [];
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen() => closeButtons.TryAddListener(() =>
    {
        if (CanClose()) Close();
    });

    public void Setup(VenueTemplate venue, bool isNew)
    {
        venueElement.Setup(venue);
        newVenueVisuals.Active = isNew;
        // What is still to be won comes first, and each song once.
        var shown = campaignSongsSystem.GetNewBeatmapsUnlockedInVenueEnumerable(venue).OrderBy(userBeatmaps.IsOwned).DistinctBy(static beatmap => beatmap.Song_id).Take(songs.Length).ToList();
        for (var i = 0; i < songs.Length; i++)
        {
            songs[i].Object.Active = i < shown.Count;
            if (i < shown.Count) songs[i].Setup(shown[i]);
        }
    }
}
