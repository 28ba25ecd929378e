using Kestrine.Game.Social;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>
/// Shows for each medal how many of a player's songs have it, the best medal first. Medals that the player doesn't have are hidden.
/// </summary>
public sealed class GradeSummaryElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserGrades userGrades = null!;

    /// <summary>Whether the user's own medals are shown without a call to Setup.</summary>
    [Authored] bool autoSetupOnStart = false;
    [Authored] GradeSummaryEntry? medalPrefab = null;
    /// <summary>Shows the number of perfect scores, right after the entry for the best medal. That medal's number includes them.</summary>
    [Authored] GradeSummaryEntry? perfectEntry = null;
    /// <summary>Replaces <see cref="perfectEntry"/> while the player has no medals of deluxe songs.</summary>
    [Authored] GradeSummaryEntry? perfectNoDeluxeEntry = null;
    /// <summary>The number of perfect scores in deluxe songs. If null, <see cref="perfectEntry"/> includes them.</summary>
    [Authored] GradeSummaryEntry? perfectDeluxeEntry = null;
    /// <summary>A separate row for medals of deluxe songs.</summary>
    [Authored] SceneObject? deluxeMedals = null;
    /// <summary>The template of the medals in the deluxe row. If null, they look like the normal medals.</summary>
    [Authored] GradeSummaryEntry? deluxeMedalPrefab = null;
    [Authored] SceneObject? hasNoMedals = null;
    /// <summary>
    /// The states "HasNoMedals", "HasMedals", "HasDeluxeMedals", "DeluxeRank", and for perfect scores "HasPerfectStandardMedalsWithDeluxe",
    /// "HasPerfectStandardMedalsNoDeluxe", "HasPerfectDeluxeMedals".
    /// </summary>
    [Authored] FlowMultiToggle? state = null;

    readonly List<(Grade Grade, GradeSummaryEntry Entry)> medalEntries = [];
    bool showsOwn;

    [Inject]
    void Listen(Signal<GradeCountsChangedEvent> gradeCountsChanged) => gradeCountsChanged.Add(_ =>
    {
        if (showsOwn) UpdateCounts();
    }, this);

    protected override void OnStarted()
    {
        if (autoSetupOnStart) Setup();
    }

    /// <summary>Shows the user's own medals, and updates them whenever they change.</summary>
    public void Setup()
    {
        showsOwn = true;
        Prepare();
        UpdateCounts();
    }

    public void UpdateCounts() =>
        Show(userGrades.HighestGrades, userGrades.GetNumPerfectStandardScores(), userGrades.GetNumPerfectDeluxeScores());

    public void SetupFor(PublicProfileStatsData stats)
    {
        showsOwn = false;
        Prepare();
        Show(stats.HighestGrades, stats.NormalStats.NumPerfectScores, stats.DeluxeStats.NumPerfectScores);
    }

    void Show(IReadOnlyCollection<GradeCountTO> highestGrades, int numPerfectStandardScores, int numPerfectDeluxeScores)
    {
        SetGradeCounts(highestGrades);
        SetMedalsAndPerfects(userGrades.HasAnyMedalsIn(highestGrades, deluxeOnly: false),
            userGrades.HasAnyMedalsIn(highestGrades, deluxeOnly: true), numPerfectStandardScores, numPerfectDeluxeScores);
    }

    public void SetGradeCounts(IReadOnlyCollection<GradeCountTO> highestGrades)
    {
        foreach (var (grade, entry) in medalEntries)
        {
            var count = highestGrades.GetGradeCount(grade);
            entry.Setup(grade, count);
            entry.Show(count > 0);
        }
    }

    public void SetMedalsAndPerfects(bool hasAnyMedals, bool hasAnyDeluxeMedals, int numPerfectStandardScores, int numPerfectDeluxeScores)
    {
        var isDeluxeOn = featureFlags.DeluxeModeEnabled;
        var perfect = perfectDeluxeEntry ? numPerfectStandardScores : numPerfectStandardScores + numPerfectDeluxeScores;
        var standsAlone = perfectNoDeluxeEntry && !hasAnyDeluxeMedals;

        ShowPerfect(perfectEntry, BeatmapVariantType.Regular, standsAlone ? 0 : perfect);
        ShowPerfect(perfectNoDeluxeEntry, BeatmapVariantType.Regular, standsAlone ? perfect : 0);
        ShowPerfect(perfectDeluxeEntry, BeatmapVariantType.Promode, isDeluxeOn ? numPerfectDeluxeScores : 0);
        GameObjectUtils.SetActiveIfExists(deluxeMedals, isDeluxeOn && hasAnyDeluxeMedals);
        GameObjectUtils.SetActiveIfExists(hasNoMedals, !hasAnyMedals);

        if (!state) return;
        state.Setup();
        state["HasMedals"] = hasAnyMedals;
        state["HasNoMedals"] = !hasAnyMedals;
        state["HasPerfectStandardMedalsWithDeluxe"] = hasAnyDeluxeMedals && numPerfectStandardScores > 0;
        state["HasPerfectStandardMedalsNoDeluxe"] = !hasAnyDeluxeMedals && numPerfectStandardScores > 0;
        state["HasPerfectDeluxeMedals"] = isDeluxeOn && numPerfectDeluxeScores > 0;
        state["HasDeluxeMedals"] = isDeluxeOn && hasAnyDeluxeMedals;
        state["DeluxeRank"] = isDeluxeOn;
    }

    static void ShowPerfect(GradeSummaryEntry? entry, BeatmapVariantType type, int count)
    {
        if (!entry) return;
        entry.SetupPerfectScoreGrade(type, count);
        entry.Show(count > 0);
    }

    /// <summary>Creates the entries for all medals, unless they exist already.</summary>
    public void Prepare()
    {
        if (!medalPrefab || medalEntries.Count > 0) return;
        foreach (var grade in gameConfig.FrontEndConfig.MedalGrades.OrderByDescending(static grade => grade.rank))
        {
            var isDeluxe = deluxeMedals && grade.beatmapTypes.Contains(BeatmapVariantType.Promode);
            var prefab = isDeluxe && deluxeMedalPrefab ? deluxeMedalPrefab : medalPrefab;
            var entry = vantorFactory.InstantiateFromPrefab(prefab, isDeluxe ? deluxeMedals : medalPrefab.Object.Parent)!;
            entry.Setup(grade, 0);
            medalEntries.Add((grade, entry));
        }
        GameObjectUtils.SetActiveIfExists(deluxeMedalPrefab, false);
        medalPrefab.Object.Active = false;
        if (perfectEntry && perfectEntry.Object.Parent == medalPrefab.Object.Parent && medalEntries.Count > 0)
            perfectEntry.Object.SiblingIndex = medalEntries[0].Entry.Object.SiblingIndex;
    }
}
