namespace Kestrine.Game.UI.Loading;

/// <summary>A part of a loading screen that shows something about what is loaded.</summary>
public abstract class LoadingScreenUIExtra : UIElement
{
    public abstract void AboutToOpen(LoadingScreen loadingScreen);
    public virtual void AboutToClose(LoadingScreen loadingScreen) { }
    public virtual void CloseComplete(LoadingScreen loadingScreen) { }
}

/// <summary>Says on a loading screen which song comes. It is told before the screen appears.</summary>
public interface ILoadingScreenSong
{
    void SetupForSong(BeatmapTemplate? beatmap);
}
