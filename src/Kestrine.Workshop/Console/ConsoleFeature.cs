using Kestrine.Workshop.Bots;
using Kestrine.Workshop.Console;
using Quillon.UI.Console;
using Quillon.UI.Console.Plugins;
using Quillon.UI.Console.Window;

[assembly: Feature<ConsoleFeature>]

namespace Kestrine.Workshop.Console;

/// <summary>Creates the console with the app, so that it exists before other features add to its menu.</summary>
public sealed class ConsoleFeature : Feature
{
    public override void BindApp(DiVantorContainer container)
    {
        if (ZephConsole.Exists) return;
        var console = ZephConsole.Start(visible: false);
        ZephCToggleOnKey.RegisterToConsole();
        ZephCVisibleOnPress.RegisterToConsole();
        ZephCEmail.RegisterToConsole("", "")!.PostFormatter = static text => $"{DescribeGame()}\n\n{text}";
        ZephConsole.AddMenu("Screenshot", TakeScreenshot);
        ZephCKeyBinding.BindDown([Key.F1], static () => ZephCKeyBinding.Instance!.ToggleShowBindings(), "What the keys do");
        ZephCKeyBinding.BindDown([Key.F12], TakeScreenshot, "Screenshot");
        ZephConsole.AddMenu("Downloads", AppAssetBundleQueueDebugGUI.Show);
        ZephConsole.AddMenu("dev/Keys", () => ZephCKeyBinding.Instance!.ShowBindings(alias: true));
        // If this template can't be loaded, the console uses its built-in window.
        if (Assets.Load<Template>("workshop/console/window") is { } window)
            console.AddExternalUI(window.Instantiate().Get<ZephConsoleUI>()!);
    }

    /// <summary>Returns the game's version and the player, as the heading of a log that is sent.</summary>
    static string DescribeGame() => $"Kestrine {AppConfig.AppVersion}"
        + (GameAutoRunner.Resolve<UserBasicInfo>() is { } player ? $", player {player.Name} ({player.Clide})" : "");

    /// <summary>Hides the console first, so that the picture shows the game.</summary>
    static void TakeScreenshot()
    {
        ZephConsole.instance!.Visible = false;
        var helper = ScreenshotHelper.Create();
        helper.TakeScreenShot(null, 0, 0, picture =>
        {
            var folder = Directory.CreateDirectory(Path.Combine(Engine.Platform.DataFolder, "Screenshots")).FullName;
            if (ScreenshotHelper.SaveTextureToPNG(picture, Path.Combine(folder, $"{DateTime.Now:yyyy-MM-dd HH-mm-ss}.png")))
                Engine.Platform.OpenFolder(folder);
            picture.Destroy();
            helper.Object.Destroy();
        });
    }
}
