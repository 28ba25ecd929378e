namespace Kestrine.Game.Events;

public readonly record struct MainScreenEvent;
public readonly record struct EnableTabsEvent(bool Enable);
public readonly record struct StarMilestoneClaimedEvent(StarMilestoneTemplate Milestone);
public readonly record struct StarMilestoneTotalizerUpdated(int NewValue, bool NewVenueMilestone, VenueTemplate NewVenueTemplate);
public readonly record struct StarMilestoneVenueInfoDialogEvent(bool Opened);
public readonly record struct VenueInfoDialogListChangedEvent(BeatmapTemplate NewBeatmap);
public readonly record struct CaseSongInfoChangedEvent(BeatmapTemplate NewBeatmap);
