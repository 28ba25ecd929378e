using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Play.Hud;

/// <summary>
/// Shows part of the song's leaderboard before the song begins: the leader, the player, and the rivals just ahead of the player.
/// </summary>
public sealed class SongStartLeaderboard : Component
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject(Optional = true)] readonly IBeatmapLeaderboardRows? beatmapLeaderboardRows = null;

    /// <summary>The template of a row. Rows are only created if there are rivals, which most plays in tests and tools don't have.</summary>
    [Authored] Template leaderboardElement = null!;
    /// <summary>Shown between the leader and the next row if there are other ranks between them.</summary>
    [Authored] SceneObject spacer = null!;

    LeagueLeaderboardElement[] leaderboardElements = [];

    LeaderboardsConfig Settings => gameConfig.leaderboardsConfig;
    /// <summary>Whether the leaderboard may be shown. It is never shown if the song is played for an event.</summary>
    public bool CanDisplay =>
        featureFlags.SongStartLeaderboard && requirements.IsRequirementsMet(Settings.leaderboardOnRhythmGameStartRequirement)
        && Settings.startSongLeaderboardAmount > 0 && gameSetup.AssociatedLiveOpsEvent == null;

    /// <summary>Shows the song's rows, or hides the leaderboard if the player has no rivals.</summary>
    public void Setup(BeatmapTemplate beatmap)
    {
        Show(beatmap);
        // The home screen loads the leaderboard of each song that it shows, but a song can also be started from elsewhere. If a friend's
        // score is shown instead, no leaderboard is needed.
        if (Object.Active || !CanDisplay || gameSetup.FriendBrag != null) return;
        beatmapLeaderboardRows?.Load(beatmap, () =>
        {
            if (this && gameSetup.BeatMap == beatmap) Show(beatmap);
        });
    }

    void Show(BeatmapTemplate beatmap)
    {
        var all = CanDisplay ? beatmapLeaderboardRows?.GetBeatmapFriendLeaderboardEntries(beatmap) ?? [] : [];
        Object.Active = all.Count > 1;
        if (!Object.Active) return;

        var count = Settings.startSongLeaderboardAmount;
        if (leaderboardElements.Length == 0) CreateElements(count);
        var own = all.FindIndex(static row => row.IsUser);
        spacer.Active = own >= count;
        LeagueLeaderboardListData[] shown = own < count ? [.. all.Take(count)] : [all[0], .. all.GetRange(own - count + 2, count - 1)];

        for (var i = 0; i < leaderboardElements.Length; i++)
        {
            leaderboardElements[i].Object.Active = i < shown.Length;
            if (i >= shown.Length) continue;
            leaderboardElements[i].Config = CreateRow(shown[i]);
            leaderboardElements[i].Refresh();
        }
    }

    /// <summary>Creates a row's data. Players beyond the leaderboard's last rank get a percentile instead of an exact position.</summary>
    LeagueLeaderboardListData CreateRow(LeagueLeaderboardListData row) => new()
    {
        BeatmapType = row.BeatmapType, Data = row.Data, IsUser = row.IsUser, ShowScore = true, ShowGrades = true,
        ShowPercentile = row.Position < 1 || row.Position >= Settings.maxGlobalLeaderboardRows,
    };

    void CreateElements(int count)
    {
        leaderboardElements = [.. Enumerable.Range(0, count)
            .Select(_ => vantorFactory.InstantiateFromPrefab<LeagueLeaderboardElement>(leaderboardElement.Original, spacer.Parent)!)];
        // The spacer was the first child. Now it comes after the first row.
        spacer.SiblingIndex = leaderboardElements[0].Object.SiblingIndex;
    }
}
