namespace Kestrine.Rules.LiveOps;

/// <summary>
/// A showdown. Its time is divided into segments, each with its own songs. In each segment, the player can join one room, has a few
/// attempts at one of these songs, and is ranked when the room closes. The rank gives them tickets for a wheel of prizes.
/// </summary>
public sealed partial class LiveOpsLeaderboardEvent : BaseLiveOpsEvent<LiveOpsLeaderboardEventTemplate, LiveOpsLeaderboardEventTO>
{
    public const string AnalyicsEventTypeId = KestrineAnalyticsConstants.live_event_type_leaderboard;

    /// <summary>This many interrupted plays don't use up an attempt.</summary>
    const int maxIncompleteSongsAllowed = 1;
    /// <summary>A play must be over this long before its room closes.</summary>
    static readonly TimeSpan expiryMargin = TimeSpan.FromSeconds(15);

    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;

    public LiveOpsLeaderboardEventSettings Settings => settings;

    // For the event's screens.
    public bool ClientOnly_TryingToJoinLeaderboard { get; set; }
    public bool ClientOnly_TryingToEndLeaderboard { get; set; }
    public DateTime ClientOnly_JoinedLeaderboardTime { get; set; }
    public LiveOpsLeaderboardEventTO Debug_Data => Data;

    // Segments

    public double GetCurrentTimeProgressPercent()
    {
        var length = Math.Max(1, (EventEndTime - EventStartTime).TotalMilliseconds);
        return Math.Min(Math.Max(0, (time.Timestamp - EventStartTime).TotalMilliseconds), length - 1) / length;
    }

    public int GetSegmentIndexNow() => (int)Math.Floor(GetCurrentTimeProgressPercent() * Template.segments.Length);
    public LiveOpsLeaderboardEventSegement? GetSegmentNow() => Template.segments.GetArraySafe(GetSegmentIndexNow());
    public DateTime GetSegmentIndexStartTime(int index) =>
        GetSegmentIndexStartTime(EventStartTime, EventEndTime, Template.segments.Length, index);
    public DateTime GetSegmentIndexEndTime(int index) => GetSegmentIndexStartTime(index + 1);
    public DateTime GetCurrentSegmentEndTime() => GetSegmentIndexEndTime(GetSegmentIndexNow());

    public static DateTime GetSegmentIndexStartTime(DateTime start, DateTime end, int segmentCount, int index) =>
        start.AddMilliseconds(Math.Round(index * ((end - start).TotalMilliseconds / Math.Max(1, segmentCount)),
            MidpointRounding.AwayFromZero));

    public LiveOpsLeaderboardEventBeatmapSet? GetBeatmapSetInCurrentSegment(BeatmapTemplate? beatmap) =>
        beatmap == null ? null : GetSegmentNow()?.beatmaps.FirstOrDefault(set => set.beatmap == beatmap);
    /// <summary>Returns those of the songs with which the player could take part at once.</summary>
    public List<BeatmapTemplate> WherePlayableNow(ICollection<BeatmapTemplate> beatmaps) =>
        [.. (GetSegmentNow()?.beatmaps ?? []).Select(set => set.beatmap).OfType<BeatmapTemplate>().Where(beatmaps.Contains)];
    /// <summary>
    /// The songs with which the player can still join a room. There is one room for each segment, so a player who has already been in the
    /// current segment's room only has the songs of later segments.
    /// </summary>
    public IEnumerable<BeatmapTemplate> GetSongsToJoinWith() => time.Timestamp >= EventEndTime ? []
        : Template.segments.Skip(Math.Max(GetSegmentIndexNow(), LeaderboardSegmentIndex + 1))
            .SelectMany(static segment => segment.beatmaps).Select(static set => set.beatmap).OfType<BeatmapTemplate>();
    public bool IsBeatmapInSegmentNow(BeatmapTemplate? beatmap) => GetBeatmapSetInCurrentSegment(beatmap) != null;

    // The room

    public BeatmapTemplate? LeaderboardBeatmap => Data.leaderboardBeatmap;
    public BeatmapScore? BestScore => Data.bestScore;
    public int BestScoreInt => BestScore?.absoluteScore ?? 0;
    public string LeaderboardId => Data.leaderboardId;
    /// <summary>The segment of the room that the player joined last; -1 if they haven't joined any.</summary>
    public int LeaderboardSegmentIndex => Data.leaderboardSegmentIndex;
    public bool CurrentLeaderboardEnded => Data.leaderboardEnded;
    public int LeaderboardEndedPosition => Data.endedPosition;
    public bool InAnActiveLeaderboard => !string.IsNullOrEmpty(LeaderboardId) && !CurrentLeaderboardEnded;
    public DateTime LeaderboardEndTime => Data.leaderboardEndTime;
    /// <summary>From this time on, no play can be started. Plays that are under way may finish.</summary>
    public DateTime LeaderboardWrapUpStartTime => LeaderboardEndTime - Settings.wrapUpDuration;
    public int NumAttemptsGiven => Template.numAttempts;
    public int NumAttemptsLeft => Data.attemptsLeft + Math.Min(Data.incompleteAttempts, maxIncompleteSongsAllowed);

