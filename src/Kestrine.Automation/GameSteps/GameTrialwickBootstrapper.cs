using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Shell;

namespace Kestrine.Automation.GameSteps;

/// <summary>Gives each test a new player.</summary>
public sealed class GameTrialwickBootstrapper : TrialwickBootstrapper
{
    /// <summary>Real seconds for a session to begin.</summary>
    const double Patience = 30;

    /// <summary>The device's. A test may change the player's.</summary>
    string language = "";

    protected override IEnumerator EnsureGameBootstrapped()
    {
        for (var end = Time.Unscaled + Patience; !HasCanvas && Time.Unscaled < end;) yield return null;
        language = Lang.Language;
        logger.Log("Trialwick bootstrap complete");
    }

    protected override IEnumerator EnsureGameRestartedForTest()
    {
        yield return EnsureOpened();
        var last = SessionContext.Current;
        resolver.Resolve<LocalSaves>()?.Delete();
        // The next player knows nothing of it.
        resolver.ResolveApp<ErrorHandling>()?.Forget();
        resolver.Need<DeviceSettings>().NextLanguageAfterRestart.Value = language;
        resolver.Need<Signal<RestartEvent>>().Dispatch(default);
        // What a test has changed in it would stay. Nobody uses it between two sessions.
        for (var end = Time.Unscaled + Patience; SessionContext.Exists && SessionContext.Current == last && Time.Unscaled < end;) yield return null;
        if (!SessionContext.Exists) Config.ResetConfigs();
        for (var end = Time.Unscaled + Patience; !IsReadyAfter(last) && Time.Unscaled < end;) yield return null;
        if (!IsReadyAfter(last)) logger.LogError("Session failed to start. Aborting test");
    }

    /// <summary>The test before may have needed no game, and ended while that still opened. Only a session can be restarted.</summary>
    static IEnumerator EnsureOpened()
    {
        for (var end = Time.Unscaled + Patience; !SessionContext.Exists && Time.Unscaled < end;)
        {
            if (GameAutoRunner.FindOpen<GDPRPrivacyScreen>() is { } notice) notice.OnContinueClicked();
            yield return null;
        }
    }

    bool IsReadyAfter(SessionContext? last) => SessionContext.Current is { } session && session && session != last
        && resolver.ResolveApp<LoadingScreenController>() is not { Showing: true }
        && resolver.ResolveApp<InteractionLocker>() is not { Locked: true };
}
