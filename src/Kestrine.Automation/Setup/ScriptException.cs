namespace Kestrine.Automation.Setup;

/// <summary>A script that can't be played as it is written.</summary>
public sealed class ScriptException(string sourcePath, int line, string message)
    : Exception($"{TrialwickDefines.GetFileName(sourcePath)}({line}): {message}");

/// <summary>Something can't go on. The log says why already, and where.</summary>
public sealed class ToldException : Exception;
