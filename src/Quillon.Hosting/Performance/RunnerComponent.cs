/*
 * Attaches a test runner to a scene object so that it is updated with the frames. Create
 * initialises the runner, hands it to a new component and returns it to the caller.
 */
namespace Quillon.Hosting.Performance;

/// <summary>Updates a runner in every frame, except the long one in which the application was paused.</summary>
public sealed class RunnerComponent : Component
{
    public IRunner TestRunner { get; private set; } = null!;
    public bool JustReturnedFromPause { get; private set; }

    public static IRunner Create(Dictionary<string, string>? gameData, bool dontDestroyOnLoad)
    {
        SceneObject holder = new("PerformanceTesting") { Persistent = dontDestroyOnLoad };
        Runner runner = new();
        runner.Initialise(gameData);
        holder.Add<RunnerComponent>(component => component.TestRunner = runner);
        return runner;
    }

    protected override void OnUpdate()
    {
        if (JustReturnedFromPause) JustReturnedFromPause = false;
        else TestRunner.Update();
    }

    /// <summary>
    /// Only resuming sets the flag; a new pause before the next update leaves it set.
    /// </summary>
    protected override void OnPaused(bool paused) => JustReturnedFromPause |= !paused;
}
