namespace Kestrine.Rules.LiveOps;

/// <summary>Which players of an event meet, on which songs, and for how long.</summary>
public sealed record LeaderboardGameRoomSetup(
    BeatmapTemplate[] Beatmaps, LiveOpsLeaderboardEventMatchMakingBucket BucketInfo, string Shard, TimeSpan RoomDuration, TimeSpan MaxOpenDuration, int MaxNumPlayers);
