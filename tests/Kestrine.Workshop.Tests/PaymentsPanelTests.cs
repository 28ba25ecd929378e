using Kestrine.Screens.Tests;
using Kestrine.Workshop.Payments;
using Vantor;
using Vantor.Templates;

namespace Kestrine.Workshop.Tests;

public sealed class PaymentsPanelTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>A purchase may still be waiting because of an earlier setting.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Clearing_a_payment_toggle_always_switches_its_setting_off(bool isOn)
    {
        List<bool> settings = [];
        var toggle = stage.Factory.InstantiateFromPrefab<PaymentTestToggle>(
            Assets.Load<Template>("workshop/payment_test_toggle")!.Original, stage.Canvas.TopLayer.Object)!;
        toggle.Populate("Pending Purchase", () => isOn, settings.Add, "");
        toggle.Clear();
        Assert.Equal([false], settings);
    }
}
