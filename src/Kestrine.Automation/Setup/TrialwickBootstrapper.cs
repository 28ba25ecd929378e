using System.Collections;

namespace Kestrine.Automation.Setup;

/// <summary>
/// Waits for the game to start, and restarts it with a new player between tests. The previous player is deleted, which is safe, since a
/// run has its own data folder.
/// </summary>
public abstract class TrialwickBootstrapper
{
    [Inject] protected readonly TrialwickResolver resolver = null!;
    [Inject] protected readonly TrialwickLogger logger = null!;

    /// <summary>Each test begins on this day, a Monday, so that the same events are always running.</summary>
    public static readonly DateTime FirstDay = new(2026, 12, 21, 10, 0, 0, DateTimeKind.Utc);

    /// <summary>Whether no test has begun yet. The first one needs no restart.</summary>
    bool isNew = true;

    /// <summary>Waits until the game has started. Called once, before all tests.</summary>
    public IEnumerator EnsureBootstrapped()
    {
        yield return EnsureGameBootstrapped();
        if (!HasCanvas) logger.LogError("Failed to create Trialwick Canvas in time");
        yield return null;
    }

    /// <summary>Called before each test. Restarts the game with a new player, except for the run's first test.</summary>
    public IEnumerator RestartForTest()
    {
        Time.Scale = 1;
        if (!isNew)
        {
            Prefs.DeleteAll();
            Time.UtcNow = FirstDay;
            yield return EnsureGameRestartedForTest();
        }
        isNew = false;
    }

    protected virtual bool HasCanvas => resolver.Need<ITrialwickCanvasGetter>().GetUICanvas() != null;
    protected abstract IEnumerator EnsureGameBootstrapped();
    protected abstract IEnumerator EnsureGameRestartedForTest();
}
