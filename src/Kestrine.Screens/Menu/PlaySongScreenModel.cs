using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Menu;

/// <summary>The song selected on the home screen, how it was selected, and the player's best results in it.</summary>
public sealed class PlaySongScreenModel(
    IMorvicClient morvicClient, FrontendStateData frontendStateData, UserBeatmaps userBeatmaps, CampaignSongsSystem campaignSongsSystem,
    UserRoostersClient userRoosters, LastPlayedBeatmapScoreTracking lastPlayedScore, Signal<PlaySongScreenSetSongEvent> songSet,
    Signal<FtueStateInvalidatedEvent> ftueStateInvalidated)
{
    /// <summary>The song that was just won from a box. Null as soon as a song has been selected.</summary>
    public BeatmapTemplate? CollectedBeatmapTemplate { get; set; }
    public BeatmapTemplate? CurrentBeatmapTemplate { get; private set; }
    public BeatmapTO? CurrentBeatmapTO { get; private set; }
    public SongSelectSourceType SongSelectSourceType { get; private set; }
    public Grade? Grade => CurrentBeatmapTO?.HighestGrade;
    public int Score => CurrentBeatmapTO?.HighestScore?.absoluteScore ?? 0;

    /// <summary>
    /// Selects the song that the player chose last. Does so again after each play, since another song may have been chosen during it.
    /// </summary>
    [Inject]
    void OnInject(Signal<ContextEnabledEvent> cameBack)
    {
        cameBack.Add(_ =>
        {
            if (frontendStateData.SelectedBeatmap is { } chosen && chosen != CurrentBeatmapTemplate)
                SetSong(chosen, frontendStateData.Data.lastSongSelectionSourceType);
        });
        if ((frontendStateData.SelectedBeatmap ?? FindFirstPlayable()) is { } beatmap)
            SetSong(beatmap, frontendStateData.Data.lastSongSelectionSourceType);
    }

    public BeatmapTemplate? FindFirstPlayable() =>
        userBeatmaps.Songs.Select(owned => owned.template).FirstOrDefault(campaignSongsSystem.IsUserPlayable);

    public void SetSong(BeatmapTemplate? beatmapTemplate, SongSelectSourceType source)
    {
        if (beatmapTemplate == null) Logger.ErrorCh("Frontend", 0, "Trying to set an active beatmap to null");
        CurrentBeatmapTemplate = beatmapTemplate;
        CurrentBeatmapTO = userBeatmaps.GetOwnedBeatmap(beatmapTemplate);
        CollectedBeatmapTemplate = null;
        SongSelectSourceType = source == SongSelectSourceType.Unknown ? SongSelectSourceType.SongCollection : source;

        if (beatmapTemplate != null && beatmapTemplate != frontendStateData.SelectedBeatmap)
        {
            lastPlayedScore.Reset();
            morvicClient.Execute(new SetSelectedSong_MorvicAudit(beatmapTemplate.Root)
            {
                song = beatmapTemplate, songSelectionSourceType = SongSelectSourceType,
            });
            ftueStateInvalidated.Dispatch(default);
        }

        songSet.Dispatch(new(beatmapTemplate));
    }

    /// <summary>Marks the song's new grade as seen.</summary>
    public void BeatmapAchievementsSeen()
    {
        if (CurrentBeatmapTO != null && CurrentBeatmapTemplate != null)
            userRoosters.SetSeen(GradingSystem.GetRoosterQueryForNewGrade(CurrentBeatmapTemplate));
    }
}

public readonly record struct PlaySongScreenSetSongEvent(BeatmapTemplate? BeatmapTemplate);
