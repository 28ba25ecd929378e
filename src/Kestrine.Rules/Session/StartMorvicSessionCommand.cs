namespace Kestrine.Rules.Session;

/// <summary>Expires, repairs and refreshes the profile, one system after another.</summary>
sealed class StartMorvicSessionCommand(MyProfileTO profileTO, SubProfilesInstaller subProfiles, IMorvicDiContainer container)
    : StartSessionCommand<StartSessionRequest>
{
    public override MorvicResult ExecuteStartSession(StartSessionRequest request)
    {
        // empty yet: the systems' own steps follow
        profileTO.version = MorvicProfileVersions.VERSION_LATEST;
        foreach (var type in subProfiles.SubTypes) ((IBaseSubProfile)container.Resolve(type)).EnsureDataExists();
        return MorvicResult.SuccessfulResult;
    }
}
