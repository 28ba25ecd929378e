namespace Kestrine.Game.Events;

/// <summary>Sent when the back key returns the player from another tab to the home screen.</summary>
public readonly record struct MainScreenEvent;

/// <summary>Enables or disables the main menu's tabs. They are disabled while the star road unlocks a new venue.</summary>
public readonly record struct EnableTabsEvent(bool Enable);
public readonly record struct StarMilestoneClaimedEvent(StarMilestoneTemplate Milestone);

/// <param name="NewVenueMilestone">Whether the next milestones belong to another venue than before.</param>
public readonly record struct StarMilestoneTotalizerUpdated(int NewValue, bool NewVenueMilestone, VenueTemplate? NewVenueTemplate);

public readonly record struct StarMilestoneVenueInfoDialogEvent(bool Opened);

// Sent when a dialog's list plays the preview of another song.
public readonly record struct VenueInfoDialogListChangedEvent(BeatmapTemplate NewBeatmap);
public readonly record struct CaseSongInfoChangedEvent(BeatmapTemplate NewBeatmap);
