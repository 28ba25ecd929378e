using Kestrine.Workshop.Console;
using Quillon.UI.Console;
using Quillon.UI.Console.Plugins;
using Quillon.UI.Console.Window;

[assembly: Feature<ConsoleFeature>]

namespace Kestrine.Workshop.Console;

/// <summary>The console is there before all that adds to its menu.</summary>
public sealed class ConsoleFeature : Feature
{
    public override void BindApp(DiVantorContainer container)
    {
        if (ZephConsole.Exists) return;
        var console = ZephConsole.Start(visible: false);
        ZephCToggleOnKey.RegisterToConsole();
        ZephCVisibleOnPress.RegisterToConsole();
        ZephCEmail.RegisterToConsole("", "");
        ZephConsole.AddMenu("dev/Keys", () => ZephCKeyBinding.Instance!.ShowBindings(alias: true));
        // It has a view of its own for when this one is broken.
        if (Assets.Load<Template>("workshop/console/window") is { } window) console.AddExternalUI(window.Instantiate().Get<ZephConsoleUI>()!);
    }
}
