namespace Kestrine.Game.Start;

/// <summary>Leaves the menus for a play.</summary>
public readonly record struct GotoRhythmGame_Event(GameSetup GameSetup);

/// <summary>Back to the menus, or there for the first time.</summary>
public readonly record struct GotoMainMenu_Event(
    MainMenuState? StartingState = null, bool ComingFromSong = false, bool IsSessionStartEvent = false);
