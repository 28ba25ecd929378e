using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Shell;

namespace Kestrine.Automation.GameSteps;

/// <summary>Gives each test a new player.</summary>
public sealed class GameTrialwickBootstrapper : TrialwickBootstrapper
{
    /// <summary>Seconds of real time to wait for a session.</summary>
    const double Patience = 30;

    /// <summary>The device's language. It is restored for each test, since the previous test may have changed it.</summary>
    string language = "";

    protected override IEnumerator EnsureGameBootstrapped()
    {
        yield return Routine.WaitUntil(() => HasCanvas, Patience);
        language = Lang.Language;
        logger.Log("Trialwick bootstrap complete");
    }

    protected override IEnumerator EnsureGameRestartedForTest()
    {
        yield return EnsureOpened();
        var last = SessionContext.Current;
        resolver.Resolve<LocalSaves>()?.Delete();
        // Without this, the next player would see the previous test's error.
        resolver.ResolveApp<ErrorHandling>()?.Forget();
        resolver.Need<DeviceSettings>().NextLanguageAfterRestart.Value = language;
        resolver.Need<Signal<RestartEvent>>().Dispatch(default);
        // Resets the configuration, which the previous test may have changed. This is only possible between two sessions, when nothing uses
        // the configuration.
        yield return Routine.WaitUntil(() => !SessionContext.Exists || SessionContext.Current != last, Patience);
        if (!SessionContext.Exists) Config.ResetConfigs();
        yield return Routine.WaitUntil(() => IsReadyAfter(last), Patience);
        if (!IsReadyAfter(last)) logger.LogError("Session failed to start. Aborting test");
    }

    /// <summary>
    /// Waits until a session exists, since only a session can be restarted. The previous test may have ended while the game was still
    /// starting.
    /// </summary>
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
