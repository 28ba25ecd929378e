namespace Kestrine.Automation.Setup;

/// <summary>A script that can't be played as it is written.</summary>
public sealed class ScriptException(string sourcePath, int line, string message)
    : Exception($"{TrialwickDefines.GetFileName(sourcePath)}({line}): {message}");

/// <summary>Thrown when something has to end after an error that has already been logged.</summary>
public sealed class AlreadyLoggedException : Exception;
