namespace Kestrine.Game.Start;

/// <summary>Keeps the menus' context, with all its services, while songs are played.</summary>
public sealed class ContextHolder : IDiDestroyedHandler
{
    public DiSceneContext? FrontendContext { get; private set; }
    /// <summary>The routine that has loaded the last song, or is still loading it.</summary>
    public Routine? SongLoad { get; set; }

    public void SetFrontendContext(DiSceneContext context)
    {
        if (FrontendContext) Logger.ErrorCh("Startup", 0, "Trying to set a FrontendContext but we already have one");
        FrontendContext = context;
    }

    public void OnDiDestroyed() => DestroyFrontendContext();

    public void DestroyFrontendContext()
    {
        if (FrontendContext) FrontendContext.Object.DestroyNow();
    }
}
