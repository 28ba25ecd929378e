using System.Collections;

namespace Kestrine.Automation.Setup;

/// <summary>
/// Brings the game to where a script can begin. This deletes the player, which is safe, since a run has its own data folder.
/// </summary>
public abstract class TrialwickBootstrapper
{
    [Inject] protected readonly TrialwickResolver resolver = null!;
    [Inject] protected readonly TrialwickLogger logger = null!;

    /// <summary>Each test begins on the same day, so that it goes the same way every time: a Monday, with its events.</summary>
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
