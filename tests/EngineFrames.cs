using Vantor;

/// <summary>Lets the engine's time pass. Shared by all tests that start one.</summary>
static class EngineFrames
{
    /// <param name="frames">
    /// The number of frames in which time passes. It stands still while something loads, which takes many more frames on a busy machine.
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
