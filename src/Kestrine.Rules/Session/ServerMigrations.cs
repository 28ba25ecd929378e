namespace Kestrine.Rules.Session;

// A server runs these migrations on its stored profiles. They aren't part of a session's start.

/// <summary>Gives every player a calling card and a profile icon.</summary>
public sealed class ServerMigrationFromVersion15_0_To16_0(
    CallingCardSystem callingCardSystem, UserPlayerVisuals userPlayerVisuals, ProfileIconsSystem profileIconsSystem)
{
    public MorvicResult Migrate()
    {
        callingCardSystem.Cmd_Migrate15_to_16();
        profileIconsSystem.Cmd_EnsureIconSet();
        if (userPlayerVisuals.CallingCard == null) return Fail("Calling card");
        return userPlayerVisuals.ProfileIcon == null ? Fail("Profile icon") : MorvicResult.SuccessfulResult;
    }

    static MorvicResult Fail(string missing) =>
        MorvicResult.CreateFail(ErrorCodes.FailedToMigrateToVersion16, $"Failed to migrate to version 16. {missing} is still null");
}

/// <summary>Calculates the grades of songs that were played before grades existed.</summary>
public sealed class MigrateToStarsAndMedals(
    MyProfileTO profileTO, UserGrades userGrades, GradingSystem gradingSystem, StarMilestonesSystem starMilestonesSystem)
{
    public MorvicResult Migrate()
    {
        foreach (var owned in profileTO.beatmaps?.beatmaps ?? [])
            if (owned is { HighestGrade: null, PlayedCount: > 0, template: { } template })
                owned.HighestGrade = gradingSystem.CalculateGradeFromScore(owned.HighestScore, template);
        userGrades.Recalculate(null);
        starMilestonesSystem.Cmd_RecalculateMilesStonesDueToStarLoss();
        profileTO.transactions?.unseenTransactions.Clear();
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Drops stored transactions with grades, which are no longer shown as rewards.</summary>
public sealed class ServerMigrationFromGradesToStars(MyProfileTO profileTO)
{
    public void MigrateProfile() =>
        profileTO.transactions?.unseenTransactions.RemoveAll(
            transaction => transaction.steps.Exists(step => step is GradeAchievedTransactionStepTO));
}
