using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Play.Hud;

/// <summary>Before a song begins: whoever leads in it, the player, and those that they can pass next.</summary>
public sealed class SongStartLeaderboard : Component
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject(Optional = true)] readonly IBeatmapLeaderboardRows? beatmapLeaderboardRows = null;

    /// <summary>Made when there are rivals: most plays of tests and tools have none.</summary>
    [Authored] Template leaderboardElement = null!;
    /// <summary>Between the leader and the others, where somebody is left out.</summary>
    [Authored] SceneObject spacer = null!;

    LeagueLeaderboardElement[] leaderboardElements = [];

    LeaderboardsConfig Settings => gameConfig.leaderboardsConfig;
    /// <summary>An event has a ranking of its own.</summary>
    public bool CanDisplay =>
        featureFlags.SongStartLeaderboard && requirements.IsRequirementsMet(Settings.leaderboardOnRhythmGameStartRequirement)
        && Settings.startSongLeaderboardAmount > 0 && gameSetup.AssociatedLiveOpsEvent == null;

    /// <summary>Hides itself where there is nobody to compare with.</summary>
    public void Setup(BeatmapTemplate beatmap)
    {
        Show(beatmap);
        // Home asks for the ranking of each song that it shows, but a song can begin elsewhere. Where a friend's score has led the player
        // here, that one stands in its place.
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

    /// <summary>Whoever is further back than the ranking goes only learns roughly where they are.</summary>
    LeagueLeaderboardListData CreateRow(LeagueLeaderboardListData row) => new()
    {
        BeatmapType = row.BeatmapType, Data = row.Data, IsUser = row.IsUser, ShowScore = true, ShowGrades = true,
        ShowPercentile = row.Position < 1 || row.Position >= Settings.maxGlobalLeaderboardRows,
    };

    void CreateElements(int count)
    {
        leaderboardElements = [.. Enumerable.Range(0, count)
            .Select(_ => vantorFactory.InstantiateFromPrefab<LeagueLeaderboardElement>(leaderboardElement.Original, spacer.Parent)!)];
        // It came before all rows, and now follows the first.
        spacer.SiblingIndex = leaderboardElements[0].Object.SiblingIndex;
    }
}
