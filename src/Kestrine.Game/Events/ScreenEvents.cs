namespace Kestrine.Game.Events;

/// <summary>The back key leads from another tab to the home screen.</summary>
public readonly record struct MainScreenEvent;

/// <summary>False while the star road opens a new venue: the player should stay.</summary>
public readonly record struct EnableTabsEvent(bool Enable);
public readonly record struct StarMilestoneClaimedEvent(StarMilestoneTemplate Milestone);

/// <param name="NewVenueMilestone">Whether the next milestones belong to another venue than before.</param>
public readonly record struct StarMilestoneTotalizerUpdated(int NewValue, bool NewVenueMilestone, VenueTemplate? NewVenueTemplate);

public readonly record struct StarMilestoneVenueInfoDialogEvent(bool Opened);

// A dialog's list plays the preview of another song.
public readonly record struct VenueInfoDialogListChangedEvent(BeatmapTemplate NewBeatmap);
public readonly record struct CaseSongInfoChangedEvent(BeatmapTemplate NewBeatmap);
