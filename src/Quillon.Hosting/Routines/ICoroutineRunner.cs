using System.Collections;

namespace Quillon.Hosting.Routines;

/// <summary>Runs routines, whose work is spread over several frames.</summary>
public interface ICoroutineRunner
{
    /// <summary>
    /// Starts a routine, and runs its first step at once. Null if the runner is destroyed or inactive: then the routine isn't started.
    /// </summary>
    Routine? StartCoroutine(IEnumerator routine);
    void StopCoroutine(Routine? routine);
    void StopAllCoroutines();
}
