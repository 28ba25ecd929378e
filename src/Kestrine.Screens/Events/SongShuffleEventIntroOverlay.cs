/*
 * Lists the points that the song about to be played can bring, one row per grade. Populate goes
 * through the grades from lowest to highest, works out each payout with the event's multiplier,
 * and copies the row prefab for those worth showing. Each copy is then filled by the row element
 * below, which looks up the required score itself.
 */
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Events;

/// <summary>Shows how many season points each grade gives in this play.</summary>
public sealed class SongShuffleEventIntroOverlay : BaseLiveOpsEventSongIntroOverlay<LiveOpsSongShuffleEvent>
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GradingSystem grades = null!;
    [Inject] readonly ShuffleLiveOpsEventSettings settings = null!;

    [Authored] SongShuffleEventSongIntroRowElement? rowPrefab = null;
    /// <summary>Holds the rows. If null, they are placed beside their prefab.</summary>
    [Authored] UIRect? itemsContainer = null;

    protected override void Populate(LiveOpsSongShuffleEvent game)
    {
        if (!rowPrefab) return;
        var parent = itemsContainer ? itemsContainer.Object : rowPrefab.Object.Parent;
        var beatmap = gameSetup.BeatMap!;
        var multiplier = game.GetPointsMultiplierForSong(beatmap);
        var difficulty = beatmap.GetDifficulty();

        // The highest amount listed so far. Amounts of 0, 10, 10 and 20 give rows for 10 and 20
        // only. This relies on the ascending order of the loop, and grades that the settings leave
        // out don't change it.
        var last = 0;
        foreach (var grade in grades.GetSortedGradesAscending(beatmap.GetBeatmapType()))
        {
            if (!settings.gradesToShowOnIntroScreen.Contains(grade)) continue;
            // Rounded before the comparison, so two grades that differ only by a fraction can
            // count as equal.
            var amount = MorvicMath.RoundToInt(multiplier * userSeasons.GetPointsPayoutForSongDifficultyAndGrade(difficulty, grade));
            // Leaves out grades that don't give more points than a lower one.
            if (amount <= last || vantorFactory.InstantiateFromPrefab(rowPrefab, parent) is not { } row || !row) continue;

            row.Setup(grade, difficulty, amount);
            row.Object.Active = true;
            // The best grade is listed first.
            row.Object.SiblingIndex = 0;
            last = amount;
        }
        // Hidden only after the loop, and each copy is switched on by itself, so the list holds
        // just the filled rows.
        rowPrefab.Object.Active = false;
    }
}

/// <summary>One grade, shown as a medal or as stars.</summary>
public sealed class SongShuffleEventSongIntroRowElement : UIElement
{
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] TamberText scoreRequired = null!, xpAmountLabel = null!;
    [Authored] GradeElement gradeElement = null!;
    [Authored] StarElements stars = null!;
    [Authored] string xpAmountLabelLoc = "";

    /// <summary>
    /// Exactly one of the medal and the stars is active after this, depending on the kind of grade.
    /// </summary>
    public void Setup(Grade grade, SongDifficulty? difficulty, int amount)
    {
        scoreRequired.SetLoc(gradingSystem.GetRequiredScoreForGrade(grade, difficulty).absoluteScore);
        var isMedal = gradingSystem.IsMedalGrade(grade);
        gradeElement.Object.Active = isMedal;
        stars.Object.Active = !isMedal;
        if (isMedal) gradeElement.Setup(grade);
        else stars.Setup(grade.starsForAchievingGrade);
        if (xpAmountLabelLoc == "") xpAmountLabel.SetLoc(amount);
        else xpAmountLabel.SetLoc(TamberLang.GetTranslator(xpAmountLabelLoc).Bind("amount", amount));
    }
}
