using System.Collections;

namespace Quillon.Hosting.Routines;

/// <summary>A runner on a scene object; its routines end with it. On a root object it survives scene loads.</summary>
public class VantorCoroutineRunner : Component, ICoroutineRunner
{
    public bool IsAlive => this && IsActiveAndEnabled;

    protected virtual bool StopDestroyOnLoad => true;

    public Routine? StartCoroutine(IEnumerator routine) => IsAlive ? StartRoutine(routine) : null;

    /// <summary>Hands the errors of the routine, and of those nested in it, to the callback.</summary>
    public Routine? StartCoroutine(IEnumerator routine, Action<Exception> onException) =>
        StartCoroutine(new CheckedEnumerator(routine, onException));

    public void StopCoroutine(Routine? routine)
    {
        if (IsAlive)
            StopRoutine(routine);
    }

    public void StopAllCoroutines()
    {
        if (IsAlive)
            StopAllRoutines();
    }

    protected override void OnCreated()
    {
        if (StopDestroyOnLoad && Object.Parent == null)
            Object.Persistent = true;
    }
}
