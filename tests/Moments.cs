using Vantor;

/// <summary>Shared by all tests that start an engine: lets its time go by.</summary>
static class Moments
{
    /// <param name="frames">Those in which time goes on: it stands while something loads, which takes a busy machine many more.</param>
    public static void Pass(int frames)
    {
        while (frames-- > 0)
        {
            var now = Time.Unscaled;
            Eventually.Await(() => Time.Unscaled != now, Engine.Frame);
        }
    }
}
