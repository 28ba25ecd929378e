namespace Kestrine.Rules.Session;

/// <summary>Migrates a profile to the latest layout, version by version. Most versions didn't change the stored data.</summary>
sealed class AccountMigrator(IMorvicDiContainer container, MyProfileTO profileTo)
{
    public MorvicResult Migrate(StartMorvicSessionRequest request)
    {
        if (profileTo.version == MorvicProfileVersions.BRAND_NEW_USER)
        {
            profileTo.version = MorvicProfileVersions.VERSION_LATEST;
            return container.CreateInstance<InitNewAccountCmd>().PopulateAsNew(request);
        }
        while (profileTo.version is > MorvicProfileVersions.BRAND_NEW_USER and < MorvicProfileVersions.VERSION_LATEST)
        {
            var result = MigrateFrom(profileTo.version);
            if (!result.IsSuccessful) return result;
            profileTo.version++;
        }
        return MorvicResult.SuccessfulResult;
    }

    MorvicResult MigrateFrom(int version) => version switch
    {
        1 => container.CreateInstance<MigrationFromVersion1_0_To2_0>().Migrate(),
        10 => container.CreateInstance<MigrationFromVersion10_0_To11_0>().Migrate(),
        11 => container.CreateInstance<MigrationFromVersion11_0_To12_0>().Migrate(),
        17 => container.CreateInstance<MigrationFromVersion17_0_To18_0>().Migrate(),
        27 => container.CreateInstance<MigrationFromVersion27_0_To28_0>().Migrate(),
        _ => MorvicResult.SuccessfulResult,
    };
}
