using Kestrine.Workshop.Payments;

namespace Gallery.Scenes;

/// <summary>The testers' panel for payments, which is grey until it is switched on.</summary>
public sealed class PaymentsTesting : OverlayScene
{
    public override float Duration => 4;

    public override void Build()
    {
        Open();
        At(0, () => Session.Resolve<ScreenManager>()!.RequestDialog<PaymentsTestUI>(static panel => panel.Populate()));
        At(1.5f, () => Panel.Object.GetAllInChildren<UIToggle>().First().Toggle());
        At(2.4f, () => Panel.Object.GetAllInChildren<PaymentTestToggle>().ElementAt(3).ShowHint());
    }

    PaymentsTestUI Panel => Canvas.DialogLayer.Object.GetInChildren<PaymentsTestUI>()!;
}
