/*
 * Keeps the number of songs per medal in the player's profile and derives the balance of stars
 * from the songs. Recalculate has the grading system count the songs with Data.highestGrades as
 * the target, copies that list to HighestGrades, books the difference in stars with the currencies
 * and dispatches an event last. The medal queries read the stored counts, so they are as recent as
 * the last Recalculate, whereas the perfect score queries go through the songs on each call.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Play;

/// <summary>The number of songs for each medal, and the stars that the player has for their grades.</summary>
public sealed class UserGrades
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public UserGrades(MyProfileTO profileTO)
    {
        // Grades that are missing are created inside the profile, so later changes to Data belong
        // to the profile and not to a detached object.
        Data = profileTO.grades ??= new(profileTO.Root);
        HighestGrades = [.. Data.highestGrades];
    }

    public PlayerGradesTO Data { get; }
    /// <summary>The number of songs for each medal, as of the last count. A new count creates a new list.</summary>
    public IReadOnlyList<GradeCountTO> HighestGrades { get; private set; }
    public int TotalStarsEarned => userCurrencies.ActualStarCurrencyAmount;

    public int GetHighestGradeCount(Grade grade) => GetHighestGradeCount(Data.highestGrades, grade);
    public static int GetHighestGradeCount(IEnumerable<GradeCountTO> gradeCounts, Grade grade) => gradeCounts.GetGradeCount(grade);

    public bool HasAnyMedals() => HasAnyMedalsIn(Data.highestGrades, deluxeOnly: false);
    public bool HasAnyDeluxeMedals() => HasAnyMedalsIn(Data.highestGrades, deluxeOnly: true);
    /// <summary>
    /// Null entries in the configured medals are skipped. With deluxeOnly, a medal counts only if
    /// its beatmapTypes contain Promode.
    /// </summary>
    public bool HasAnyMedalsIn(IReadOnlyCollection<GradeCountTO> gradeCounts, bool deluxeOnly) =>
        gameConfig.FrontEndConfig.MedalGrades.Exists(
            medal => medal != null && (!deluxeOnly || IsDeluxe(medal)) && gradeCounts.GetGradeCount(medal) != 0);

    public int GetNumPerfectScores() => userBeatmaps.Songs.Count(IsPerfect);
    public int GetNumPerfectStandardScores() => GetNumPerfectStandardScores(userBeatmaps.Songs);
    public int GetNumPerfectDeluxeScores() => GetNumPerfectDeluxeScores(userBeatmaps.Songs);
    public static int GetNumPerfectStandardScores(IEnumerable<BeatmapTO> ownedBeatmaps) =>
        CountPerfect(ownedBeatmaps, BeatmapVariantType.Regular);
    public static int GetNumPerfectDeluxeScores(IEnumerable<BeatmapTO> ownedBeatmaps) =>
        CountPerfect(ownedBeatmaps, BeatmapVariantType.Promode);

    /// <summary>Counts medals and stars again, and sets the balance of stars to the result.</summary>
    public void Recalculate(Transaction? transaction)
    {
        gradingSystem.CalculateTotalStarsAndMedalsFromSongs(
            userBeatmaps.Songs, userBeatmaps.DisabledSongs, Data.highestGrades, out var stars);
        HighestGrades = [.. Data.highestGrades];
        // The currency balance is itself the star total, so only the difference is booked: if 120
        // stars are counted and the balance is 100, 20 are added, and if 90 are counted, 10 are
        // removed.
        var change = stars - TotalStarsEarned;
        if (change != 0 && userCurrencies.StarCurrencyDefinition is { } starCurrency)
        {
            if (change > 0) userCurrencies.Increase(starCurrency, change, transaction);
            else
            {
                userCurrencies.TryDecrease(starCurrency, -change, transaction);
                // Only a loss of stars leads here, after the balance was lowered. A gain leaves
                // the milestones alone.
                starMilestonesSystem.Cmd_RecalculateMilesStonesDueToStarLoss();
            }
        }
        // Dispatched even if the stars are unchanged, since the medals may differ. It comes last,
        // so handlers find the new counts and balance.
        events.Dispatch(new GradeCountsChangedEvent());
    }

    public void PopulateTotalMedalAnalytics(MorvicAnalyticEvent evt)
    {
        // A medal goes into just one of the two totals, and Promode among its types makes it
        // deluxe. Two standard medals with counts 3 and 2 and a deluxe one with 4 give 5 and 4.
        var standard = 0;
        var deluxe = 0;
        foreach (var medal in gameConfig.FrontEndConfig.MedalGrades)
        {
            if (medal == null) continue;
            var count = GetHighestGradeCount(medal);
            evt.Add(medal.idLabel + MedalTotalSuffix, count);
            if (IsDeluxe(medal)) deluxe += count;
            else standard += count;
        }
        evt.Add(MedalTotal, standard).Add(DeluxeMedalTotal, deluxe).Add(MedalPerfectScoreTotal, GetNumPerfectScores());
    }

    static bool IsDeluxe(Grade medal) => medal.beatmapTypes.Contains(BeatmapVariantType.Promode);
    /// <summary>
    /// A song without a highest score yields null here, and comparing null with &gt;= is false, so
    /// it isn't perfect.
    /// </summary>
    static bool IsPerfect(BeatmapTO owned) => owned.HighestScore?.normalizedScore >= 1;
    static int CountPerfect(IEnumerable<BeatmapTO> ownedBeatmaps, BeatmapVariantType type) =>
        ownedBeatmaps.Count(owned => IsPerfect(owned) && owned.template.GetBeatmapType() == type);
}
