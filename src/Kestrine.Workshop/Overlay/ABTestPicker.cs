using System.Collections;
using Kestrine.Game.Server;
using Kestrine.Model.RemoteConfiguration;
using Kestrine.Online.RemoteConfiguration;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows the tests that are running, for whoever has switched that on for this device.</summary>
public sealed class ABTestPicker(DeviceSettings deviceSettings, VantorFactory vantorFactory, GameCanvas canvas) : IABTestPicker
{
    const string Channel = "Startup";
    /// <summary>The service doesn't answer, but the configuration that comes next should know.</summary>
    const float SecondsToArrive = 2;

    static readonly VantorAsset screenAsset = new() { id = "workshop/select_ab_test_screen", name = "workshop/select_ab_test_screen" };

    public IEnumerator Pick(CMSManager manager)
    {
        if (!deviceSettings.Developer.SelectABTestsEnabled.Value) yield break;
        CMSABTesting.ABTestsInfo? answer = null;
        manager.ABTesting.GetTestsForQA(info => answer = info);
        while (answer == null) yield return null;
        ABTest[] tests = [.. (answer.abTests ?? []).Where(test => test.CanTestBeChanged(answer.IsNewUser))];
        Logger.LogCh(Channel, tests.Length == 0 ? "NO A/B Tests Running" : $"{tests.Length} A/B Tests Running");
        if (tests.Length == 0) yield break;

        SelectABTestScreen? shown = null;
        var isOpen = true;
        IReadOnlyList<ABTestUserAllocation> chosen = [];
        // Above the loading screen.
        vantorFactory.InstantiateUIScreen<SelectABTestScreen>(screenAsset, canvas.TransitionLayer, screen =>
        {
            isOpen = shown = screen;
            if (!screen) return;
            screen.Setup(tests, answer.IsNewUser, allocations => (chosen, isOpen) = (allocations, false));
            screen.Enter();
        });
        try
        {
            while (isOpen) yield return null;
            if (chosen.Count == 0) yield break;
            manager.ABTesting.AllocateForQA(chosen);
            manager.Service.Flush();
            yield return new WaitSeconds(SecondsToArrive);
        }
        finally
        {
            if (shown) shown.Object.Destroy();
        }
    }
}
