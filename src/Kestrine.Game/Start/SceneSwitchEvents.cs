namespace Kestrine.Game.Start;

/// <summary>Requests the change from the menus to a play.</summary>
public readonly record struct GotoRhythmGame_Event(GameSetup GameSetup);

/// <summary>Requests the change to the menus, from a play or at the start of a session.</summary>
public readonly record struct GotoMainMenu_Event(
    MainMenuState? StartingState = null, bool ComingFromSong = false, bool IsSessionStartEvent = false);
