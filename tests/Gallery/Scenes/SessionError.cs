using System.Collections;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>Something fails in the menus: the player is told, and a new session begins.</summary>
public class SessionError : Home
{
    /// <summary>The only error that a scene may log: the test that draws all scenes ignores it.</summary>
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

/// <summary>The same for developers, who are told what the error was.</summary>
public sealed class SessionErrorForDevelopers : SessionError
{
    public override void Build()
    {
        DeveloperRun.Begin(typeof(Kestrine.Workshop.Bots.Bot).Assembly);
        base.Build();
    }
}

/// <summary>The same while the game opens: the first session waits until it has been read.</summary>
public sealed class ErrorWhileOpening : GalleryScene
{
    bool hasFailed;

    public override float Duration => 6;

    public override void Build()
    {
        Prefs.SetInt("privacyNoticeAccepted", 1);
        GameStart.Open();
    }

    public override void Update(float time)
    {
        if (hasFailed || time < 2) return;
        hasFailed = true;
        AppContext.Instance.Container.Resolve<ErrorHandling>()!.Throw(new(1, DebugMessage: SessionError.Reason));
    }
}
