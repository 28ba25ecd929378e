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
            // It can't be run further, but the game can.
            try { routine = step.Run(); }
            catch (Exception e)
            {
                step.State = TrialwickStepState.Failed;
                logger.LogError(e.Message, step);
            }
            if (routine != null) yield return new Guarded(routine, step, logger);
            if (step.State == TrialwickStepState.Running) step.State = TrialwickStepState.Passed;
            if (step.State == TrialwickStepState.Failed) yield break;
        }
    }

    public void Reset()
    {
        foreach (var step in Steps) step.Reset();
    }

    /// <summary>
    /// Drives a step's routine and all that it yields. What it throws fails the step, with its place in the script; once it failed, by its
    /// time-out for example, nothing of it goes on.
    /// </summary>
    sealed class Guarded(IEnumerator routine, ITrialwickStep step, TrialwickLogger logger) : IEnumerator, IDisposable
    {
        readonly Stack<IEnumerator> inner = new([routine]);
        public object? Current { get; private set; }

        public bool MoveNext()
        {
            while (inner.TryPeek(out var next) && step.State != TrialwickStepState.Failed)
            {
                try
                {
                    if (!next.MoveNext())
                    {
                        (inner.Pop() as IDisposable)?.Dispose();
                        continue;
                    }
                    Current = next.Current;
                }
                catch (Exception e)
                {
                    step.State = TrialwickStepState.Failed;
                    logger.LogError(e.Message, step);
                    break;
                }
                if (Current is not IEnumerator deeper) return true;
                inner.Push(deeper);
            }
            Dispose();
            return false;
        }

        public void Dispose()
        {
            while (inner.TryPop(out var left)) (left as IDisposable)?.Dispose();
        }

        public void Reset() => throw new NotSupportedException();
    }
}
