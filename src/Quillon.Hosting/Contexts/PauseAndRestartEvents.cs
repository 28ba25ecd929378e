namespace Quillon.Hosting.Contexts;

public enum PauseResumeOrRestart { Paused = 0, Resumed = 1, Restarting = 2 }

/// <summary>
/// Raised when the application is paused, when it resumes, or when it restarts because the pause was too long. TimeTaken is the length of
/// the pause, and zero at its start.
/// </summary>
public readonly record struct PauseResumeOrRestartEvent(PauseResumeOrRestart Action, TimeSpan TimeTaken);

/// <summary>Requests a restart of the application.</summary>
public readonly record struct RestartEvent;
