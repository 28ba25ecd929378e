using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Game.Start;

/// <summary>Base class of the commands that begin and leave a play. Only one game scene is current at a time.</summary>
public abstract class ChangeGameSceneContextCommand<T> : SignalCommand<T>, SingleLifespanCommand
{
    // Positions of the loading bar at the start and the end of a scene's load.
    const float SceneLoadProgressStart = 0.1f, SceneLoadProgressEnd = 0.8f;

    [Inject] protected readonly VantorFactory vantorFactory = null!;
    [Inject] protected readonly GameConfig gameConfig = null!;
    [Inject] protected readonly ContextHolder contextHolder = null!;
    [Inject] protected readonly LoadingScreenController loadingScreenController = null!;
    [Inject] protected readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] protected readonly Signal<Performance_AppStateChangedEvent> stateChangedDispatcher = null!;
    [Inject] readonly Signal<FtueTriggerEvent> triggerDispatcher = null!;

    int activeParallelTaskCount;
    int? vsyncCountBefore, targetFrameRateBefore;

    protected bool ParallelTasksComplete => activeParallelTaskCount == 0;

    /// <summary>Informs tutorials of the scene change. They may run actions before it, or take the player to another screen.</summary>
    protected FtueTriggerEvent.Result AskTutorials(FtueTriggerEventType type)
    {
        FtueTriggerEvent.Result answer = new();
        triggerDispatcher.Dispatch(new(type, null, answer));
        return answer;
    }

    /// <summary>Draws fewer frames, to leave more time for loading.</summary>
    protected void ReduceFrameRate()
    {
        if (vsyncCountBefore != null || targetFrameRateBefore != null) return;
        if (Time.VSync < 1)
        {
            targetFrameRateBefore = Time.TargetFrameRate;
            Time.TargetFrameRate = 30;
        }
        else
        {
            vsyncCountBefore = Time.VSync;
            Time.VSync = 2;
        }
    }

    protected void RevertFrameRate()
    {
        if (vsyncCountBefore is { } vsync) Time.VSync = vsync;
        else if (targetFrameRateBefore is { } rate) Time.TargetFrameRate = rate;
        vsyncCountBefore = null;
        targetFrameRateBefore = null;
    }

    /// <summary>
    /// Leaves the current scene. The menus are only deactivated, since the player will return. A play is destroyed with all its services.
    /// </summary>
    protected void CleanupGameScene()
    {
        if (DiSceneContext.Current is { } current && current)
        {
            current.Container.Resolve<Signal<ContextDisabledEvent>>()?.Dispatch(default);
            if (current == contextHolder.FrontendContext) current.Object.Active = false;
            else current.Object.DestroyNow();
        }
        DiSceneContext.Current = null;
    }

    /// <summary>Replaces a play's scene with an empty one, so that nothing is left of the play.</summary>
    protected IEnumerator LoadBlankScene() => vantorFactory.LoadSceneAsync(gameConfig.GameplayAssets.BlankScene, additive: false,
        progress: loaded => loadingScreenController.SetProgress(float.Lerp(SceneLoadProgressStart, SceneLoadProgressEnd, loaded)));

    /// <param name="task">Anything that a routine can wait for.</param>
    protected void RunParallelTask(object task) => coroutineRunner.StartCoroutine(Run(task));

    IEnumerator Run(object task)
    {
        activeParallelTaskCount++;
        // The count is reduced even if the task fails.
        try { yield return task; }
        finally { activeParallelTaskCount--; }
    }

    protected IEnumerator WaitForParallelTasks()
    {
        while (!ParallelTasksComplete) yield return null;
    }
}
