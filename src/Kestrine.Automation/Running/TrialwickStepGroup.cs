using System.Collections;

namespace Kestrine.Automation.Running;

/// <summary>Steps that run one after another, until one fails.</summary>
public sealed class TrialwickStepGroup(TrialwickLogger logger)
{
    public List<ITrialwickStep> Steps { get; } = [];
    int runCount;

    public IEnumerator RunCoroutineAction()
    {
        if (runCount++ > 0) Reset();
        foreach (var step in Steps)
        {
            step.State = TrialwickStepState.Running;
            IEnumerator? routine = null;
            // An exception ends the step, but not the game.
            try { routine = step.Run(); }
            catch (Exception e) { Fail(e); }
            // The routine also ends when the step has failed, by its timeout for example.
            if (routine != null) yield return new RoutineDriver(routine, () => step.State == TrialwickStepState.Failed, Fail);
            if (step.State == TrialwickStepState.Running) step.State = TrialwickStepState.Passed;
            if (step.State == TrialwickStepState.Failed) yield break;

            void Fail(Exception e)
            {
                step.State = TrialwickStepState.Failed;
                logger.LogException(e, step);
            }
        }
    }

    public void Reset()
    {
        foreach (var step in Steps) step.Reset();
    }
}
