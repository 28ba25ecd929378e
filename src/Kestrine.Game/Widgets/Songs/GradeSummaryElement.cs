using Kestrine.Game.Social;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>How many songs somebody has brought to which medal, the best first. Medals that they don't have are left out.</summary>
public sealed class GradeSummaryElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserGrades userGrades = null!;

    /// <summary>Shows the player's own, without being told.</summary>
    [Authored] bool autoSetupOnStart = false;
    [Authored] GradeSummaryEntry? medalPrefab = null;
    /// <summary>For scores that can't be better. Beside the medals it stands behind the best, which counts them, too.</summary>
    [Authored] GradeSummaryEntry? perfectEntry = null;
    /// <summary>Stands in for it while they have no medals of deluxe songs.</summary>
    [Authored] GradeSummaryEntry? perfectNoDeluxeEntry = null;
    /// <summary>Without it, deluxe songs count among the others.</summary>
    [Authored] GradeSummaryEntry? perfectDeluxeEntry = null;
    /// <summary>A row of their own for medals that deluxe songs give.</summary>
    [Authored] SceneObject? deluxeMedals = null;
    /// <summary>For that row; without it they look like the others.</summary>
    [Authored] GradeSummaryEntry? deluxeMedalPrefab = null;
    [Authored] SceneObject? hasNoMedals = null;
    /// <summary>
    /// "HasNoMedals", "HasMedals", "HasDeluxeMedals", "DeluxeRank", and for scores that can't be better "HasPerfectStandardMedalsWithDeluxe",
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

    /// <summary>The player's own, which it follows from now on.</summary>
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
        (state["HasMedals"], state["HasNoMedals"]) = (hasAnyMedals, !hasAnyMedals);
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

    /// <summary>Makes an entry for each medal, once.</summary>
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
