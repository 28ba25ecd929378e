using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Overlay;
using Kestrine.Workshop.Payments;

namespace Gallery.Scenes;

/// <summary>The testers' panel for payments: grey until it is switched on.</summary>
public sealed class PaymentsTesting : GalleryScene
{
    public override float Duration => 4;

    public override void Build()
    {
        DeveloperRun.Begin(typeof(QAOverlayDialog).Assembly);
        var session = GameStart.Begin();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var canvas = AppContext.Instance.Container.Resolve<GameCanvas>()!;
        Await(() => canvas.DebugLayer.Object.GetInChildren<QAOverlayDialog>() is { State: ScreenState.Active });
        At(0, () => session.Resolve<ScreenManager>()!.RequestDialog<PaymentsTestUI>(static panel => panel.Populate()));
        At(1.5f, () => Panel(canvas).Object.GetAllInChildren<UIToggle>().First().Toggle());
        At(2.4f, () => Panel(canvas).Object.GetAllInChildren<PaymentTestToggle>().ElementAt(3).ShowHint());
    }

    static PaymentsTestUI Panel(GameCanvas canvas) => canvas.DialogLayer.Object.GetInChildren<PaymentsTestUI>()!;
}
