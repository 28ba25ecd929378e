using Kestrine.Game.Commands;

namespace Kestrine.Screens.Leagues;

/// <summary>After a play a song's ranking calls the player until they open it: to tell friends, or to find some.</summary>
public sealed class RankBragRooster(
    UserRoostersClient userRoosters, UserFriendBrags userFriendBrags, GameConfig gameConfig, Requirements requirements,
    FeatureFlags featureFlags, UserBeatmaps userBeatmaps)
{
    public enum Rooster { Brag, NoFriends }

    static RoosterQuery Key(uint id, Rooster rooster) => new($"{UserRoosters.RankBrag_Prefix}{id}{rooster}", false);

    public bool Exist(uint id, Rooster rooster) => featureFlags.RankUpRooster && userRoosters.Contains(Key(id, rooster));

    public bool CanAddRooster(Rooster rooster) => featureFlags.RankUpRooster && requirements.IsRequirementsMet(
        rooster == Rooster.Brag ? gameConfig.FtueConfig.ShowRankBubbleReq : gameConfig.FtueConfig.ShowNoFriendBubbleReq);

    public void AddRooster(uint id, Rooster rooster)
    {
        if (CanAddRooster(rooster) && !userRoosters.Contains(Key(id, rooster))) userRoosters.Add(Key(id, rooster));
    }

    public void SetRoosterSeen(uint id, Rooster rooster) => userRoosters.SetSeen(Key(id, rooster));

    public void RemoveIfExpired(BeatmapTO beatmap, uint id, Rooster rooster)
    {
        if (!userFriendBrags.IsBragStillValid(beatmap)) SetRoosterSeen(id, rooster);
    }

    /// <summary>Somebody who plays alone is reminded of others after so many songs, and not all the time.</summary>
    public bool CanTriggerNoFriendRooster() => gameConfig.FriendBragSettings.NoFriendsSongPlayTriggersInts.Contains(
        userBeatmaps.Songs.Count(static song => song.PlayedCount > 0));
}
