using System.Globalization;

namespace Kestrine.Rules.Songs;

/// <summary>Creates the names of leaderboards. The server stores its rankings under these names.</summary>
public static class LeaderboardNamingGenerator
{
    public const string BEATMAP_NAME_PREFIX = "song_", GLOBAL_NAME_PREFIX = "global_", GLOBAL_DELUXE_NAME_PREFIX = "global_del_",
        FRIEND_GLOBAL_NAME = "global", FRIEND_DELUXE_GLOBAL_NAME = "global_deluxe";

    public static string GetBeatmapLeaderboardName(string beatmapId, string variantId, string version) =>
        $"{BEATMAP_NAME_PREFIX}{beatmapId}_{variantId}_{version}";

    public static string GetGlobalLeaderboardName(BeatmapVariantType type, string baseLocation, string activeLocation) =>
        $"{Choose(type, GLOBAL_NAME_PREFIX, GLOBAL_DELUXE_NAME_PREFIX)}{baseLocation}_{activeLocation}";

    public static string GetGlobalLeaderboardNameFriends(BeatmapVariantType type) =>
        Choose(type, FRIEND_GLOBAL_NAME, FRIEND_DELUXE_GLOBAL_NAME);

    static string Choose(BeatmapVariantType type, string regular, string deluxe) => type switch
    {
        BeatmapVariantType.Regular => regular,
        BeatmapVariantType.Promode => deluxe,
        _ => throw new ArgumentOutOfRangeException(nameof(type), "Unsupported BeatmapVariantType " + type),
    };
}

/// <summary>One ranking.</summary>
/// <param name="Beatmap">Null if the ranking is for all songs together.</param>
/// <param name="DoNotAddMockData">Whether the ranking stays empty without a server, instead of showing invented players.</param>
public readonly record struct LeaderboardInfo(
    BeatmapTemplate? Beatmap, BeatmapVariantType BeatmapType, bool FriendsOnly, string LeaderboardName, bool DoNotAddMockData = false)
{
    public bool AreTheSame(LeaderboardInfo other) => this with { DoNotAddMockData = false } == other with { DoNotAddMockData = false };
}

/// <summary>The names of leaderboards for this player's campaign.</summary>
public sealed class LeaderboardNaming(UserLocalisedCampaigns localisedCampaigns)
{
    /// <summary>Returns the name of the song's leaderboard. Each version of a chart has a leaderboard of its own.</summary>
    public string GetBeatmapLeaderboardName(BeatmapTemplate? beatmap) =>
        beatmap == null ? "" : LeaderboardNamingGenerator.GetBeatmapLeaderboardName(
        beatmap.id.ToString(CultureInfo.InvariantCulture), beatmap.BeatmapVariantReference_id?.ToString(CultureInfo.InvariantCulture) ?? "",
        beatmap.GetVersion().ToString(CultureInfo.InvariantCulture));

    public string GetGlobalLeaderboardName(BeatmapVariantType type) =>
        LeaderboardNamingGenerator.GetGlobalLeaderboardName(
            type, localisedCampaigns.GetBaseLocation(), localisedCampaigns.GetActiveLocation());
    public string GetGlobalFriendLeaderboardName(BeatmapVariantType type) =>
        LeaderboardNamingGenerator.GetGlobalLeaderboardNameFriends(type);
    public string GetLeaderboardTabCountryCode() => localisedCampaigns.GetBaseLocation();

    public LeaderboardInfo GetBeatmapLeaderboardInfo(BeatmapTemplate beatmap, bool friendsOnly) =>
        new(beatmap, beatmap.GetBeatmapType(), friendsOnly, GetBeatmapLeaderboardName(beatmap));
    public LeaderboardInfo GetGlobalLeaderboardInfo(BeatmapVariantType type, bool friendsOnly) =>
        new(null, type, friendsOnly, friendsOnly ? GetGlobalFriendLeaderboardName(type) : GetGlobalLeaderboardName(type));
}
