using Kestrine.Game.Commands;

namespace Kestrine.Screens.Leagues;

/// <summary>
/// Marks a song's ranking after a play, until the player opens it. The mark reminds them to tell friends about the score, or to find
/// friends.
/// </summary>
public sealed class RankBragRooster(
    UserRoostersClient userRoosters, UserFriendBrags userFriendBrags, GameConfig gameConfig, Requirements requirements,
    FeatureFlags featureFlags, UserBeatmaps userBeatmaps)
{
    public enum Kind { Brag, NoFriends }

    static RoosterQuery Key(uint id, Kind kind) => new($"{UserRoosters.RankBrag_Prefix}{id}{kind}", false);

    public bool Exist(uint id, Kind kind) => featureFlags.RankUpRooster && userRoosters.Contains(Key(id, kind));

    public bool CanAddRooster(Kind kind) => featureFlags.RankUpRooster && requirements.IsRequirementsMet(
        kind == Kind.Brag ? gameConfig.FtueConfig.ShowRankBubbleReq : gameConfig.FtueConfig.ShowNoFriendBubbleReq);

    public void AddRooster(uint id, Kind kind)
    {
        if (CanAddRooster(kind) && !userRoosters.Contains(Key(id, kind))) userRoosters.Add(Key(id, kind));
    }

    public void SetRoosterSeen(uint id, Kind kind) => userRoosters.SetSeen(Key(id, kind));

    public void RemoveIfExpired(BeatmapTO beatmap, uint id, Kind kind)
    {
        if (!userFriendBrags.IsBragStillValid(beatmap)) SetRoosterSeen(id, kind);
    }

    /// <summary>Whether to remind a player without friends to find some. This only happens after certain numbers of played songs.</summary>
    public bool CanTriggerNoFriendRooster() => gameConfig.FriendBragSettings.NoFriendsSongPlayTriggersInts.Contains(
        userBeatmaps.Songs.Count(static owned => owned.PlayedCount > 0));
}
