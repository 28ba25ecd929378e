using System.Collections;

namespace Quillon.Hosting.Routines;

/// <summary>Runs routines: work that goes on over several frames.</summary>
public interface ICoroutineRunner
{
    /// <summary>Runs the first step at once. Null when the runner is gone or inactive, and then nothing runs.</summary>
    Routine? StartCoroutine(IEnumerator routine);
    void StopCoroutine(Routine? routine);
    void StopAllCoroutines();
}
