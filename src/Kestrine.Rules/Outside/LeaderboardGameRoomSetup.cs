namespace Kestrine.Rules.Outside;

/// <summary>Which players of an event meet, on which songs, and for how long.</summary>
/// <param name="Shard">Only players with the same shard can meet in a room.</param>
/// <param name="MaxOpenDuration">How long new players can join a room.</param>
/// <param name="MaxNumPlayers">The maximum number of real players. Bots are added to them.</param>
public sealed record LeaderboardGameRoomSetup(
    BeatmapTemplate[] Beatmaps, LiveOpsLeaderboardEventMatchMakingBucket BucketInfo, string Shard, TimeSpan RoomDuration,
    TimeSpan MaxOpenDuration, int MaxNumPlayers);
