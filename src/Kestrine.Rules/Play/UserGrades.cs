namespace Kestrine.Rules.Play;

/// <summary>How many songs the player has brought to each grade, and the stars that they have for it.</summary>
public sealed class UserGrades(MyProfileTO profileTO)
{
    [Inject] readonly UserCurrencies userCurrencies = null!;

    public PlayerGradesTO Data { get; } = profileTO.grades ??= new(profileTO.Root);

    public int TotalStarsEarned => userCurrencies.ActualStarCurrencyAmount;

    // empty yet: all from here on
    public IReadOnlyList<GradeCountTO> HighestGrades => [];
    public int GetHighestGradeCount(Grade grade) => 0;
    public bool HasAnyMedals() => false;
    public bool HasAnyDeluxeMedals() => false;
    public int GetNumPerfectScores() => 0;
    public void Recalculate(Transaction? transaction) { }
    public void PopulateTotalMedalAnalytics(MorvicAnalyticEvent evt) { }
}
