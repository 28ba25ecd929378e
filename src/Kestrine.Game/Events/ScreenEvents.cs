namespace Kestrine.Game.Events;

public enum MainMenuBackgroundMode { Song, SongWithSprial, Darkened, Default }

public readonly record struct SongCollectionFilterChangedSignal;
public readonly record struct SongCollectionSongListChangedSignal(int NumSongsOwned, int MaxNumSongs);
public readonly record struct SongCollection_BeatmapVariantEvent;
public readonly record struct SongCollection_ClearSearchEvent;
public readonly record struct SongCollection_SearchEvent(List<BeatmapTemplate>? beatmapsToShow);
public readonly record struct MovedToNextShufflePlayBeatmapEvent(BeatmapTO? PreviousBeatmap, BeatmapTO NewBeatmap, bool IsAutoShuffle);
public readonly record struct MovedToPreviousShuffleBeatmapSongEvent(BeatmapTO? PreviousBeatmap, BeatmapTO NewBeatmap);
public readonly record struct RefreshShuffleBeatmapVisualsEvent;
public readonly record struct PlaySongScreenAnimationStart;
public readonly record struct PlaySongScreenAnimationEnd;
public readonly record struct PlaySongScreenSetSongEvent(BeatmapTemplate? BeatmapTemplate);
public readonly record struct SetMainMenuBackgroundEvent(
    MainMenuBackgroundMode Mode, BeatmapTemplate? BeatmapTemplate = null, float? Duration = null);
public readonly record struct MainScreenEvent;
public readonly record struct SongCarouselInitialiseMusicEvent(BeatmapTemplate? Beatmap);
public readonly record struct SongCarouselSetMusicEvent(BeatmapTemplate Beatmap, float DurationOnSongSecs);
public readonly record struct EnableTabsEvent(bool Enable);
public readonly record struct Season_ShowSeasonStartedSequenceEvent(LiveOpsSeasonTemplate NewSeason);
public readonly record struct StarMilestoneClaimedEvent(StarMilestoneTemplate Milestone);
public readonly record struct StarMilestoneTotalizerUpdated(int NewValue, bool NewVenueMilestone, VenueTemplate NewVenueTemplate);
public readonly record struct StarMilestoneVenueInfoDialogEvent(bool Opened);
public readonly record struct VenueInfoDialogListChangedEvent(BeatmapTemplate NewBeatmap);
public readonly record struct CampaignGachaBoxOpenerEvent(bool Open);
public readonly record struct CaseSongInfoChangedEvent(BeatmapTemplate NewBeatmap);
