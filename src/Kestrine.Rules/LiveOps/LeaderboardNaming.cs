namespace Kestrine.Rules.LiveOps;

/// <summary>The names under which scores are ranked.</summary>
public sealed class LeaderboardNaming
{
    // empty yet: the events' owner fills these in
    public string GetBeatmapLeaderboardName(BeatmapTemplate? beatmap) => "";
    public string GetGlobalLeaderboardName(BeatmapVariantType type) => "";
    public string GetGlobalFriendLeaderboardName(BeatmapVariantType type) => "";
}
