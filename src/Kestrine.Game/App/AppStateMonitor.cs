namespace Kestrine.Game.App;

public enum AppStateType { Startup, Frontend, RhythmGame, Restarting }

/// <summary>Says what the game as a whole is doing. The switches between the menus and a play set it.</summary>
public sealed class AppStateMonitor
{
    public AppStateType appState { get; set; }

    public void StartingFrontend() => appState = AppStateType.Frontend;
    public void StartingRhythmGame() => appState = AppStateType.RhythmGame;
    public void Restarting() => appState = AppStateType.Restarting;
}
