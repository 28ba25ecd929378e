/*
 * Opens the main menu in a developer's run, waits until the song page is open, and then shows the
 * two dialogs one after the other through the screen manager.
 */
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.SongList;

namespace Gallery.Scenes;

/// <summary>The dialogs in which a record box and a language are chosen before the game is filmed.</summary>
public sealed class Filming : GalleryScene
{
    public override float Duration => 2;

    public override void Build()
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        var session = GameStart.Begin();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        Await(static () => GameAutoRunner.FindOpen<Kestrine.Screens.Home.PlaySongScreen>());
        var screens = session.Resolve<ScreenManager>()!;
        // Filled by the callback of the first request and read 1.5 seconds later, so the dialog
        // must have been created by then for Close to work.
        MarketingGachaSelectDialog boxes = null!;
        At(0, () => screens.RequestDialog<MarketingGachaSelectDialog>(dialog => boxes = dialog));
        At(1.5f, () =>
        {
            boxes.Close();
            screens.RequestDialog<MarketingLanguageSelectDialog>();
        });
    }
}
