using Kestrine.Screens.Shell;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>
/// Creates the data folder of a returning player, who gets straight to the menus. A new player would see the privacy notice first.
/// </summary>
static class KnownPlayer
{
    public static string CreateFolder()
    {
        var folder = Directory.CreateTempSubdirectory("kestrine-bench-").FullName;
        using HeadlessPlatform platform = new(dataFolder: folder);
        Engine.Start(platform);
        Prefs.SetInt("privacyNoticeAccepted", 1);
        GameStart.Begin();
        for (var i = 0; i < 60; i++) Engine.Frame();
        Engine.Shutdown();
        return folder;
    }
}
