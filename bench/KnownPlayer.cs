using Kestrine.Screens.Shell;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>Somebody who has played before: they come to the menus, while a new player is asked things first.</summary>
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