    public override bool CanPlayMore() => CanPlayMoreWithTimeLenientTest(0);
    public bool CanPlayMoreWithTimeLenientTest(double seconds) =>
        LeaderboardBeatmap != null && NumAttemptsLeft >= 1 && IsRoomOpenForPlays(seconds);
    public bool IsRoomOpenForPlays(double lenientSeconds = 0) =>
        !CurrentLeaderboardEnded && time.Timestamp < LeaderboardWrapUpStartTime.AddSeconds(lenientSeconds);
    public bool CanEndLeaderboardNow() => InAnActiveLeaderboard && time.Timestamp >= LeaderboardEndTime;
    public override LiveOpsEventSongExpiryInfo? GetSongPlayExpiryInfo() =>
        InAnActiveLeaderboard ? new(LeaderboardEndTime - Settings.pauseScreenShowCountDownFrom, LeaderboardEndTime - expiryMargin) : null;

    /// <summary>
    /// Creates the room with the player alone, since their device knows no other players. Bots are added by
    /// <see cref="ShowdownBotSimulation"/>.
    /// </summary>
    public ShowdownTO CreateRoom()
    {
        ShowdownTO room = new(Data.Root) { id = LeaderboardId, bucket = Data.leaderboardBucket, endTime = LeaderboardEndTime };
        EnsureLatestPlayerDataInShowdownTO(room);
        return room;
    }

    public ShowdownPlayerEntry EnsureLatestPlayerDataInShowdownTO(ShowdownTO room)
    {
        var entry = room.players.Find(player => player.clide == playerData.Clide);
        if (entry == null)
            room.players.Add(entry = new(Data.Root)
            {
                clide = playerData.Clide, status = Data.playerStatus, joinedTime = Data.leaderboardJoinedTime,
                    skillPercent3dp = Data.leaderboardSkillPercent3dp,
            });
        if (LeaderboardBeatmap is { } beatmap) ShowdownUtils.SetScore(entry.scores, beatmap, BestScoreInt, keepHighest: true);
        return entry;
    }

    /// <summary>Adds the player's latest score to the room, and sorts the room's players, the best first.</summary>
    public void ProcessShowdownTOForUse(ShowdownTO room)
    {
        EnsureLatestPlayerDataInShowdownTO(room);
        ShowdownUtils.SortPlayersList(room, playerData.Clide);
    }

    /// <summary>The room must be sorted first.</summary>
    public int CalculatePlayerPosition(ShowdownTO room) => ShowdownUtils.FindPositionOfClide(room, playerData.Clide);

    public void DispatchStateChanged() => events.Dispatch(new ShowdownStateChanged(this));

    // The event

    public override VantorAsset? ListElementAsset => Settings.listElement;
    public override VantorAsset? SongIntroOverlayAsset => Settings.songIntroOverlay;
    public override VantorAsset? PlaySongScreenWidgetAsset => Settings.playSongScreenWidget;
    public override int DisplaySortOrder => Settings.shopCategoryOrdering;

    /// <summary>Later than the event's own end, since rooms may still be open then.</summary>
    public override DateTime CanEndFromTime => EventEndTime + Template.eventEndedCooloffDuration;

    public override EventsTabRoosterType GetEventTabRoosterType()
    {
        if (InAnActiveLeaderboard || GachaClaimTicketsLeft >= TicketsRequiredPerPull) return EventsTabRoosterType.Special;
        return LeaderboardSegmentIndex != GetSegmentIndexNow() && time.Timestamp < EventEndTime ? EventsTabRoosterType.Special
            : EventsTabRoosterType.None;
    }

    public override void AddAnalytics(MorvicAnalyticEvent evt)
    {
        evt.Add(KestrineAnalyticsConstants.live_event_id, Template.id).Add(KestrineAnalyticsConstants.live_event_type, AnalyicsEventTypeId)
            .Add(KestrineAnalyticsConstants.live_event_index, LeaderboardSegmentIndex);
        if (!string.IsNullOrEmpty(LeaderboardId)) evt.Add(KestrineAnalyticsConstants.live_event_room_id, LeaderboardId);
    }

    public sealed class TypeMap(LiveOpsLeaderboardEventSettings settings)
        : LiveOpsEventTypesMapping.TypeMap<
            LiveOpsLeaderboardEventTemplate, LiveOpsLeaderboardEventTO, LiveOpsLeaderboardEvent, LiveOpsLeaderboardEventHandler>
    {
        public override bool FeatureFlagEnabled => featureFlags.SongLeaderboardLiveOpsEventEnabled;
        public override BaseLiveOpsEventTO CreateBlankDataTO(BaseLiveOpsEventTemplate template) =>
            new LiveOpsLeaderboardEventTO(template.Root);
        public override bool RequiresSeasonActive(BaseLiveOpsEventTemplate template) => true;
        public override TimeSpan GetMinTimeRequiredToStartEvent(BaseLiveOpsEventTemplate template) => TimeSpan.FromMinutes(2);
        protected override bool IsRequirementsMet(LiveOpsLeaderboardEventTemplate template) =>
            requirements.IsRequirementsMet(settings.requirement) && requirements.IsRequirementsMet(template.requirement);
    }
}
