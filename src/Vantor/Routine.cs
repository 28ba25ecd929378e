using System.Collections;

namespace Vantor;

/// <summary>
/// A running sequence of steps. A yielded null goes on in the next frame; a yielded enumerator, routine, task or
/// <see cref="IWait"/> runs to its end first, and the outer one goes on in that same frame.
/// </summary>
public sealed class Routine : IWait
{
    public bool IsDone => throw null!;
    public void Stop() => throw null!;

    /// <summary>A routine that belongs to no object and ends only by itself or by its handle.</summary>
    public static Routine Start(IEnumerator steps) => throw null!;
}

/// <summary>Something a routine can wait for; asked once a frame.</summary>
public interface IWait
{
    bool IsDone { get; }
}

/// <summary>Waits in game time, which <see cref="Time.Scale"/> slows.</summary>
public sealed class WaitSeconds(double seconds) : IWait
{
    readonly double _end = Time.Now + seconds;
    public bool IsDone => Time.Now >= _end;
}

public sealed class WaitRealSeconds(double seconds) : IWait
{
    readonly double _end = Time.Unscaled + seconds;
    public bool IsDone => Time.Unscaled >= _end;
}

/// <summary>Resumes after this frame has been drawn.</summary>
public sealed class WaitForDrawing
{
    public static readonly WaitForDrawing Instance = new();
}

public sealed class WaitUntil(Func<bool> condition) : IWait
{
    public bool IsDone => condition();
}
