using Kestrine.Screens.Conditions;

[assembly: Feature<ConditionsFeature>]

namespace Kestrine.Screens.Conditions;

/// <summary>Conditions that the rules can't check, since they concern this device or what is on its screen.</summary>
public sealed class ConditionsFeature : Feature
{
    public override void BindSession(DiVantorContainer container) => container.Bind<ClientRequirementsInstaller>();
}
