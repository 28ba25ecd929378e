using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Play.Hud;

/// <summary>Shows the song's leader, the player, and the rivals to pass next, before the song begins.</summary>
public sealed class SongStartLeaderboard : Component
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject(Optional = true)] readonly IBeatmapLeaderboardRows? beatmapLeaderboardRows = null;

    /// <summary>Only instantiated when there are rivals, which most plays in tests and tools don't have.</summary>
    [Authored] Template leaderboardElement = null!;
    /// <summary>Shown between the leader and the other rows if some are left out there.</summary>
    [Authored] SceneObject spacer = null!;

    LeagueLeaderboardElement[] leaderboardElements = [];

    LeaderboardsConfig Settings => gameConfig.leaderboardsConfig;
    /// <summary>Whether a leaderboard may be shown. Not in events, which have their own.</summary>
    public bool CanDisplay =>
        featureFlags.SongStartLeaderboard && requirements.IsRequirementsMet(Settings.leaderboardOnRhythmGameStartRequirement)
        && Settings.startSongLeaderboardAmount > 0 && gameSetup.AssociatedLiveOpsEvent == null;

    /// <summary>Shows the song's rows, or hides the leaderboard if the player has no rivals.</summary>
    public void Setup(BeatmapTemplate beatmap)
    {
        Show(beatmap);
        // The home screen loads the ranking of each song that it shows, but a song can be started elsewhere. A friend's score is shown
        // instead of the ranking.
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

    /// <summary>Rows beyond the leaderboard's end show a percentile instead of an exact position.</summary>
    LeagueLeaderboardListData CreateRow(LeagueLeaderboardListData row) => new()
    {
        BeatmapType = row.BeatmapType, Data = row.Data, IsUser = row.IsUser, ShowScore = true, ShowGrades = true,
        ShowPercentile = row.Position < 1 || row.Position >= Settings.maxGlobalLeaderboardRows,
    };

    void CreateElements(int count)
    {
        leaderboardElements = [.. Enumerable.Range(0, count)
            .Select(_ => vantorFactory.InstantiateFromPrefab<LeagueLeaderboardElement>(leaderboardElement.Original, spacer.Parent)!)];
        // The spacer came before all rows, and now follows the first.
        spacer.SiblingIndex = leaderboardElements[0].Object.SiblingIndex;
    }
}
