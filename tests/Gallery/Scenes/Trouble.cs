using System.Collections;

namespace Gallery.Scenes;

/// <summary>Something fails in the menus: the player is told, and a new session begins.</summary>
public sealed class Trouble : Home
{
    /// <summary>The one complaint that belongs to a scene.</summary>
    public const string Reason = "This is only a test.";

    public override float Duration => 4;

    public override void Build()
    {
        base.Build();
        Routine.Start(Fail());
    }

    static IEnumerator Fail()
    {
        yield return null;
        throw new InvalidOperationException(Reason);
    }
}
