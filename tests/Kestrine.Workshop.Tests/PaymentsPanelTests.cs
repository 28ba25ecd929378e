using Kestrine.Screens.Tests;
using Kestrine.Workshop.Payments;
using Vantor;
using Vantor.Templates;

namespace Kestrine.Workshop.Tests;

public sealed class PaymentsPanelTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>A setting that is off is switched off again, since a purchase may still be waiting because it was on before.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_payment_setting_is_switched_off_when_its_toggle_is_cleared(bool isOn)
    {
        List<bool> settings = [];
        var toggle = stage.Factory.InstantiateFromPrefab<PaymentTestToggle>(
            Assets.Load<Template>("workshop/payment_test_toggle")!.Original, stage.Canvas.TopLayer.Object)!;
        toggle.Populate("Pending Purchase", () => isOn, settings.Add, "");
        toggle.Clear();
        Assert.Equal([false], settings);
    }
}
