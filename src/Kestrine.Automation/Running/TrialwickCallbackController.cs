using System.Collections;

namespace Kestrine.Automation.Running;

/// <summary>
/// Plays callbacks: scenarios that are played whenever their conditions are met, for example to close a popup that can appear at any
/// moment. While a callback runs, the interrupted scenario waits.
/// </summary>
public sealed class TrialwickCallbackController
{
    sealed record TrialwickCallbackData(
        TrialwickScenarioStep CallbackStep, IReadOnlyList<ITrialwickConditionalStatement> ConditionalStatements)
    {
        public int CallCountInLastMinute { get; set; }
    }

    /// <summary>
    /// A callback that is triggered this often within <see cref="CallbackSpamDuration"/> evidently has no effect, which is an error.
    /// </summary>
    const int CallbackCountToBeConsideredSpam = 6;
    /// <summary>Seconds, in game time, after which the callbacks' calls are counted anew.</summary>
    const float CallbackSpamDuration = 60;

    [Inject] readonly TrialwickLogger logger = null!;

    /// <summary>The callbacks, by the text of their conditions. Registering the same conditions again replaces the callback.</summary>
    readonly Dictionary<string, TrialwickCallbackData> callbacks = [];
    RoutineDriver? activeCallback;
    float callbackSpamTimer;

    public bool CallbackRunning => activeCallback != null;
    /// <summary>The scenario of the running callback. Null while none runs.</summary>
    public TrialwickScenarioStep? ActiveScenario { get; private set; }

    public void RegisterCallback(IReadOnlyList<ITrialwickConditionalStatement> values, TrialwickScenarioStep callbackScenario) =>
        callbacks[string.Join(",", values)] = new(callbackScenario, values);

    public void RemoveCallback(string scenarioId)
    {
        if (callbacks.FirstOrDefault(each => each.Value.CallbackStep.Id == scenarioId) is { Key: { } key }) callbacks.Remove(key);
    }

    /// <summary>Removes all callbacks after each test, since they would go on pressing buttons in the next one.</summary>
    public void Reset()
    {
        callbacks.Clear();
        callbackSpamTimer = 0;
    }

    /// <summary>Runs a scenario, and pauses it while a callback runs.</summary>
    public IEnumerator RunWithCallbacks(TrialwickScenarioStep scenario)
    {
        RoutineDriver main = new(scenario.Run()!);
        try
        {
            while (scenario.State != TrialwickStepState.Failed)
            {
                if (activeCallback == null) CheckCallbacks();
                if (activeCallback is { } callback)
                {
                    if (callback.MoveNext()) yield return callback.Current;
                    else if (activeCallback != null) EndCallback();
                }
                else if (main.MoveNext()) yield return main.Current;
                else yield break;
            }
        }
        finally
        {
            main.Dispose();
            activeCallback?.Dispose();
            activeCallback = null;
            ActiveScenario = null;
        }
    }

    void CheckCallbacks()
    {
        try
        {
            foreach (var callback in callbacks.Values)
            {
                if (!callback.ConditionalStatements.All(static condition => condition.Resolve())) continue;
                TriggerCallback(callback);
                return;
            }
        }
        catch (Exception e) { logger.LogException(e); }
        callbackSpamTimer += Time.Delta;
        if (callbackSpamTimer < CallbackSpamDuration) return;
        callbackSpamTimer = 0;
        foreach (var callback in callbacks.Values) callback.CallCountInLastMinute = 0;
    }

    void TriggerCallback(TrialwickCallbackData callback)
    {
        callback.CallCountInLastMinute++;
        if (callback.CallCountInLastMinute >= CallbackCountToBeConsideredSpam)
            logger.LogError($"Callback {callback.CallbackStep.Id} has been triggered {callback.CallCountInLastMinute} times "
                + "in the past minute and is considered spam");
        else
        {
            logger.Log("Callback Started: " + callback.CallbackStep.Id, callback.CallbackStep);
            ActiveScenario = callback.CallbackStep;
            ActiveScenario.Reset();
            activeCallback = new(callback.CallbackStep.Run()!);
        }
    }

    void EndCallback()
    {
        logger.Log($"Callback Ended: {ActiveScenario?.Id}", ActiveScenario);
        activeCallback = null;
        ActiveScenario = null;
    }
}
