using System.Collections;
using Kestrine.Automation.Setup;
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Automation.GameSteps;

/// <summary>Gives each test a new player.</summary>
public sealed class GameTrialwickBootstrapper : TrialwickBootstrapper
{
    /// <summary>Real seconds for a session to begin.</summary>
    const double Patience = 30;

    protected override IEnumerator EnsureGameBootstrapped()
    {
        for (var end = Time.Unscaled + Patience; !HasCanvas && Time.Unscaled < end;) yield return null;
        logger.Log("Trialwick bootstrap complete");
    }

    protected override IEnumerator EnsureGameRestartedForTest()
    {
        resolver.Resolve<LocalSaves>()?.Delete();
        resolver.Need<Signal<RestartEvent>>().Dispatch(default);
        yield return null;
        for (var end = Time.Unscaled + Patience; Time.Unscaled < end && (!SessionContext.Exists || IsCovered);) yield return null;
        if (!SessionContext.Exists) logger.LogError("Session failed to start. Aborting test");
    }

    bool IsCovered => resolver.ResolveApp<LoadingScreenController>() is { Showing: true };
}
