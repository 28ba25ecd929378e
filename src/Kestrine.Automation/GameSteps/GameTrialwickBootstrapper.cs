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

    /// <summary>The first test gets the game as it began.</summary>
    bool isNew = true;

    protected override IEnumerator EnsureGameBootstrapped()
    {
        for (var end = Time.Unscaled + Patience; resolver.ResolveApp<GameCanvas>() == null && Time.Unscaled < end;) yield return null;
        logger.Log("Trialwick bootstrap complete");
    }

    protected override IEnumerator EnsureGameRestartedForTest()
    {
        if (isNew)
        {
            isNew = false;
            yield break;
        }
        resolver.Resolve<LocalSaves>()?.Delete();
        resolver.Need<Signal<RestartEvent>>().Dispatch(default);
        yield return null;
        for (var end = Time.Unscaled + Patience; Time.Unscaled < end && (!SessionContext.Exists || IsCovered);) yield return null;
        if (!SessionContext.Exists) logger.LogError("Session failed to start. Aborting test");
    }

    bool IsCovered => resolver.ResolveApp<LoadingScreenController>() is { Showing: true };
}
