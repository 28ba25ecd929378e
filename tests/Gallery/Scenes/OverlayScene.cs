/*
 * Base for scenes that need the developers' overlay. A subclass calls Open from its Build before
 * it uses Session, Canvas or Overlay, which are null until then.
 */
using System.Reflection;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Overlay;

namespace Gallery.Scenes;

/// <summary>The home screen with the developers' overlay.</summary>
public abstract class OverlayScene : GalleryScene
{
    protected DiContainer Session { get; private set; } = null!;
    protected GameCanvas Canvas { get; private set; } = null!;
    protected QAOverlayDialog Overlay { get; private set; } = null!;

    protected void Open(params Assembly[] moreTools)
    {
        DeveloperRun.Begin([typeof(QAOverlayDialog).Assembly, .. moreTools]);
        Session = GameStart.Begin();
        Session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        Canvas = AppContext.Instance.Container.Resolve<GameCanvas>()!;
        // Looks the overlay up again at each check and stores it, so Overlay is set and active
        // once the wait ends.
        Await(() => (Overlay = Canvas.DebugLayer.Object.GetInChildren<QAOverlayDialog>()!) is { State: ScreenState.Active });
    }
}
