using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Overlay;

namespace Gallery.Scenes;

/// <summary>The makers' overlay over home: each of its tabs in turn.</summary>
public sealed class Tools : GalleryScene
{
    QAOverlayDialog overlay = null!;

    public override float Duration => 8;

    public override void Build()
    {
        DeveloperRun.Begin(typeof(QAOverlayDialog).Assembly, typeof(Kestrine.Automation.Running.Trialwick).Assembly);
        GameStart.Begin().Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var canvas = AppContext.Instance.Container.Resolve<GameCanvas>()!;
        Await(() => (overlay = canvas.DebugLayer.Object.GetInChildren<QAOverlayDialog>()!) is { State: ScreenState.Active });
        At(0, () => overlay.Widget.HideVisuals(false));
        for (var i = 0; i < 8; i++)
        {
            var tab = i;
            At(i, () => overlay.GetAllInChildren<Kestrine.Screens.Menu.MenuTabButton>()[tab].IsOn = true);
        }
    }
}
