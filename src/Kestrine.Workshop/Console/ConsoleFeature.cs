using Kestrine.Workshop.Console;
using Quillon.UI.Console;

[assembly: Feature<ConsoleFeature>]

namespace Kestrine.Workshop.Console;

/// <summary>The console is there before all that adds to its menu.</summary>
public sealed class ConsoleFeature : Feature
{
    public override void BindApp(DiVantorContainer container) => ZephConsole.Start(visible: false);
}
