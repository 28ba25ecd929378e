using Kestrine.Game.Widgets;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Journey;

/// <summary>A venue, and the songs that come with it. They can be heard.</summary>
public sealed class StarMilestoneVenueInfoDialog : UIDialog
{
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;

    [Authored] VenueElement venueElement = null!;
    [Authored] SceneObject newVenueVisuals = null!;
    /// <summary>From now on the player wears it.</summary>
    [Authored] BadgeElement badge = null!;
    [Authored] CampaignFeatureListElement features = null!;
    [Authored] ShopSongListElement songs = null!;
    [Authored] FlowMotion newVenueAnimation = null!;
    [Authored] UIButton[] closeButtons = [];

    VenueTemplate? venue;

    public override string? AnalayticsTrackingName =>
        venue == null ? base.AnalayticsTrackingName : $"{base.AnalayticsTrackingName}_{venue.idLabel.Replace(' ', '_')}";

    [Inject]
    void Listen() => AddExits(closeButtons);

    public void Setup(VenueTemplate venue, bool isNew)
    {
        this.venue = venue;
        venueElement.Setup(venue);
        newVenueVisuals.Active = isNew;
        features.Setup(venue, isNew);
        badge.Object.Active = isNew && venue.badge != null;
        if (venue.badge != null) badge.Setup(venue.badge);
        List<BeatmapTemplate> brought = [.. campaignSongsSystem.GetNewBeatmapsUnlockedInVenueEnumerable(venue)];
        songs.Setup(brought, previewSong: brought.FirstOrDefault());
        if (isNew) newVenueAnimation.PlayFromStart();
        else newVenueAnimation.Skip();
    }
}
