using Vantor;

/// <summary>Runs frames until the engine's time has advanced. Shared by all tests that start an engine.</summary>
static class EngineFrames
{
    /// <param name="frames">
    /// The number of frames in which time advances. Frames in which something is loading don't count: a busy machine needs many more of
    /// them.
    /// </param>
    public static void Pass(int frames)
    {
        while (frames-- > 0)
        {
            var now = Time.Unscaled;
            Eventually.Await(() => Time.Unscaled != now, Engine.Frame);
        }
    }
}
