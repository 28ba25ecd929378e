namespace Quillon.Hosting.Contexts;

public enum PauseResumeOrRestart { Paused = 0, Resumed = 1, Restarting = 2 }

/// <summary>The application was sent to the background, came back after that time, or came back so late that it restarts.</summary>
public readonly record struct PauseResumeOrRestartEvent(PauseResumeOrRestart Action, TimeSpan TimeTaken);

/// <summary>Asks for a restart of the application.</summary>
public readonly record struct RestartEvent;
