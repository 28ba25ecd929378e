/*
 * Registers the session-based device facts and the feature flags for dependency injection.
 */
namespace Kestrine.Rules.Features;

static class FeaturesRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<IDeviceFilterInfoProvider, MorvicDeviceFilterInfoProvider>();
        bindings.Bind<FeatureFlags>();
    }
}
