using System.Collections;
using Kestrine.Game.Developer;
using Kestrine.Game.Server;
using Kestrine.Online.RemoteConfiguration;

namespace Kestrine.Workshop.Overlay;

/// <summary>
/// Lets a tester choose the variants of running A/B tests at the start of each session, if this is switched on in the overlay.
/// </summary>
public sealed class ABTestPicker(DeviceSettings deviceSettings, VantorFactory vantorFactory, GameCanvas gameCanvas) : IABTestPicker
{
    const string Channel = "Startup";
    /// <summary>Seconds that the server has to send the tests, and to apply the choice.</summary>
    const double Patience = 30, TimeToAllocate = 2;

    public IEnumerator Pick(CMSManager manager)
    {
        if (!deviceSettings.Developer.SelectABTestsEnabled.Value) yield break;

        CMSABTesting.ABTestsInfo? running = null;
        manager.ABTesting.GetTestsForQA(answer => running = answer);
        yield return Routine.WaitUntil(() => running != null, Patience);

        var tests = running is { IsSuccess: true, abTests: { } known }
            ? known.FindAll(test => test.CanTestBeChanged(running.IsNewUser)) : [];
        if (tests.Count == 0)
        {
            Logger.InfoCh(Channel, "NO A/B Tests Running");
            yield break;
        }

        Logger.InfoCh(Channel, tests.Count, "A/B Tests Running");
        if (Config.GameConfig.UIConfig.Screens?.SelectABTestScreen is not { } named || Assets.Load<Template>(named.id) is not { } template)
            yield break;

        // Shown above the loading screen, which waits meanwhile.
        var screen = vantorFactory.InstantiateUIScreen<SelectABTestScreen>(template.Original, gameCanvas.TransitionLayer)!;
        var isOpen = true;
        try
        {
            screen.Setup(tests, running!.IsNewUser, allocations =>
            {
                manager.ABTesting.AllocateForQA(allocations);
                manager.Service.Flush();
            }, () => isOpen = false);
            screen.Enter();
            while (isOpen) yield return null;
            if (screen.HasAllocated) yield return new WaitSeconds(TimeToAllocate);
        }
        finally { screen.Object.Destroy(); }
    }
}
