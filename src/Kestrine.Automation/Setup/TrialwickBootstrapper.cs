using System.Collections;
using Kestrine.Automation.Dialogs;

namespace Kestrine.Automation.Setup;

/// <summary>Brings the game where a script can begin. The run's data folder is its own, so nobody misses what goes here.</summary>
public abstract class TrialwickBootstrapper
{
    [Inject] protected readonly TrialwickResolver resolver = null!;
    [Inject] protected readonly TrialwickLogger logger = null!;

    /// <summary>Once, before all tests.</summary>
    public IEnumerator EnsureBootstrapped(Action? onComplete)
    {
        Clear();
        yield return EnsureGameBootstrapped();
        if (resolver.Need<ITrialwickCanvasGetter>().GetUICanvas() == null) logger.LogError("Failed to create Trialwick Canvas in time");
        yield return null;
        onComplete?.Invoke();
    }

    /// <summary>Before each test.</summary>
    public IEnumerator RestartForTest()
    {
        Clear();
        yield return EnsureGameRestartedForTest();
    }

    protected abstract IEnumerator EnsureGameBootstrapped();
    protected abstract IEnumerator EnsureGameRestartedForTest();

    static void Clear()
    {
        Prefs.DeleteAll();
        Time.Scale = 1;
    }
}
