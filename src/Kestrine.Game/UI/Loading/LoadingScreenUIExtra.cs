namespace Kestrine.Game.UI.Loading;

/// <summary>A part of a loading screen with information on what is being loaded.</summary>
public abstract class LoadingScreenUIExtra : UIElement
{
    public abstract void AboutToOpen(LoadingScreen loadingScreen);
    public virtual void AboutToClose(LoadingScreen loadingScreen) { }
    public virtual void CloseComplete(LoadingScreen loadingScreen) { }
}

/// <summary>Shows on a loading screen which song is being loaded. It is set up before the screen appears.</summary>
public interface ILoadingScreenSong
{
    void SetupForSong(BeatmapTemplate? beatmap);
}
