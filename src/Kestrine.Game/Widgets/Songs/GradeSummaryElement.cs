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
    /// <summary>For scores that can't be better.</summary>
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
        if (showsOwn) Setup();
    }, this);

    protected override void OnStarted()
    {
        if (autoSetupOnStart) Setup();
    }

    /// <summary>The player's own, which it follows from now on.</summary>
    public void Setup()
    {
        SetupFor(userGrades.HighestGrades, userGrades.GetNumPerfectStandardScores(), userGrades.GetNumPerfectDeluxeScores());
        showsOwn = true;
    }

    public void SetupFor(IReadOnlyCollection<GradeCountTO> highestGrades, int numPerfectScores, int numPerfectDeluxeScores)
    {
        showsOwn = false;
        if (medalEntries.Count == 0) CreateEntries();
        foreach (var (grade, entry) in medalEntries)
        {
            var count = highestGrades.GetGradeCount(grade);
            entry.Setup(grade, count);
            entry.Show(count > 0);
        }
        var perfect = perfectDeluxeEntry ? numPerfectScores : numPerfectScores + numPerfectDeluxeScores;
        var standsAlone = perfectNoDeluxeEntry && !userGrades.HasAnyMedalsIn(highestGrades, deluxeOnly: true);
        ShowPerfect(perfectEntry, gameConfig.FrontEndConfig.perfectGradeBase, standsAlone ? 0 : perfect);
        ShowPerfect(perfectNoDeluxeEntry, gameConfig.FrontEndConfig.perfectGradeBase, standsAlone ? perfect : 0);
        ShowPerfect(perfectDeluxeEntry, gameConfig.FrontEndConfig.perfectDeluxeGradeBase,
            featureFlags.DeluxeModeEnabled ? numPerfectDeluxeScores : 0);
        GameObjectUtils.SetActiveIfExists(deluxeMedals, featureFlags.DeluxeModeEnabled
            && medalEntries.Exists(medal => medal.Entry.Object.Parent == deluxeMedals && medal.Entry.Object.Active));
        GameObjectUtils.SetActiveIfExists(hasNoMedals, medalEntries.TrueForAll(static medal => !medal.Entry.Object.Active));
        if (state) ShowState(highestGrades, numPerfectScores > 0, numPerfectDeluxeScores > 0);
    }

    void ShowState(IReadOnlyCollection<GradeCountTO> highestGrades, bool hasPerfect, bool hasPerfectDeluxe)
    {
        var hasMedals = userGrades.HasAnyMedalsIn(highestGrades, deluxeOnly: false);
        var hasDeluxe = userGrades.HasAnyMedalsIn(highestGrades, deluxeOnly: true);
        state!.Setup();
        (state["HasMedals"], state["HasNoMedals"]) = (hasMedals, !hasMedals);
        state["HasPerfectStandardMedalsWithDeluxe"] = hasDeluxe && hasPerfect;
        state["HasPerfectStandardMedalsNoDeluxe"] = !hasDeluxe && hasPerfect;
        state["HasPerfectDeluxeMedals"] = featureFlags.DeluxeModeEnabled && hasPerfectDeluxe;
        state["HasDeluxeMedals"] = featureFlags.DeluxeModeEnabled && hasDeluxe;
        state["DeluxeRank"] = featureFlags.DeluxeModeEnabled;
    }

    static void ShowPerfect(GradeSummaryEntry? entry, Grade? grade, int count)
    {
        if (!entry) return;
        entry.Setup(grade, count, isPerfectScore: true);
        entry.Show(count > 0);
    }

    void CreateEntries()
    {
        if (!medalPrefab) return;
        foreach (var grade in gameConfig.FrontEndConfig.MedalGrades.OrderByDescending(static grade => grade.rank))
        {
            var isDeluxe = deluxeMedals && grade.beatmapTypes.Contains(BeatmapVariantType.Promode);
            var prefab = isDeluxe && deluxeMedalPrefab ? deluxeMedalPrefab : medalPrefab;
            medalEntries.Add((grade, vantorFactory.InstantiateFromPrefab(prefab, isDeluxe ? deluxeMedals : medalPrefab.Object.Parent)!));
        }
        GameObjectUtils.SetActiveIfExists(deluxeMedalPrefab, false);
        medalPrefab.Object.Active = false;
    }
}
