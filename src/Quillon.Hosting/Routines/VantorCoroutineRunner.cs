using System.Collections;

namespace Quillon.Hosting.Routines;

/// <summary>
/// A runner on a scene object, whose routines end when the object is destroyed. An object without a parent stays when scenes are loaded.
/// </summary>
public class VantorCoroutineRunner : Component, ICoroutineRunner
{
    public bool IsAlive => this && IsActiveAndEnabled;

    protected virtual bool StopDestroyOnLoad => true;

    public Routine? StartCoroutine(IEnumerator routine) => IsAlive ? StartRoutine(routine) : null;

    /// <summary>Starts a routine. Its errors, and those of nested routines, are passed to the callback.</summary>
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
