namespace Quillon.Hosting.Contexts;

// Each context has a runner of its own, whose routines end with the context. Resolving ICoroutineRunner gives the nearest context's runner.
// Resolving one of the interfaces below gives the runner of that kind of context.

public interface AppCoroutineRunner : ICoroutineRunner;
public interface SessionCoroutineRunner : ICoroutineRunner;
public interface SceneCoroutineRunner : ICoroutineRunner;

public class BaseCoroutineRunner : VantorCoroutineRunner
{
    /// <summary>False, since the context decides whether its object survives a change of scenes.</summary>
    protected override bool StopDestroyOnLoad => false;
}

public sealed class VantorAppCoroutineRunner : BaseCoroutineRunner, AppCoroutineRunner;
public sealed class VantorSessionCoroutineRunner : BaseCoroutineRunner, SessionCoroutineRunner;
public sealed class VantorSceneCoroutineRunner : BaseCoroutineRunner, SceneCoroutineRunner;
