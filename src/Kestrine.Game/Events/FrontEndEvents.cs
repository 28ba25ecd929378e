namespace Kestrine.Game.Events;

// Raised by the screens, for the layers below them.

public enum MainMenuState { PlaySong = 0, Social = 1, Shop = 2, Events = 3, League = 4, FtueOpener = 5, Customisations = 6 }

/// <summary>Sent when the main menu shows another tab.</summary>
public readonly record struct MainMenuControllerStateChangedEvent(MainMenuState State);

/// <summary>The screen that follows after a box was opened.</summary>
public enum PostOpenRecordBoxDestinationType { Unknown = 0, EventWheel = 1 }

public readonly record struct StartedOpeningRecordBox(PostOpenRecordBoxDestinationType PostOpenRecordBoxDestination);

public readonly record struct CloseRecordBoxForNextPull;

public readonly record struct FinishedOpeningRecordBox;
