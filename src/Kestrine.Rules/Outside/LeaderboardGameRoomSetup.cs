namespace Kestrine.Rules.Outside;

/// <summary>Which players of an event meet, on which songs, and for how long.</summary>
/// <param name="Shard">Players with the same one share rooms.</param>
/// <param name="MaxOpenDuration">How long a room takes new players.</param>
/// <param name="MaxNumPlayers">Real ones; bots come on top.</param>
public sealed record LeaderboardGameRoomSetup(
    BeatmapTemplate[] Beatmaps, LiveOpsLeaderboardEventMatchMakingBucket BucketInfo, string Shard, TimeSpan RoomDuration,
    TimeSpan MaxOpenDuration, int MaxNumPlayers);
