/*
 * Shows the developers' console over the running game, first with a log full of generated entries
 * and then at its page about downloads. DevelopersConsole does all its work in Build, which writes
 * the log first and then schedules one step per second with At. DownloadQueue is a home screen
 * instead: its Prepare fills the download queue, and half a second into the scene the console
 * opens at the page.
 */
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Console;
using Quillon.UI.Console;
using Quillon.UI.Console.Window;

namespace Gallery.Scenes;

/// <summary>
/// The developers' console: the log, its menus, a whole log entry, and the simple view that it has without <see cref="ZephConsoleUI"/>.
/// </summary>
public sealed class DevelopersConsole : GalleryScene
{
    public override float Duration => 7;

    public override void Build()
    {
        DeveloperRun.Begin(typeof(ConsoleFeature).Assembly);
        Logger.Init([new ZephConsoleLogger()], 100_000);
        GameStart.Begin();
        // Every third and every seventh entry brings another one along, so i = 21 writes three
        // entries. In total there are 400 + 134 + 58 = 592.
        for (var i = 0; i < 400; i++)
        {
            Logger.InfoCh("Audio", "Bar", i, "of 400 begins");
            if (i % 3 == 0) Logger.DebugCh("Touch", "Finger 1 is at", i, i * 2);
            if (i % 7 == 0) Logger.Warn("A longer message, which doesn't fit into one line of a window as narrow as this one and so goes on in the next", i);
        }
        var console = ZephConsole.instance!;
        var window = SceneObject.FindAll<ZephConsoleUI>()[0];
        console.Visible = true;
        // Matches the exact text of a label and then climbs to the button around it. First throws
        // if no label has that text, so each menu must be there by the second at which it is
        // tapped.
        void Tap(string label) => window.GetAllInChildren<TextLabel>().First(shown => shown.Text == label)
            .Object.GetInParents<Button>()!.OnSubmit();
        At(1, () => Tap("CHANNELS"));
        At(2, () => Tap("MENU"));
        At(3, () => Tap("SEARCH"));
        At(4, () => window.GetInChildren<PooledList>()!.ScrollBy(new(0, -900)));
        At(5, () => window.LogSelected(new(Logger.Ring.GetLatestIndex())));
        At(6, () => console.RemoveExternalUI(window));
        At(6, () => window.Object.Active = false);
    }
}

/// <summary>The console's page about downloads.</summary>
public sealed class DownloadQueue : Home
{
    protected override void Prepare(DiContainer session)
    {
        Downloads.PutOnServer(session);
        DeveloperRun.Begin(typeof(ConsoleFeature).Assembly);
        new ConsoleFeature().BindApp(AppContext.Instance.Container);
        // The patch has been applied by now, so the loop below hands the queue the bundles that
        // the songs have after it.
        var queue = session.Resolve<Kestrine.Game.Delivery.Queue.AppAssetBundleQueue>()!;
        foreach (var (i, song) in Config.SongConfig.Songs.Take(9).Index()) queue.LoadAssetBundle(song.audioAsset!.bundle, i * 100);
        At(0.5f, () =>
        {
            ZephConsole.instance!.Visible = true;
            ZephConsole.ActivateMenu("Downloads");
        });
    }
}
