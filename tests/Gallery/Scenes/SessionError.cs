using System.Collections;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>An error in the menus. A new session begins, and a message tells the player about the error.</summary>
public class SessionError : Home
{
    /// <summary>The message of the only error that scenes may log. The test that draws all scenes ignores it.</summary>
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

/// <summary>An error in the menus for developers: the console opens over the message.</summary>
public sealed class SessionErrorForDevelopers : SessionError
{
    public override void Build()
    {
        DeveloperRun.Begin(typeof(Kestrine.Workshop.Bots.Bot).Assembly);
        base.Build();
    }
}

/// <summary>An error while the game starts. The first session begins only after the player has closed the message.</summary>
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
