namespace Kestrine.Game.App;

public enum AppStateType { Startup, Frontend, RhythmGame, Restarting }

/// <summary>Stores whether the game is starting, in the menus or in a play. Set by the commands that switch between these.</summary>
public sealed class AppStateMonitor
{
    public AppStateType appState { get; set; }

    public void StartingFrontend() => appState = AppStateType.Frontend;
    public void StartingRhythmGame() => appState = AppStateType.RhythmGame;
    public void Restarting() => appState = AppStateType.Restarting;
}
