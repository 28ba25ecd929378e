using System.Collections;

namespace Kestrine.Game.Start;

/// <summary>What the ways into a play and out of it share. Only one game scene is current at a time.</summary>
public abstract class ChangeGameSceneContextCommand<T> : SignalCommand<T>, SingleLifespanCommand
{
    [Inject] protected readonly ICoroutineRunner coroutineRunner = null!;

    int activeParallelTaskCount;
    int? vsyncCountBefore, targetFrameRateBefore;

    protected bool ParallelTasksComplete => activeParallelTaskCount == 0;

    /// <summary>Loading gets the time that drawing leaves.</summary>
    protected void ReduceFrameRate()
    {
        if (vsyncCountBefore != null || targetFrameRateBefore != null) return;
        if (Time.VSync < 1) (targetFrameRateBefore, Time.TargetFrameRate) = (Time.TargetFrameRate, 30);
        else (vsyncCountBefore, Time.VSync) = (Time.VSync, 2);
    }

    protected void RevertFrameRate()
    {
        if (vsyncCountBefore is { } vsync) Time.VSync = vsync;
        else if (targetFrameRateBefore is { } rate) Time.TargetFrameRate = rate;
        vsyncCountBefore = targetFrameRateBefore = null;
    }

    /// <summary>Ends the current scene with all its services.</summary>
    protected static void CleanupGameScene()
    {
        if (DiSceneContext.Current is { } current && current)
        {
            current.Container.Resolve<Signal<ContextDisabledEvent>>()?.Dispatch(default);
            current.Object.DestroyNow();
        }
        DiSceneContext.Current = null;
    }

    protected void RunParallelTask(IEnumerator task) => coroutineRunner.StartCoroutine(Run(task));

    IEnumerator Run(IEnumerator task)
    {
        activeParallelTaskCount++;
        // Also a task that fails is over.
        try { yield return task; }
        finally { activeParallelTaskCount--; }
    }

    protected IEnumerator WaitForParallelTasks()
    {
        while (!ParallelTasksComplete) yield return null;
    }
}
