namespace Kestrine.Rules.Session;

// A server runs these on profiles that it keeps, when it sees fit. No session start does.

/// <summary>Everybody wears a banner and an icon.</summary>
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

/// <summary>Songs that were played before there were grades get theirs.</summary>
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

/// <summary>Drops waiting transactions with grades, which are no longer shown as rewards.</summary>
public sealed class ServerMigrationFromGradesToStars(MyProfileTO profileTO)
{
    public void MigrateProfile() =>
        profileTO.transactions?.unseenTransactions.RemoveAll(
            transaction => transaction.steps.Exists(step => step is GradeAchievedTransactionStepTO));
}
