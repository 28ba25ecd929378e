using System.Collections;
using Kestrine.Game.Start;

namespace Kestrine.Workshop.Bots;

/// <summary>A bot that plays the game from outside. It is given nothing: whatever it needs it looks up when it needs it.</summary>
public class GameAutoRunner
{
    IEnumerator? runEnumerator;
    Routine? runCoroutine;

    public bool Running => runEnumerator != null;

    /// <summary>Only while it doesn't run.</summary>
    public void Start()
    {
        runEnumerator = Run();
        runCoroutine = Resolve<ICoroutineRunner>()?.StartCoroutine(runEnumerator);
    }

    /// <summary>What it does.</summary>
    public virtual IEnumerator Run() { yield return null; }

    public virtual void Stop()
    {
        if (runCoroutine != null) Resolve<ICoroutineRunner>()?.StopCoroutine(runCoroutine);
        (runEnumerator, runCoroutine) = (null, null);
    }

    /// <summary>From the session, or before there is one from the app.</summary>
    public static T? Resolve<T>() where T : class =>
        SessionContext.Current is { } session && session ? session.Container.Resolve<T>()
        : AppContext.Exists ? AppContext.Instance.Container.Resolve<T>() : null;

    public static T? ResolveFromFrontendContext<T>() where T : class =>
        Resolve<ContextHolder>()?.FrontendContext is { } frontend && frontend ? frontend.Container.Resolve<T>() : null;

    public static T? ResolveFromRhythmGameContext<T>() where T : class =>
        ObjectFinderUtils.GetComponent<GameSceneContext>("RhythmGame") is { } play && play ? play.Container.Resolve<T>() : null;

    public static T? GetScreen<T>() where T : UIScreen => Resolve<UIContainer>()?.GetScreen<T>();
}
