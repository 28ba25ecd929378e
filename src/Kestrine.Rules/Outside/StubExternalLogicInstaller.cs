/*
 * Maps interfaces that otherwise need a server to implementations that answer within the process.
 * IWriteAccessGameService and IReadOnlyGameService get no binding here.
 */
namespace Kestrine.Rules.Outside;

/// <summary>Binds services that answer on the device, in place of a server.</summary>
public sealed class StubExternalLogicInstaller(string environment) : IMorvicDiBindingsRegistra
{
    public void Register(IMorvicDiBindings container, MorvicContext context)
    {
        container.Bind<IFacebookIdProvider, StubFacebookIdProvider>();
        container.Bind<IClaimableRewardsProvider, StubClaimableRewardsProvider>();
        container.Bind<INameChangeValidator, StubNameChangeValidator>();
        container.Bind<IGeoIpCountryCodeProvider, StubGeoIpCountryCodeProvider>();
        container.Bind<IGetPlayerProfileProvider, StubGetPlayerProfileProvider>();
        // Built here because it takes the environment string. A null or empty name throws at this
        // point, so Register stops before the bindings below are made.
        container.BindInstance<IEnvironmentProvider>(new ClientEnvironmentProvider(environment));
        container.Bind<IPlayerHubStatus, StubPlayerHubStatus>();
        container.Bind<IShowdownMultiplayerProvider, StubShowdownMultiplayerProvider>();
    }
}
